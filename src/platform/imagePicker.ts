import * as ImagePicker from 'expo-image-picker';
import { isRecord } from '../lib/record';
import { cache, newestCached } from './files';

export type PickedImage = { uri: string; mimeType: string; width: number; height: number };

/** One that lies elsewhere while the phone is offline, or is too large for its memory. */
export const UNREADABLE_PICTURE = 'This photo can’t be opened. Choose another one.';

type PickOptions = { square?: boolean; quality?: number };

/** One picture of the user's library, or null when they chose none. */
export async function pickImage({
  square = false,
  quality = 0.9,
}: PickOptions = {}): Promise<PickedImage | null> {
  const result = await ImagePicker.launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: square,
    ...(square ? { aspect: [1, 1] as [number, number] } : {}),
    quality,
  });
  return pickedImage(result);
}

// Where the picker lets the camera write.
const CAMERA_FOLDER = 'ImagePicker';
const OPENED_AT = 'camera-opened-at.txt';
const KEPT_MS = 3_600_000;

const noteCamera = (openedAt: string) => cache.write(OPENED_AT, openedAt).catch(() => undefined);

/** A new photo; null when none was taken, and 'denied' when the user doesn't allow it. */
export async function takePhoto(): Promise<PickedImage | null | 'denied'> {
  const { granted } = await ImagePicker.requestCameraPermissionsAsync();
  if (!granted) return 'denied';
  await noteCamera(String(Date.now()));
  try {
    return pickedImage(
      await ImagePicker.launchCameraAsync({ mediaTypes: ['images'], quality: 0.9 }),
    );
  } catch (error) {
    // Up to Android 9 the camera asks for the storage as well.
    if (isRecord(error) && error.code === 'ERR_USER_REJECTED_PERMISSIONS') return 'denied';
    throw error;
  } finally {
    await noteCamera('');
  }
}

/**
 * The photo that was being taken when Android ended the app to make room for the camera. Given once.
 * The picker itself forgets it: it saves what it waits for only when a screen closes in good order.
 */
export async function photoLeftBehind(): Promise<{ uri: string } | null> {
  try {
    const openedAt = Number(await cache.read(OPENED_AT));
    if (!openedAt) return null;
    await noteCamera('');
    if (Date.now() - openedAt > KEPT_MS) return null;
    // Older phones keep a file's time in whole seconds.
    const uri = newestCached(CAMERA_FOLDER, openedAt - 1_000);
    return uri === null ? null : { uri };
  } catch {
    return null;
  }
}

function pickedImage(result: ImagePicker.ImagePickerResult): PickedImage | null {
  const picked = result.canceled ? undefined : result.assets[0];
  if (!picked) return null;
  const { uri, mimeType, width, height } = picked;
  // The picker names the original's kind, and writes all but PNG as JPEG.
  return { uri, mimeType: mimeType === 'image/png' ? mimeType : 'image/jpeg', width, height };
}
