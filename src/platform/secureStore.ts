import * as SecureStore from 'expo-secure-store';

export type SecureOptions = {
  /** A store of its own beside the default one. */
  service?: string;
  /** Readable only while this device is unlocked, and never carried to another. */
  deviceOnly?: boolean;
};

function native({ service, deviceOnly }: SecureOptions): SecureStore.SecureStoreOptions {
  return {
    ...(service ? { keychainService: service } : {}),
    ...(deviceOnly ? { keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY } : {}),
  };
}

const NOTHING = 'murn.nothing';

export const secureStore = {
  get: (key: string, options: SecureOptions = {}): Promise<string | null> =>
    SecureStore.getItemAsync(key, native(options)),
  async set(key: string, value: string, options: SecureOptions = {}): Promise<void> {
    await SecureStore.setItemAsync(key, value, native(options));
    // On Android a full disk fails only a removal, which first writes what the disk still lacks.
    await SecureStore.deleteItemAsync(NOTHING);
  },
  remove: (key: string, options: SecureOptions = {}): Promise<void> =>
    SecureStore.deleteItemAsync(key, native(options)),
};
