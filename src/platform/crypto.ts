import * as Crypto from 'expo-crypto';

export const randomUuid = (): string => Crypto.randomUUID();

export const randomBytes = (count: number): Uint8Array => Crypto.getRandomBytes(count);

/** SHA-256 of the text's UTF-8 bytes, in lower-case hex. */
export const sha256Hex = (text: string): Promise<string> =>
  Crypto.digestStringAsync(Crypto.CryptoDigestAlgorithm.SHA256, text);
