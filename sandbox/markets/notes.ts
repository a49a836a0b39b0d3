/*
 * Keeps the notes written under markets in the sandbox's world, listed by lower-case condition id.
 * `notesOf` fills a market's list on its first read through `write`; `addNote` and `removeNote` go
 * through it as well, so users' notes share a list with the made-up ones. Each change to the store
 * is followed by `sandbox.changed()`. `noteRecord` and `sortNotes` prepare notes for a reader.
 */
import { own } from '../../src/lib/record';
import type { Sandbox } from '../sandbox';
import { canSee } from '../social/people';
import { HOUR } from './calendar';
import { listingById } from './catalogue';
import { drawn, pick, seedOf, shuffled } from './random';
import { REMARKS, REMARKS_ON } from './remarks';
import { publicSummary, TRADERS } from './traders';
import type { Listing } from './types';
import type { Note } from './world';

/** The notes of one market. What the traders have written there is made up on the first read. */
export function notesOf(sandbox: Sandbox, conditionId: string): Note[] {
  const id = conditionId.toLowerCase();
  const { notes } = sandbox.world.markets;
  const known = own(notes, id);
  // An empty list counts as known, so notes that were all removed are not made up again.
  if (known) return known;
  const listing = listingById(id, sandbox.now());
  if (!listing) return [];
  const written = write(listing, id, sandbox.now());
  // Only a list with notes is stored; a market without any goes through `write` again on the next
  // read.
  if (written.length > 0) {
    notes[id] = written;
    sandbox.changed();
  }
  return written;
}

/**
 * Searches the stored lists only, so a made-up note can be found once its market has been read.
 */
export const noteById = (sandbox: Sandbox, postId: string): Note | null =>
  Object.values(sandbox.world.markets.notes)
    .flat()
    .find(({ id }) => id === postId) ?? null;

export function addNote(
  sandbox: Sandbox,
  note: Pick<Note, 'id' | 'conditionId' | 'userId' | 'body' | 'trade'>,
): Note {
  const conditionId = note.conditionId.toLowerCase();
  const added: Note = {
    ...note,
    conditionId,
    createdAtMs: sandbox.now(),
    likes: 0,
    likedBy: [],
  };
  // `notesOf` has to run before the list is stored. Otherwise the new note alone would count as
  // the known list, and the traders' notes would never be written.
  sandbox.world.markets.notes[conditionId] = [added, ...notesOf(sandbox, conditionId)];
  sandbox.changed();
  return added;
}

export function removeNote(sandbox: Sandbox, postId: string): void {
  const note = noteById(sandbox, postId);
  if (!note) return;
  const { notes } = sandbox.world.markets;
  notes[note.conditionId] = notesOf(sandbox, note.conditionId).filter(({ id }) => id !== postId);
  sandbox.changed();
}

/**
 * `likes` is the number a note started with and `likedBy` names those who liked it since: 12 and
 * two names make 14.
 */
export const likesOf = ({ likes, likedBy }: Note): number => likes + likedBy.length;

/** What the viewer finds written under a post. */
export const commentsOn = (sandbox: Sandbox, { id }: Note, viewerId: string) =>
  sandbox.world.social.comments.filter(
    ({ postId, userId }) => postId === id && canSee(sandbox, viewerId, userId),
  );

/**
 * `commentCount` and `likedByViewer` depend on the viewer, so a record made for one must not be
 * given to another.
 */
export const noteRecord = (sandbox: Sandbox, note: Note, viewerId: string) => ({
  post: {
    id: note.id,
    userId: note.userId,
    body: note.body,
    createdAt: new Date(note.createdAtMs).toISOString(),
    likeCount: likesOf(note),
    commentCount: commentsOn(sandbox, note, viewerId).length,
    likedByViewer: note.likedBy.includes(viewerId),
    ...(note.trade && { tradeRef: note.trade }),
  },
  author: publicSummary(sandbox, note.userId),
});

/**
 * Whatever is not 'newest' sorts by likes, with the newer note first among equals. `toSorted`
 * leaves the stored list in its order.
 */
export function sortNotes(notes: Note[], sort: string | undefined): Note[] {
  const newest = (a: Note, b: Note) => b.createdAtMs - a.createdAtMs;
  return notes.toSorted(
    sort === 'newest' ? newest : (a, b) => likesOf(b) - likesOf(a) || newest(a, b),
  );
}

/** Rounds are over before anybody has written a word, and side lines are discussed at the game. */
function write({ market, ladder }: Omit<Listing, 'inLists'>, id: string, now: number): Note[] {
  // A colon and a space in the question mark a side line; a listing with a ladder gets notes all
  // the same.
  const isAside = market.beginsAtMs !== undefined || market.question.includes(': ');
  if (isAside && !ladder) return [];
  const seed = seedOf(market.slug);
  const remarks = shuffled([...(REMARKS_ON[market.category] ?? []), ...REMARKS], seed);
  const authors = shuffled(TRADERS, seed + 1);
  const turnover = (ladder?.rungs ?? [market]).reduce((sum, rung) => sum + rung.turnoverUsd, 0);
  // Busier markets get more notes: a turnover of 1,000,000 with a draw of 0.5 gives 2.5 + 6 - 4.5
  // = 4. At zero turnover the logarithm is minus infinity, and the maximum turns that into none.
  const count = Math.max(0, Math.floor(drawn(seed, 2) * 5 + Math.log10(turnover) - 4.5));
  // Draws for outcome, age and likes are numbered from 10, 30 and 50, which keeps them apart as
  // long as there are no more than 20 notes.
  return authors.slice(0, count).map(({ userId }, index) => {
    // For a ladder the draw is squared, which shifts it towards the low end: 0.5 becomes 0.25.
    const share = drawn(seed, 10 + index);
    const outcome = ladder
      ? (pick(ladder.rungs, share ** 2).lineName ?? 'Yes')
      : pick(market.names, share);
    // No note is dated further back than about the opening or nine days, whichever is nearer. The
    // squared draw below crowds the notes towards now.
    const since = Math.min(now - market.opensAtMs, 9 * 24 * HOUR);
    return {
      id: `note-${id.slice(2, 18)}-${index}`,
      conditionId: id,
      userId,
      body: pick(remarks, index / remarks.length).replaceAll('{side}', outcome),
      createdAtMs: Math.round(now - since * drawn(seed, 30 + index) ** 2 - 60_000),
      likes: Math.floor(64 * drawn(seed, 50 + index) ** 2),
      likedBy: [],
      trade: { side: 'buy', outcome },
    };
  });
}
