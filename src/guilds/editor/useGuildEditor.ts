import { router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { guildGone } from '../../people/guilds/guildErrors';
import { pickImage } from '../../platform/imagePicker';
import { getMe } from '../../server/endpoints/accounts';
import { createGuild, deleteGuild, getGuild, updateGuild } from '../../server/endpoints/guilds';
import { uploadImage } from '../../server/endpoints/uploads';
import { goBackOr } from '../../ui/goBack';
import { openTab } from '../../ui/openTab';
import { guildHref, guildListHref } from '../guildHref';
import { useStillShown } from '../useStillShown';
import {
  EMPTY_FORM,
  type GuildForm,
  guildBody,
  guildChanges,
  guildDeleteError,
  guildSaveError,
  guildSlug,
  isNamed,
} from './guildFields';

export const leaveEditor = () => goBackOr('/community?tab=guilds');

/** The addresses of the phone's pictures that the server has already. */
type Uploaded = Map<string, string>;

/** A guild saved again names the same pictures: only so is it known for the same. */
async function publicAddress(userId: string, uri: string | null, uploaded: Uploaded) {
  if (!uri || uri.startsWith('http')) return uri;
  const address = uploaded.get(uri) ?? (await uploadImage(userId, uri));
  if (address) uploaded.set(uri, address);
  return address;
}

async function saveGuild(id: string, form: GuildForm, uploaded: Uploaded): Promise<string> {
  const { userId } = await getMe();
  const [avatarUrl, bannerUrl] = await Promise.all([
    publicAddress(userId, form.avatar, uploaded),
    publicAddress(userId, form.banner, uploaded),
  ]);
  const pictures = { avatarUrl, bannerUrl };
  if (id) {
    await updateGuild(id, guildChanges(form, pictures));
    return id;
  }
  const name = form.name.trim();
  const { guild } = await createGuild({
    slug: guildSlug(name),
    name,
    ...guildBody(form, pictures),
  });
  return guild.id;
}

/** Creates a guild, or changes the one with this id. */
export function useGuildEditor(id: string) {
  const isShown = useStillShown();
  const [form, setForm] = useState(EMPTY_FORM);
  const [loadedId, setLoadedId] = useState('');
  const [attempt, setAttempt] = useState(0);
  const [isOwner, setOwner] = useState(false);
  const [work, setWork] = useState<'saving' | 'deleting' | null>(null);
  const [error, setError] = useState<string | null>(null);
  const isWorking = useRef(false);
  const [uploaded] = useState<Uploaded>(() => new Map());
  const loading = id !== loadedId;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt reads anew.
  useEffect(() => {
    setLoadedId('');
    setError(null);
    if (!id) return;
    let isWanted = true;
    getGuild(id).then(
      ({ guild, viewerRole }) => {
        if (!isWanted) return;
        const { name, description, joinPolicy, avatarUrl, bannerUrl } = guild;
        setOwner(viewerRole === 'owner');
        setForm({
          name,
          description: description ?? '',
          joinPolicy,
          avatar: avatarUrl,
          banner: bannerUrl,
        });
        setLoadedId(id);
      },
      () => {
        if (isWanted) setError('Could not load this guild.');
      },
    );
    return () => {
      isWanted = false;
    };
  }, [id, attempt]);

  const change = (changes: Partial<GuildForm>) => setForm((before) => ({ ...before, ...changes }));

  /** Whoever has left the editor meanwhile is not led anywhere. */
  async function run(
    kind: 'saving' | 'deleting',
    task: () => Promise<() => void>,
    failure: (error: unknown) => string,
  ) {
    if (isWorking.current || loading) return;
    isWorking.current = true;
    setWork(kind);
    setError(null);
    try {
      const leadOn = await task();
      if (isShown()) leadOn();
    } catch (caught) {
      setError(failure(caught));
      setWork(null);
      isWorking.current = false;
    }
  }

  return {
    form,
    loading,
    isOwner: isOwner && !loading,
    busy: work !== null,
    work,
    error,
    change,
    retry: () => setAttempt((count) => count + 1),

    async pick(picture: 'avatar' | 'banner') {
      const picked = await pickImage();
      if (picked) change({ [picture]: picked.uri });
    },

    save() {
      if (!id && !isNamed(form)) {
        setError('Give your guild a name (3+ characters).');
        return;
      }
      void run(
        'saving',
        async () => {
          const savedId = await saveGuild(id, form, uploaded);
          return id ? leaveEditor : () => router.replace(guildHref(savedId));
        },
        guildSaveError,
      );
    },

    remove: () =>
      run(
        'deleting',
        async () => {
          await deleteGuild(id).catch((caught) => {
            if (!guildGone(caught)) throw caught;
          });
          return () => openTab(guildListHref());
        },
        guildDeleteError,
      ),
  };
}
