/*
 * Checks that quick taps on a heart are sent one at a time and that like counts change only with a
 * real change of state. Requests are held in an array, so each test step decides when one succeeds
 * or fails.
 */
import type { MarketNote } from '../../server/records/markets';
import { createNoteLikes, withLike } from './noteLikes';

test('the last of quick taps is the last that the server hears', async () => {
  const answers: { liked: boolean; ok: () => void; fail: () => void }[] = [];
  const undo = jest.fn();
  const send = (_: string, liked: boolean) =>
    new Promise<void>((ok, fail) => answers.push({ liked, ok, fail: () => fail(new Error()) }));
  const likes = createNoteLikes({ send, undo });
  const settled = () => new Promise(process.nextTick);

  for (const liked of [true, false, true, false]) likes.like('n', liked);
  expect(answers).toHaveLength(1);
  answers[0]?.ok();
  await settled();
  expect(answers.map(({ liked }) => liked)).toEqual([true, false]);
  // The server confirmed true and refused false, with no later tap waiting, so the heart goes back
  // to true.
  answers[1]?.fail();
  await settled();
  expect(undo.mock.calls).toEqual([['n', true]]);

  likes.like('n', false);
  likes.like('n', true);
  // The refused false is no longer wanted, and true is already confirmed: nothing is sent or
  // undone.
  answers[2]?.fail();
  await settled();
  expect(answers).toHaveLength(3);
  expect(undo).toHaveBeenCalledTimes(1);
});

test('a heart counts once', () => {
  const post = {
    id: 'n',
    userId: 'u',
    body: '',
    likeCount: 0,
    commentCount: 0,
    likedByViewer: true,
    createdAt: '',
  };
  const notes: MarketNote[] = [{ post }];
  expect(withLike(notes, 'n', false)[0]?.post).toMatchObject({
    likedByViewer: false,
    likeCount: 0,
  });
  expect(withLike(notes, 'n', true)[0]).toBe(notes[0]);
});
