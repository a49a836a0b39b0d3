import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { bonusHomeCard } from './bonusCards';
import { bonusEnd, type ShownGuildBonus } from './bonusEnd';
import { bonusProgress, bonusSpotJustNow } from './bonusProgress';
import { shownGuildBonus, subscribeGuildBonus } from './guildBonus';

export function useGuildBonus(): ShownGuildBonus {
  const { identity } = useSignedIn();
  const view = useCallback(() => shownGuildBonus(identity), [identity]);
  return useSyncExternalStore(subscribeGuildBonus, view, view);
}

export function useGuildBonusScreens() {
  const view = useGuildBonus();
  return useMemo(() => {
    const end = view.lost ?? (view.shown ? bonusEnd(view) : null);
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
  const { view, progress } = useGuildBonusScreens();
  return useMemo(
    () => (view.lost ? ({ kind: 'lost', ...view.lost } as const) : bonusHomeCard(progress)),
    [view, progress],
  );
}
