const PNG_START = 0x89;
const PNG_NOTES = 0x65584966;
const JPEG_NOTES = 0xffe1;
const JPEG_REMARKS = 0xffe0;

/** A JPEG or PNG without what the camera has written into it, such as the place. */
export function withoutCameraNotes(picture: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> {
  const bytes = picture.slice();
  const view = new DataView(bytes.buffer);
  const isPng = bytes[0] === PNG_START;
  let { length } = bytes;
  let at = isPng ? 8 : 2;
  while (at + 8 <= length) {
    const part = isPng ? view.getUint32(at + 4) : view.getUint16(at);
    // In a JPEG all remarks stand before the picture.
    if (part < JPEG_REMARKS) break;
    const next = at + (isPng ? view.getUint32(at) + 12 : view.getUint16(at + 2) + 2);
    if (part === PNG_NOTES || part === JPEG_NOTES) {
      bytes.copyWithin(at, next, length);
      length -= next - at;
    } else {
      at = next;
    }
  }
  return bytes.slice(0, length);
}
