import { useMemo } from 'react';
import { useLiveCards } from '../live/prices';
import { activityEmbed } from '../markets/activityEmbed';
import { marketRecord } from '../markets/marketRecord';
import type { ActivityEmbed } from '../markets/types';
import { useReading } from '../ui/useReading';

/** The market that a post's trade was made in, at its live prices. */
export function usePostMarket(id: string | undefined): ActivityEmbed | undefined {
  const { value } = useReading(marketRecord, id ?? null);
  const [live] = useLiveCards(useMemo(() => (value ? [value] : []), [value]));
  return id && live ? activityEmbed(live, id) : undefined;
}
