import { useMemo } from 'react';
import { useLiveCards } from '../live/prices';
import { activityEmbed } from '../markets/activityEmbed';
import type { ActivityEmbed } from '../markets/types';
import { getMarket } from '../server/endpoints/markets';
import { createReading } from '../ui/reading';
import { useReading } from '../ui/useReading';

const tradedMarket = createReading('traded market', (id: string, signal) => getMarket(id, signal), {
  freshMs: 30_000,
});

/** The market that a post's trade was made in, at its live prices. */
export function usePostMarket(id: string | undefined): ActivityEmbed | undefined {
  const { value } = useReading(tradedMarket, id ?? null);
  const [live] = useLiveCards(useMemo(() => (value ? [value] : []), [value]));
  return id && live ? activityEmbed(live, id) : undefined;
}
