import { useMemo } from 'react';
import { createGate } from '../lib/gate';
import type { CommentActivity } from '../markets/MarketCardFooter';
import { noteMarketIds, pageLineIds, readPageNotes } from '../markets/marketNotes';
import { getMarketNotes } from '../server/endpoints/markets';
import type { MarketSummary } from '../server/records/markets';
import { createReading } from '../ui/reading';
import { useReadings } from '../ui/useReading';
import { afterNextFrame } from './afterNextFrame';
import { summarizeMarketComments } from './marketComments';

type Card = { id: string; lines: string[]; rank: number };

const FRESH_MS = 60_000;
const NO_COMMENTS = summarizeMarketComments([]);

/** However many cards come into view, few are read at once. */
const inTurn = createGate(2);

const cardComments = createReading(
  'card comments',
  async ({ id, lines }: Card, signal): Promise<CommentActivity> => {
    // The cards themselves come first.
    await new Promise<void>((drawn) => void afterNextFrame(drawn));
    const readNotes: typeof getMarketNotes = (...asked) =>
      inTurn(async () => {
        if (signal.aborted) throw new Error('Comments read is no longer active');
        return getMarketNotes(...asked);
      });
    return summarizeMarketComments(await readPageNotes(readNotes, id, 'liked', lines));
  },
  { freshMs: FRESH_MS },
);

function cardsOf(markets: readonly MarketSummary[], rank: number): Card[] {
  const byId = new Map(markets.map((market) => [market.conditionId, market]));
  return [...byId].flatMap(([id, market]) => {
    const lines = noteMarketIds(id, null, pageLineIds(market, null));
    return lines.length > 0 ? [{ id, lines, rank }] : [];
  });
}

/** Who commented on the markets in view, by condition id; another `rank` reads them anew. */
export function useHomeCommentActivity(
  markets: readonly MarketSummary[],
  enabled: boolean,
  rank: number,
): ReadonlyMap<string, CommentActivity> {
  const cards = useMemo(() => cardsOf(markets, rank), [markets, rank]);
  const comments = useReadings(cardComments, cards, { isWanted: enabled });
  return useMemo(
    () =>
      new Map(
        cards.flatMap(({ id }, at): [string, CommentActivity][] => {
          const { value, error } = comments[at] ?? {};
          const activity = value ?? (error ? NO_COMMENTS : undefined);
          return activity ? [[id, activity]] : [];
        }),
      ),
    [cards, comments],
  );
}
