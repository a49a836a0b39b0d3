import { File } from 'expo-file-system';

export function readPicture(localUri: string): Promise<Uint8Array<ArrayBuffer>> {
  return new File(localUri).bytes();
}
