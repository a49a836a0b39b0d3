/*
 * Tests which markets a page asks notes for, how two lists of notes merge, and how the reader
 * copes with a server that answers for one market alone. Ids are made from small numbers, so an
 * expected list shows its order at a glance.
 */
import type { MarketNote } from '../server/records/markets';
import { mergeNotes, noteMarketIds, pageLineIds, readPageNotes } from './marketNotes';

const idOf = (count: number) => `0x${String(count).padStart(64, '0')}`;

const note = (id: string, likeCount = 0, createdAt = ''): MarketNote => ({
  post: {
    id,
    userId: 'u',
    body: id,
    likeCount,
    commentCount: 0,
    likedByViewer: false,
    createdAt,
  },
});
const idsOf = (notes: readonly MarketNote[]) => notes.map(({ post }) => post.id);

test('a page hears the notes of its market, its position and its lines, each once', () => {
  const upper = `0x${'A'.repeat(64)}`;
  const lines = Array.from({ length: 60 }, (_, at) => idOf(at));
  // The second id is the first in lower case and 'Yes' is no condition id, so both drop out; 61
  // ids are left and the limit cuts them to 50.
  const ids = noteMarketIds(upper, upper.toLowerCase().replace('0X', '0x'), ['Yes', ...lines]);
  expect(ids.slice(0, 2)).toEqual([upper, idOf(0)]);
  expect(ids).toHaveLength(50);

  const outcomes = [{ id: 'Yes' }, { id: idOf(1) }].map((outcome) => ({
    ...outcome,
    name: '',
    probability: null,
    priceCents: null,
  }));
  // Totals stand first here, yet the spread's id comes out first, because the function sets the
  // order of the lists.
  const board = { totals: [{ conditionId: idOf(3) }], spreads: [{ conditionId: idOf(2) }] };
  expect(pageLineIds({ outcomes }, board)).toEqual([1, 2, 3].map(idOf));
});

test('a merged list is sorted anew only when it gains a note', () => {
  const notes = [note('a', 1), note('b', 5, '2026-01-01')];
  // The copy of 'a' with 9 likes is dropped as known, so nothing is gained and 'a' stays ahead of
  // 'b' with its 5 likes.
  expect(idsOf(mergeNotes(notes, [note('a', 9)], 'liked'))).toEqual(['a', 'b']);
  const more = [note('c', 5, '2026-01-02')];
  expect(idsOf(mergeNotes(notes, more, 'liked'))).toEqual(['c', 'b', 'a']);
  expect(idsOf(mergeNotes([note('b', 9, '2026-01-01')], more, 'newest'))).toEqual(['c', 'b']);
});

test('a server that answers for one market is asked for the five nearest others', async () => {
  const ids = Array.from({ length: 8 }, (_, at) => idOf(at));
  const read = jest.fn(async (id: string) => {
    if (id === idOf(2)) throw new Error('offline');
    return { notes: [note(id)] };
  });
  const notes = await readPageNotes(read, idOf(0), 'newest', ids);
  // The five others are 1 to 5, and the read of 2 fails, which costs just its own notes.
  expect(idsOf(notes).sort()).toEqual([0, 1, 3, 4, 5].map(idOf));
  expect(read).toHaveBeenCalledWith(idOf(0), 'newest', ids);

  // An empty markets array is enough to show that the server answered for the whole list.
  const whole = jest.fn(async () => ({ notes: [note('x')], markets: [] }));
  expect(idsOf(await readPageNotes(whole, idOf(0), 'newest', ids))).toEqual(['x']);
  expect(whole).toHaveBeenCalledTimes(1);
  const failing = async () => Promise.reject(new Error('offline'));
  await expect(readPageNotes(failing, idOf(0), 'newest', ids)).rejects.toThrow('offline');
});
