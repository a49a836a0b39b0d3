import { type Directory, File, Paths } from 'expo-file-system';

export type TextFiles = {
  read: (name: string) => Promise<string | null>;
  write: (name: string, text: string) => Promise<void>;
};

function textFiles(folder: () => Directory): TextFiles {
  return {
    async read(name) {
      const file = new File(folder(), name);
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
