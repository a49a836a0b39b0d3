/*
 * Reads and writes whole text files by name in the documents and cache folders, and finds the
 * newest file in a folder of the cache.
 */
import { Directory, File, Paths } from 'expo-file-system';

export type TextFiles = {
  read: (name: string) => Promise<string | null>;
  write: (name: string, text: string) => Promise<void>;
};

/**
 * Takes a function, so that the folder is looked up at each call.
 */
function textFiles(folder: () => Directory): TextFiles {
  return {
    async read(name) {
      const file = new File(folder(), name);
      // Null means there is no such file; an empty file gives an empty text.
      return file.exists ? file.text() : null;
    },
    async write(name, text) {
      const file = new File(folder(), name);
      if (!file.exists) file.create();
      file.write(text);
    },
  };
}

export const documents = textFiles(() => Paths.document);
export const cache = textFiles(() => Paths.cache);

/** The newest file in a folder of the cache that holds anything and was written since then. */
export function newestCached(folder: string, sinceMs: number): string | null {
  const place = new Directory(Paths.cache, folder);
  // A missing folder counts as empty. A file without a modification time gets 0, so it drops out
  // for any sinceMs above 0.
  const found = (place.exists ? place.list() : [])
    .filter((entry) => entry instanceof File)
    .map(({ uri, size, lastModified }) => ({ uri, size, at: lastModified ?? 0 }))
    .filter(({ size, at }) => size > 0 && at >= sinceMs)
    .sort((one, other) => other.at - one.at);
  return found[0]?.uri ?? null;
}
