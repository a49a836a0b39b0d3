/*
 * Draws a view's element onto a canvas and turns that into a blob, which is then downloaded,
 * copied or shared. `drawn` does the work for all of them; `pictureOf` wraps its blob in an object
 * URL, and sharing falls back to copying.
 */
import { toCanvas } from 'html-to-image';
import type { ShareResult } from './share';
import type { PictureFormat, PictureSize, ShownView } from './viewImage';

const FILE_NAME = 'murn.png';

async function drawn(
  { current }: ShownView,
  { width, height }: PictureSize,
  format: PictureFormat = 'png',
): Promise<Blob> {
  if (!(current instanceof HTMLElement)) throw new Error('There is nothing to picture.');
  // With a pixel ratio of 1 the canvas has just the size asked for, whatever the density of the
  // screen.
  const canvas = await toCanvas(current, {
    canvasWidth: width,
    canvasHeight: height,
    pixelRatio: 1,
  });
  const type = format === 'jpg' ? 'image/jpeg' : 'image/png';
  const blob = await new Promise<Blob | null>((made) => canvas.toBlob(made, type, 0.9));
  if (!blob) throw new Error('The picture could not be made.');
  return blob;
}

/**
 * The URL keeps its blob in memory until it is revoked or the page goes, so whoever calls this
 * often should revoke it.
 */
export const pictureOf = async (
  view: ShownView,
  size: PictureSize,
  format?: PictureFormat,
): Promise<string> => URL.createObjectURL(await drawn(view, size, format));

export async function saveViewImage(view: ShownView, size: PictureSize): Promise<boolean> {
  const address = await pictureOf(view, size);
  Object.assign(document.createElement('a'), { href: address, download: FILE_NAME }).click();
  // The click only starts the download, so the address must outlive it for a while.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
  return true;
}

export async function copyViewImage(view: ShownView, size: PictureSize): Promise<void> {
  // Handed over unfinished, as the browser takes it only within the press.
  const picture = drawn(view, size);
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
}

export async function shareViewImage(view: ShownView, size: PictureSize): Promise<ShareResult> {
  const files = [new File([await drawn(view, size)], FILE_NAME, { type: 'image/png' })];
  // Without file sharing the view is drawn a second time, for the clipboard, and the caller learns
  // of it from the result.
  if (!navigator.canShare?.({ files })) {
    await copyViewImage(view, size);
    return 'copied';
  }
  try {
    await navigator.share({ files });
    return 'shared';
  } catch (error) {
    // The browser reports a share sheet closed by the user as an `AbortError`, which is an outcome
    // here and no failure.
    if (error instanceof DOMException && error.name === 'AbortError') return 'dismissed';
    throw error;
  }
}
