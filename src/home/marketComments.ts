/*
 * Sums up a market's notes as a label and a few faces for its card. The notes are first cut down
 * to one for each author, and both the label and the faces are taken from those.
 */
import type { CommentActivity } from '../markets/MarketCardFooter';
import type { MarketNote } from '../server/records/markets';

const MOST_SHOWN = 3;
/**
 * From this many notes on, the label says "others" without a number.
 */
const MANY_NOTES = 50;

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
    // The first note of an author wins, so the authors keep the order of the notes and the first
    // of them leads the label.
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
