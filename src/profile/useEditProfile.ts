/*
 * Holds the edits of a profile form and saves only what differs from the stored profile. Typed
 * values lie over the profile's own, and `changes` is worked out from the two on every render. A
 * save draws the picture, checks the account, uploads, writes the profile and then updates the
 * local copy, in that order. A failure ends in `note`, in the handle's availability, or in
 * `onUnsaved` once the sheet is gone.
 */
import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { changeOwnProfile, type OwnAccount } from '../people/ownAccount';
import { type PickedImage, pickImage, UNREADABLE_PICTURE } from '../platform/imagePicker';
import { pictureOf } from '../platform/viewImage';
import { getMe, updateProfile } from '../server/endpoints/accounts';
import { uploadImage } from '../server/endpoints/uploads';
import { socialRefusal } from '../server/failures';
import type { ProfileFields } from '../server/records/people';
import {
  HANDLE_STATUS,
  handleRefusal,
  isRefusedHandle,
  useHandleAvailability,
} from '../session/useHandleAvailability';
import { AVATAR_PICTURE, type PresetAvatar } from '../ui/avatarPresets';
import { useMounted } from '../ui/useMounted';
import { useSaving } from '../ui/useSaving';

const FAILED = 'Your profile wasn’t saved. Check your connection and try again.';
const NO_PICTURES = 'Pictures can’t be changed right now. Save again to keep the rest.';

type Fields = { name: string; handle: string; bio: string };
type Picture = { photo: PickedImage } | { preset: PresetAvatar };

/** `onUnsaved` hears why a save failed that was still under way when its sheet was put away. */
export function useEditProfile(
  { userId, profile }: OwnAccount,
  onSaved: () => void,
  onUnsaved: (text: string) => void,
) {
  const before: Fields = {
    name: profile.displayName ?? '',
    handle: profile.handle ?? '',
    bio: profile.bio ?? '',
  };
  const [typed, setTyped] = useState<Partial<Fields>>({});
  const fields = { ...before, ...typed };
  const [picture, setPicture] = useState<Picture | null>(null);
  const { saving, save } = useSaving();
  const [note, setNote] = useState<string | null>(null);
  const isHere = useMounted();
  const tell = (text: string) => (isHere() ? setNote(text) : onUnsaved(text));
  const face = useRef<View>(null);
  const handle = fields.handle.trim();
  const isRenamed = handle !== before.handle;
  const [availability, setAvailability] = useHandleAvailability(isRenamed ? handle : '');

  // Only edited fields get a key. A name or bio that was emptied is sent as null: changing the bio
  // from "Hi" to two spaces gives `{ bio: null }`.
  const changes: ProfileFields = {};
  if (isRenamed) changes.handle = handle;
  if (fields.name.trim() !== before.name) changes.displayName = fields.name.trim() || null;
  if (fields.bio.trim() !== before.bio) changes.bio = fields.bio.trim() || null;
  const hasChanges = picture !== null || Object.keys(changes).length > 0;
  // The handle's length counts even when only another field was edited.
  const canSave = hasChanges && handle.length >= 3 && !isRefusedHandle(availability);

  const imageOf = async (chosen: Picture) =>
    'photo' in chosen
      ? chosen.photo
      : { uri: await pictureOf(face, AVATAR_PICTURE), mimeType: 'image/png' };

  async function saveChanges() {
    setNote(null);
    try {
      // First of all: the face is gone as soon as another screen covers the sheet.
      const image = picture && (await imageOf(picture));
      // The session may have moved to another account since the form opened. Asking before the
      // upload keeps both writes from running for the wrong one.
      if ((await getMe()).userId !== userId) throw new Error('Account changed.');
      const avatarUrl = image && (await uploadImage(userId, image.uri, image.mimeType));
      // Without a URL the save stops before the profile is written. Only the picture is dropped;
      // the typed fields stay, so saving again sends them.
      if (image && !avatarUrl) {
        setPicture(null);
        tell(NO_PICTURES);
        return;
      }
      const saved = { ...changes, ...(avatarUrl && { avatarUrl }) };
      await updateProfile(userId, saved);
      changeOwnProfile(saved);
      // Returned, not called: `save` receives the callback as the result of a successful run.
      return onSaved;
    } catch (error) {
      const words = socialRefusal(error);
      // Beside other words, a username that was found free isn't what the server objects to.
      const isFree = availability === 'free' && Object.keys(changes).length > 1;
      // With a free new handle, an edited bio and words from `socialRefusal`, `refusal` is
      // undefined and the words are told. With the handle as the only change, `handleRefusal`
      // decides first.
      const refusal = isRenamed && !(words && isFree) ? handleRefusal(error) : undefined;
      if (!refusal) tell(words ?? FAILED);
      else if (isHere()) setAvailability(refusal);
      else onUnsaved(`Your profile wasn’t saved. ${HANDLE_STATUS[refusal]}`);
    }
  }

  return {
    fields,
    change: (change: Partial<Fields>) => setTyped((last) => ({ ...last, ...change })),
    availability,
    picture,
    face,
    choosePreset: (preset: PresetAvatar) => setPicture({ preset }),
    async choosePhoto() {
      setNote(null);
      try {
        const photo = await pickImage({ square: true, quality: 0.85 });
        // No photo leaves the earlier choice in place.
        if (photo) setPicture({ photo });
      } catch {
        setNote(UNREADABLE_PICTURE);
      }
    },
    canSave,
    saving,
    note,
    save: () => save(saveChanges),
  };
}
