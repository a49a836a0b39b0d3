import { createBoundedCache } from '../lib/boundedCache';
import { createGate } from '../lib/gate';
import type { CommentActivity } from '../markets/MarketCardFooter';
import { readPageNotes } from '../markets/marketNotes';
import type { MarketNote } from '../server/records/markets';

const MOST_SHOWN = 3;
const MANY_NOTES = 50;
const MOST_READS = 2;
const FRESH_MS = 60_000;
const MOST_KEPT = 100;

const nameOf = ({ author }: MarketNote) =>
  author?.handle?.trim() || author?.displayName?.trim() || null;

function labelOf(lead: string | null, notes: number, others: number): string {
  if (!lead) return 'View comments';
  if (others === 0) return `${lead} commented`;
  if (notes >= MANY_NOTES) return `${lead} and others commented`;
  return `${lead} and ${others} ${others === 1 ? 'other' : 'others'} commented`;
}

/** Names who wrote on a market, given its notes with the most liked first. */
export function summarizeMarketComments(notes: readonly MarketNote[]): CommentActivity {
  const firstNotes = new Map<string, MarketNote>();
  for (const note of notes) {
    if (!firstNotes.has(note.post.userId)) firstNotes.set(note.post.userId, note);
  }
  const authors = [...firstNotes.values()];
  const [lead] = authors;
  return {
    label: labelOf(lead ? nameOf(lead) : null, notes.length, authors.length - 1),
    commenters: authors.slice(0, MOST_SHOWN).map((note) => ({
      userId: note.post.userId,
      name: nameOf(note) ?? 'Trader',
      avatarUrl: note.author?.avatarUrl ?? null,
    })),
    more: Math.max(0, authors.length - MOST_SHOWN),
  };
}

export type CommentedCard = {
  /** For whom the comments are read, and of which lines. */
  key: string;
  id: string;
  lines: readonly string[];
};

type IsWanted = () => boolean;
type Setup = { readNotes: Parameters<typeof readPageNotes>[0]; now: () => number };

/** The comment lines of market cards. However many come into view, few are read at once. */
export function createMarketComments({ readNotes, now }: Setup) {
  const known = createBoundedCache<string, CommentActivity>({
    max: MOST_KEPT,
    ttlMs: FRESH_MS,
    now,
  });
  const reads = new Map<string, { viewers: IsWanted[]; summary: Promise<CommentActivity> }>();
  const inTurn = createGate(MOST_READS);

  async function read({ key, id, lines }: CommentedCard, isWanted: IsWanted) {
    const readInTurn: typeof readNotes = (...asked) =>
      inTurn(async () => {
        if (!isWanted()) throw new Error('Comments read is no longer active');
        return readNotes(...asked);
      });
    const summary = summarizeMarketComments(await readPageNotes(readInTurn, id, 'liked', lines));
    if (isWanted()) known.set(key, summary);
    return summary;
  }

  return async (card: CommentedCard, isWanted: IsWanted): Promise<CommentActivity> => {
    const { key } = card;
    const summary = known.get(key);
    if (summary) return summary;
    const running = reads.get(key);
    if (running) {
      running.viewers.push(isWanted);
      return running.summary;
    }
    const viewers = [isWanted];
    const started = read(card, () => viewers.some((wants) => wants())).finally(() =>
      reads.delete(key),
    );
    reads.set(key, { viewers, summary: started });
    return started;
  };
}
