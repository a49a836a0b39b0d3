/*
 * Checks the label and the count of further faces that are made from a market's notes.
 */
import type { MarketNote } from '../server/records/markets';
import { summarizeMarketComments } from './marketComments';

const note = (userId: string, author: MarketNote['author'] = { handle: userId }): MarketNote => ({
  post: {
    id: userId,
    userId,
    body: '',
    likeCount: 0,
    commentCount: 0,
    likedByViewer: false,
    createdAt: '',
  },
  author,
});
/**
 * Deals the notes out to the authors in turn: `many(4, 'a', 'b')` is written by a, b, a, b.
 */
const many = (count: number, ...authors: string[]) =>
  Array.from({ length: count }, (_, at) => note(authors[at % authors.length] ?? ''));

// In the second case a writes twice, which leaves four authors: three are shown and one is more.
test.each([
  ['View comments', 0, []],
  [
    'ann and 3 others commented',
    1,
    [note('a', { handle: ' ann ' }), ...many(4, 'a', 'b', 'c', 'd')],
  ],
  ['ann and 1 other commented', 0, many(2, 'ann', 'bo')],
  ['ann and others commented', 0, many(50, 'ann', 'bo')],
  ['ann commented', 0, many(50, 'ann')],
  ['Ann Lee commented', 0, [note('a', { displayName: 'Ann Lee' })]],
  ['View comments', 0, [note('a', {}), note('bo')]],
])('%s, and %i more faces', (label, more, notes) => {
  expect(summarizeMarketComments(notes)).toMatchObject({ label, more });
});
