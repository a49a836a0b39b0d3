import * as ImagePicker from 'expo-image-picker';

export type PickedImage = { uri: string; mimeType: string | null; width: number; height: number };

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

/** A new photo; null when none was taken, and 'denied' when the user doesn't allow it. */
export async function takePhoto(): Promise<PickedImage | null | 'denied'> {
  const { granted } = await ImagePicker.requestCameraPermissionsAsync();
  if (!granted) return 'denied';
  return pickedImage(await ImagePicker.launchCameraAsync({ mediaTypes: ['images'], quality: 0.9 }));
}

function pickedImage(result: ImagePicker.ImagePickerResult): PickedImage | null {
  const picked = result.canceled ? undefined : result.assets[0];
  if (!picked) return null;
  const { uri, mimeType, width, height } = picked;
  return { uri, mimeType: mimeType ?? null, width, height };
}
