/*
 * Reads an upload's target, giving none of its four fields a fallback.
 */
import { type Read, record, table, text } from '../../lib/reader';

export const readUploadTarget = record({
  uploadUrl: text,
  method: text,
  headers: table(text),
  publicUrl: text,
});
export type UploadTarget = Read<typeof readUploadTarget>;
