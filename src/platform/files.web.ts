/*
 * Keeps the text files in localStorage, where 'notes' in the cache has the key
 * murn.files/cache/notes.
 */
import type { TextFiles } from './files';

function textFiles(folder: string): TextFiles {
  const at = (name: string) => `murn.files/${folder}/${name}`;
  return {
    read: async (name) => localStorage.getItem(at(name)),
    write: async (name, text) => localStorage.setItem(at(name), text),
  };
}

export const documents = textFiles('documents');
export const cache = textFiles('cache');

/**
 * Nothing is ever found here.
 */
export const newestCached = (): string | null => null;
