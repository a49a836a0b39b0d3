/*
 * Keeps the state of the guild form and runs its saving and deletion. Only the user's changes are
 * stored: the form shown is the guild as read with those laid over it, and saving lays them over a
 * fresh read. Picked pictures stay on the phone until then, when saveGuild uploads them and
 * creates or updates the guild. Saving and deleting share one runner, whose task hands back the
 * navigation step that follows success.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { orGone } from '../../people/guilds/guildErrors';
import { guildReading } from '../../people/guilds/membership';
import { readViewerId } from '../../people/ownAccount';
import { pickImage, UNREADABLE_PICTURE } from '../../platform/imagePicker';
import type { Draft } from '../../server/draft';
import { createGuild, deleteGuild, getGuild, updateGuild } from '../../server/endpoints/guilds';
import { uploadImage } from '../../server/endpoints/uploads';
import { goBackOr } from '../../ui/goBack';
import { openTab } from '../../ui/openTab';
import { useDraft } from '../../ui/useDraft';
import { useReading } from '../../ui/useReading';
import { useSaving } from '../../ui/useSaving';
import { guildHref, guildListHref } from '../guildHref';
import {
  formOf,
  type GuildForm,
  guildBody,
  guildDeleteError,
  guildSaveError,
  isNamed,
  newGuildSlug,
} from './guildFields';

export const leaveEditor = () => goBackOr('/community?tab=guilds');

/** The phone's pictures, with the address of each that the server has already. */
type Picked = Map<string, { mimeType: string; address?: string }>;

/** A guild saved again names the same pictures: only so is it known for the same. */
async function publicAddress(userId: string, uri: string | null | undefined, picked: Picked) {
  // Undefined means the picture was not changed, null that there is none; both pass through
  // without an upload.
  if (!uri) return uri;
  const picture = picked.get(uri);
  const address = picture?.address ?? (await uploadImage(userId, uri, picture?.mimeType));
  // Kept once the upload is done: if saving the guild then fails, the next try skips this upload.
  if (picture && address) picture.address = address;
  return address;
}

async function saveGuild(
  id: string,
  changes: Partial<GuildForm>,
  picked: Picked,
  draft: Draft,
): Promise<string> {
  const userId = await readViewerId();
  // Both uploads run at once. If either fails the guild is not saved, but an address the other one
  // gained stays in the map.
  const pictures = await Promise.all([
    publicAddress(userId, changes.avatar, picked),
    publicAddress(userId, changes.banner, picked),
  ]);
  // The rest may have been changed elsewhere, even while a picture was on its way.
  const before = id ? (await getGuild(id)).guild : undefined;
  // The changes win over the fresh read. If only the name was altered, the description sent is the
  // one the server has now.
  const form = { ...formOf(before), ...changes };
  // These defaults apply to undefined only: an unchanged picture takes the guild's present
  // address, while null stays null and is dropped by guildBody.
  const [avatarUrl = before?.avatarUrl, bannerUrl = before?.bannerUrl] = pictures;
  const { name, ...fields } = guildBody(form, { avatarUrl, bannerUrl });
  if (id) {
    // When an existing guild's name is blank, it is left out of both the request and the held
    // copy; save asks isNamed for new guilds only.
    const saved = name ? { name, ...fields } : fields;
    await updateGuild(id, saved);
    guildReading.change((held) => ({ ...held, guild: { ...held.guild, ...saved } }), id);
    return id;
  }
  const { guild } = await createGuild({ slug: newGuildSlug(name, draft), name, ...fields }, draft);
  return guild.id;
}

/** Creates a guild, or changes the one with this id. */
export function useGuildEditor(id: string) {
  const { value: detail, error: readError, again } = useReading(guildReading, id || null);
  const [changes, setChanges] = useState<Partial<GuildForm>>({});
  const form = { ...formOf(detail?.guild), ...changes };
  const draft = useDraft(changes);
  const { saving: busy, save } = useSaving();
  const [work, setWork] = useState<'saving' | 'deleting'>('saving');
  const [error, setError] = useState<string | null>(null);
  const [picked] = useState<Picked>(() => new Map());
  const loading = id !== '' && !detail;

  function change(made: Partial<GuildForm>) {
    setError(null);
    // Merges into the latest changes, not those of the render that made this function, so a
    // picture chosen slowly doesn't undo words typed meanwhile.
    setChanges((before) => ({ ...before, ...made }));
  }

  const run = (
    kind: 'saving' | 'deleting',
    task: () => Promise<() => void>,
    failure: (error: unknown) => string,
  ) =>
    save(async () => {
      // An existing guild can't be saved or deleted before it has been read; for a new one loading
      // is false from the start.
      if (loading) return;
      setWork(kind);
      setError(null);
      try {
        return await task();
      } catch (caught) {
        setError(failure(caught));
      }
    });

  return {
    form,
    loading,
    isOwner: detail?.viewerRole === 'owner',
    busy,
    work: busy ? work : null,
    error: loading && readError !== undefined ? 'Could not load this guild.' : error,
    change,
    retry: again,

    async pick(picture: 'avatar' | 'banner') {
      try {
        const chosen = await pickImage();
        if (!chosen) return;
        // Entered before the form names this uri, so that a save finds its type for the upload.
        picked.set(chosen.uri, { mimeType: chosen.mimeType });
        change({ [picture]: chosen.uri });
      } catch {
        setError(UNREADABLE_PICTURE);
      }
    },

    save() {
      if (!id && !isNamed(form)) {
        setError('Give your guild a name (3+ characters).');
        return;
      }
      void run(
        'saving',
        async () => {
          const savedId = await saveGuild(id, changes, picked, draft);
          return id ? leaveEditor : () => router.replace(guildHref(savedId));
        },
        guildSaveError,
      );
    },

    remove: () =>
      run(
        'deleting',
        async () => {
          await orGone(deleteGuild(id));
          return () => openTab(guildListHref());
        },
        guildDeleteError,
      ),
  };
}
