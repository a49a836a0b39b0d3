import type { SecureOptions } from './secureStore';

// Development only: the browser has no store that scripts of the page can't read.
const at = (key: string, { service = 'default' }: SecureOptions) => `murn.secure/${service}/${key}`;

export const secureStore = {
  get: async (key: string, options: SecureOptions = {}): Promise<string | null> =>
    localStorage.getItem(at(key, options)),
  set: async (key: string, value: string, options: SecureOptions = {}): Promise<void> =>
    localStorage.setItem(at(key, options), value),
  remove: async (key: string, options: SecureOptions = {}): Promise<void> =>
    localStorage.removeItem(at(key, options)),
};
