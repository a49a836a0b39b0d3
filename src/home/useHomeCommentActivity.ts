/*
 * Reads the comments of the markets in view and sums them up for their cards. Markets become small
 * requests, a shared reading fetches the notes for each, and the notes of blocked people are
 * removed before summing up. The resulting map is built by position, so the requests and their
 * replies must stay in the same order.
 */
import { useMemo } from 'react';
import { createGate } from '../lib/gate';
import type { CommentActivity } from '../markets/MarketCardFooter';
import { noteMarketIds, pageLineIds, readPageNotes } from '../markets/marketNotes';
import { type ModerationSlot, useModerationSlot } from '../people/moderationSlot';
import { getMarketNotes } from '../server/endpoints/markets';
import type { MarketNote, MarketSummary } from '../server/records/markets';
import { createReading } from '../ui/reading';
import { useReadings } from '../ui/useReading';
import { afterNextFrame } from './afterNextFrame';
import { summarizeMarketComments } from './marketComments';

/**
 * This is the whole request, so a new rank makes it a different one even for the same market.
 */
type Card = { id: string; lines: string[]; rank: number };

const FRESH_MS = 60_000;
const NO_NOTES: readonly MarketNote[] = [];

/** However many cards come into view, few are read at once. */
const inTurn = createGate(2);

const cardComments = createReading(
  'card comments',
  async ({ id, lines }: Card, signal): Promise<readonly MarketNote[]> => {
    // The cards themselves come first.
    await new Promise<void>((drawn) => void afterNextFrame(drawn));
    const readNotes: typeof getMarketNotes = (...asked) =>
      inTurn(async () => {
        // Checked inside the turn, because the card may have gone out of view while its read was
        // waiting. Throwing here spares the request.
        if (signal.aborted) throw new Error('Comments read is no longer active');
        return getMarketNotes(...asked);
      });
    return readPageNotes(readNotes, id, 'liked', lines);
  },
  { freshMs: FRESH_MS },
);

function cardsOf(markets: readonly MarketSummary[], rank: number): Card[] {
  // A market listed twice is asked for once, in the place where it first appeared and with the
  // data of its last entry.
  const byId = new Map(markets.map((market) => [market.conditionId, market]));
  return [...byId].flatMap(([id, market]) => {
    const lines = noteMarketIds(id, null, pageLineIds(market, null));
    // Markets without any line ids are dropped, so a position here may differ from the one in the
    // incoming list.
    return lines.length > 0 ? [{ id, lines, rank }] : [];
  });
}

/** A list keeps its summary, so that a card is drawn again only for news of its own. */
function createSummaries(isBlocked: ModerationSlot['isBlocked']) {
  // Keyed by the array itself and held weakly, so a summary can go when its notes do. Equal notes
  // in another array are summed up anew.
  const known = new WeakMap<readonly MarketNote[], CommentActivity>();
  return (notes: readonly MarketNote[]): CommentActivity => {
    const summary =
      known.get(notes) ??
      summarizeMarketComments(notes.filter(({ post }) => !isBlocked(post.userId)));
    known.set(notes, summary);
    return summary;
  };
}

/** Who commented on the markets in view, by condition id; another `rank` reads them anew. */
export function useHomeCommentActivity(
  markets: readonly MarketSummary[],
  enabled: boolean,
  rank: number,
): ReadonlyMap<string, CommentActivity> {
  const cards = useMemo(() => cardsOf(markets, rank), [markets, rank]);
  const comments = useReadings(cardComments, cards, { isWanted: enabled });
  const { isBlocked } = useModerationSlot();
  // A changed block check starts an empty cache, as the old summaries were filtered by the earlier
  // one.
  const summaryOf = useMemo(() => createSummaries(isBlocked), [isBlocked]);
  return useMemo(
    () =>
      new Map(
        cards.flatMap(({ id }, at): [string, CommentActivity][] => {
          const { value, error } = comments[at] ?? {};
          // Notes already held win over an error. A failed read without them counts as no
          // comments, while one still under way leaves its market out of the map.
          const notes = value ?? (error ? NO_NOTES : undefined);
          return notes ? [[id, summaryOf(notes)]] : [];
        }),
      ),
    [cards, comments, summaryOf],
  );
}
