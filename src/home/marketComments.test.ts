import type { MarketNote } from '../server/records/markets';
import { createMarketComments, summarizeMarketComments } from './marketComments';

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
const many = (count: number, ...authors: string[]) =>
  Array.from({ length: count }, (_, at) => note(authors[at % authors.length] ?? ''));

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

test('two cards are read at a time, once each, and those out of sight not at all', async () => {
  const running: ((reply: { notes: MarketNote[] }) => void)[] = [];
  const readNotes = jest.fn(
    () => new Promise<{ notes: MarketNote[] }>((answer) => running.push(answer)),
  );
  const read = createMarketComments({ readNotes, now: () => 0 });
  const card = (id: string) => ({ key: id, id, lines: [id] });
  const settled = () => new Promise(setImmediate);

  const shown = ['a', 'b', 'c'].map((id) => read(card(id), () => true));
  const again = read(card('a'), () => true);
  const gone = read(card('d'), () => false);
  await settled();
  expect(readNotes).toHaveBeenCalledTimes(2);
  running[0]?.({ notes: [note('ann')] });
  await expect(again).resolves.toMatchObject({ label: 'ann commented' });
  await settled();
  expect(readNotes).toHaveBeenCalledTimes(3);
  for (const answer of running) answer({ notes: [] });
  await Promise.all(shown);
  await expect(gone).rejects.toThrow('Comments read is no longer active');
  await read(card('a'), () => true);
  expect(readNotes).toHaveBeenCalledTimes(3);
});
