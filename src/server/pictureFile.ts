import { File } from 'expo-file-system';
import { withoutCameraNotes } from './cameraNotes';

/** The picker draws a photo anew, but copies the camera's notes into it: up to Android 9 the place too. */
export const readPicture = async (localUri: string): Promise<Uint8Array<ArrayBuffer>> =>
  withoutCameraNotes(await new File(localUri).bytes());
