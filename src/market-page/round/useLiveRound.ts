import { router } from 'expo-router';
import { useCallback } from 'react';
import { sameText } from '../../lib/sameText';
import { ApiError } from '../../server/apiError';
import { getMarketBySlug } from '../../server/endpoints/markets';
import { serverNow } from '../../server/serverClock';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';
import { usePage } from '../page';
import { liveSlugForLane } from '../sports/liveSlug';
import { useServerTime } from '../useServerTime';

const RETRY_MS = 30_000;

/** A round is known by its name before the server has it, so that no failure is the last word. */
const roundBySlug = createReading(
  'round',
  (slug: string, signal) =>
    getMarketBySlug(slug, signal).catch(() => {
      throw new ApiError(503, 'ROUND_UNKNOWN', 'The round can’t be opened yet.', null, RETRY_MS);
    }),
  { keepsTrying: true },
);

/** Opens the round that has taken the place of the page's own, once there is one. */
export function useLiveRound(): (() => void) | undefined {
  const { id, view, marketClass } = usePage();
  const slug = view.slug?.toLowerCase() ?? '';
  const { startMs = 0, endMs = 0 } = marketClass.window ?? {};
  const target = useServerTime((now) => {
    const live = now >= startMs && now < endMs ? null : liveSlugForLane(slug, now);
    return live === slug ? null : live;
  });
  const { value } = useReading(roundBySlug, target);
  const conditionId = value?.conditionId;
  const open = useCallback(() => {
    if (!conditionId || liveSlugForLane(slug, serverNow()) !== target) return;
    router.replace({ pathname: '/market/[id]', params: { id: conditionId } });
  }, [conditionId, slug, target]);
  return conditionId && !sameText(conditionId, id) ? open : undefined;
}
