import { router } from 'expo-router';
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useLivePriceFocus } from '../../live/useLivePriceFocus';
import { joinForBonus } from '../../people/guildBonus/joinForBonus';
import { readGuildBadges } from '../../people/guilds/guildBadges';
import { getMe } from '../../server/endpoints/accounts';
import * as guildCalls from '../../server/endpoints/guilds';
import { openTab } from '../../ui/openTab';
import { createGuildChat } from '../chat/guildChat';
import { guildListHref } from '../guildHref';
import { useStillShown } from '../useStillShown';
import { createGuildPage, type GuildPageState, type GuildView } from './guildPage';

const pageCalls = {
  ...guildCalls,
  getMe,
  readGuildBadges,
  joinGuild: (userId: string, guildId: string) =>
    joinForBonus(() => guildCalls.joinGuild(userId, guildId)),
};

function openPage(guildId: string, view: GuildView, isShown: () => boolean) {
  const page = createGuildPage({
    guildId,
    view,
    calls: pageCalls,
    onDeleted: () => {
      if (isShown()) openTab(guildListHref());
    },
  });
  const chat = createGuildChat({
    guildId,
    calls: guildCalls,
    viewerId: page.viewerId,
    profileOf: (userId) => page.get().members?.find((one) => one.userId === userId)?.profile,
    onGone: page.expelled,
    now: Date.now,
  });
  return { ...page, chat };
}

export type GuildPageModel = ReturnType<typeof openPage>;
export type GuildPart = { page: GuildPageModel };

/** The page of one guild, loaded once it is open and again after its editor. */
export function useGuildPage(guildId: string, view: GuildView) {
  const isShown = useStillShown();
  const [page] = useState(() => openPage(guildId, view, isShown));
  const isFocused = useLivePriceFocus();
  const reloadsOnReturn = useRef(false);

  useEffect(() => void page.load(), [page]);
  useEffect(() => {
    if (!isFocused || !reloadsOnReturn.current) return;
    reloadsOnReturn.current = false;
    void page.load();
  }, [isFocused, page]);

  const edit = useCallback(() => {
    reloadsOnReturn.current = true;
    const id = page.get().guild?.id ?? guildId;
    router.push({ pathname: '/guilds/edit', params: { id } });
  }, [page, guildId]);
  return { page, isFocused, edit };
}

/** One field of the page's state; a change of another draws nothing. */
export function usePageState<Name extends keyof GuildPageState>(
  { subscribe, get }: GuildPageModel,
  name: Name,
): GuildPageState[Name] {
  const field = () => get()[name];
  return useSyncExternalStore(subscribe, field, field);
}

export const useGuildTitle = (page: GuildPageModel): string => {
  const name = usePageState(page, 'guild')?.name;
  const isWaiting = usePageState(page, 'waiting');
  return name ?? (isWaiting ? '' : page.guildId);
};
