import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { bonusHomeCard } from './bonusCards';
import { bonusProgress, bonusSpotJustNow } from './bonusProgress';
import type { GuildBonusView } from './bonusRead';
import { guildBonusView, subscribeGuildBonus } from './guildBonus';

export function useGuildBonus(): GuildBonusView {
  const { identity } = useSignedIn();
  const view = useCallback(() => guildBonusView(identity), [identity]);
  return useSyncExternalStore(subscribeGuildBonus, view, view);
}

export function useGuildBonusScreens() {
  const view = useGuildBonus();
  return useMemo(
    () => ({
      view,
      progress: bonusProgress(view),
      spotJustNow: bonusSpotJustNow(view, serverNow()),
    }),
    [view],
  );
}

export function useBonusHomeCard() {
  const { progress } = useGuildBonusScreens();
  return useMemo(() => bonusHomeCard(progress), [progress]);
}
