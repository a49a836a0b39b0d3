/*
 * Uploads pictures in two steps: the server is asked for an upload target, then the file is sent
 * straight to the address it names. The private upload function joins both steps for general
 * images and avatars, and gives back the public address from the target. An avatar needs a third
 * step, which writes that address into the profile. Callers must allow for null, which means that
 * no picture was stored.
 */
import { ApiError } from '../apiError';
import { post } from '../calls';
import { path } from '../path';
import { readPicture } from '../pictureFile';
import { readUploadTarget, type UploadTarget } from '../records/uploads';
import { updateProfile } from './accounts';

const UPLOAD_TIMEOUT_MS = 60_000;

export const requestAvatarUpload = (userId: string, contentType: string) =>
  post(path`/api/users/${userId}/avatar-upload`, readUploadTarget, { contentType });

/** Goes to a storage address of the server's choosing, so none of the app's own headers go along. */
export async function sendPicture(
  target: UploadTarget,
  localUri: string,
  contentType: string,
  failure = 'Image upload failed.',
  signal?: AbortSignal,
): Promise<void> {
  // The file is read before the timer starts, so a slow read doesn't eat into the 60 seconds for
  // sending.
  const body = await readPicture(localUri);
  const headers = new Headers(target.headers);
  // Replaces any content type among the target's headers, as header names ignore case, so the one
  // signed for is the one sent.
  headers.set('Content-Type', contentType);
  const limit = new AbortController();
  // The timer and the caller's signal both abort this one controller, since fetch is given a
  // single signal.
  const stop = () => limit.abort();
  const timer = setTimeout(stop, UPLOAD_TIMEOUT_MS);
  signal?.addEventListener('abort', stop);
  try {
    const { method, uploadUrl } = target;
    const reply = await fetch(uploadUrl, { method, headers, body, signal: limit.signal });
    if (!reply.ok) throw new ApiError(reply.status, 'UPLOAD_FAILED', failure);
  } catch (error) {
    // An abort becomes an ApiError with status 0, whichever of the two caused it; other errors,
    // including UPLOAD_FAILED, pass through unchanged.
    throw limit.signal.aborted ? new ApiError(0, 'REQUEST_TIMEOUT', failure) : error;
  } finally {
    clearTimeout(timer);
  }
}

async function upload(
  userId: string,
  localUri: string,
  contentType: string,
  failure: string,
): Promise<string | null> {
  let target: UploadTarget;
  try {
    target = await requestAvatarUpload(userId, contentType);
  } catch (error) {
    // Status 501 means not implemented, so it counts as an answer and not a failure. It is looked
    // for only while asking for the target; a 501 from the storage address still throws.
    if (error instanceof ApiError && error.status === 501) return null;
    throw error;
  }
  await sendPicture(target, localUri, contentType, failure);
  return target.publicUrl;
}

/** Gives the picture's public address, or null when the server takes no pictures. */
export const uploadImage = (userId: string, localUri: string, contentType = 'image/jpeg') =>
  upload(userId, localUri, contentType, 'Image upload failed.');

export async function uploadAvatar(
  userId: string,
  localUri: string,
  contentType = 'image/jpeg',
): Promise<string | null> {
  const avatarUrl = await upload(userId, localUri, contentType, 'Avatar upload failed.');
  // Runs after the picture has been stored, so the profile doesn't point at a missing file. If
  // this update fails, the whole call rejects although the upload went through.
  if (avatarUrl !== null) await updateProfile(userId, { avatarUrl });
  return avatarUrl;
}
