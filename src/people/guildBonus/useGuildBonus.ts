/*
 * Ties the signed-in person's guild bonus to React. The store's view flows from useGuildBonus into
 * useGuildBonusScreens, which derives what screens show, and from there its progress goes on to
 * the home card.
 */
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { bonusHomeCard } from './bonusCards';
import { bonusEnd } from './bonusEnd';
import { bonusProgress, bonusSpotJustNow } from './bonusProgress';
import type { GuildBonusView } from './bonusRead';
import { guildBonusView, subscribeGuildBonus } from './guildBonus';

export function useGuildBonus(): GuildBonusView {
  const { identity } = useSignedIn();
  // A change of identity makes a new getter, so the view read is that of whoever is signed in now.
  const view = useCallback(() => guildBonusView(identity), [identity]);
  return useSyncExternalStore(subscribeGuildBonus, view, view);
}

export function useGuildBonusScreens() {
  const view = useGuildBonus();
  // The server's clock is read when the view changes, not on each render, so spotJustNow stays as
  // it was until then.
  return useMemo(() => {
    const end = bonusEnd(view);
    return {
      view,
      /** Why nothing more can be had; then nobody is asked for a step either. */
      end,
      progress: end ? null : bonusProgress(view),
      spotJustNow: bonusSpotJustNow(view, serverNow()),
    };
  }, [view]);
}

export function useBonusHomeCard() {
  const { progress } = useGuildBonusScreens();
  return useMemo(() => bonusHomeCard(progress), [progress]);
}
