import * as Clipboard from 'expo-clipboard';
import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { shareAsync } from 'expo-sharing';
import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureRef } from 'react-native-view-shot';
import type { ShareResult } from './share';

export type ShownView = RefObject<View | null>;
/** Of the picture, in pixels. */
export type PictureSize = { width: number; height: number };
/** A photograph is far smaller as a JPEG. */
export type PictureFormat = 'png' | 'jpg';

/** The address of a picture of the view, for as long as the app runs. */
export const pictureOf = (
  view: ShownView,
  size: PictureSize,
  format: PictureFormat = 'png',
): Promise<string> => captureRef(view, { format, quality: 0.9, ...size });

/** Puts a picture of the view among the device's photos; false when the user doesn't allow it. */
export async function saveViewImage(view: ShownView, size: PictureSize): Promise<boolean> {
  const { granted } = await requestPermissionsAsync(true);
  if (granted) await Asset.create(await pictureOf(view, size));
  return granted;
}

export async function copyViewImage(view: ShownView, size: PictureSize): Promise<void> {
  await Clipboard.setImageAsync(
    await captureRef(view, { format: 'png', result: 'base64', ...size }),
  );
}

export async function shareViewImage(view: ShownView, size: PictureSize): Promise<ShareResult> {
  await shareAsync(await pictureOf(view, size), { mimeType: 'image/png', UTI: 'public.png' });
  return 'shared';
}
