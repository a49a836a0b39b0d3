/*
 * Checks the likes store against a fake server whose calls stay open until a test answers them by
 * their position. In between, the tests look at what is shown while a like is under way. The clock
 * and the signed-in person are plain fields that a test can change midway. The second argument of
 * likes.of is the time at which the record was read, and it decides whether the record or the
 * viewer's own press counts.
 */
import { createLikes, type Likeable } from './likes';

type Call = { name: string; answer: (ok: boolean) => void };

/**
 * Pending promise callbacks run before setImmediate fires, so whatever follows from an answer has
 * happened by then.
 */
const settled = () => new Promise((next) => setImmediate(next));

function setUp() {
  const server: Call[] = [];
  // Presses happen at 10 unless a test moves the clock, so a record read at 5 is older than the
  // press and one read at 11 is newer.
  const clock = { now: 10, identity: 'ann' };
  const call = (name: string) => () =>
    new Promise<{ post: { id: string } }>((resolve, reject) => {
      // Each success carries a post with id p. The calls that make a post need it, and it matches
      // the default id of the post helper below.
      const answer = (ok: boolean) => {
        if (ok) resolve({ post: { id: 'p' } });
        else reject(new Error(name));
      };
      server.push({ name, answer });
    });
  const likes = createLikes({
    now: () => clock.now,
    identity: () => clock.identity,
    likePost: call('like'),
    unlikePost: call('unlike'),
    likeComment: call('like comment'),
    unlikeComment: call('unlike comment'),
    ensureTradePost: call('own post'),
    ensureFeedTradePost: call('post'),
  });
  const names = () => server.map(({ name }) => name);
  const answer = async (at: number, ok: boolean) => {
    // A call may reach the list only after earlier promises have run. Without this wait the entry
    // could be absent, and the optional call would pass over it silently.
    await settled();
    server[at]?.answer(ok);
    await settled();
  };
  return { likes, answer, names, clock };
}

const post = (likeCount: number, likedByViewer: boolean, id = 'p'): Likeable => ({
  post: { id, likeCount, likedByViewer, commentCount: 1 },
});

test('a like shows on every record of the post until one was read after it', async () => {
  const { likes, answer, clock } = setUp();
  const pressed = likes.toggle('ann', post(3, false), 5);
  expect(likes.of(post(3, false), 5)).toMatchObject({ liked: true, likes: 4, busy: true });
  // Another list's older count, and one that knows of the like already.
  expect(likes.of(post(2, false), 1)).toMatchObject({ liked: true, likes: 3 });
  // This record already counts the like, so nothing is added: 4 + 1 - 1 = 4. The one above it
  // lacks the like: 2 + 1 - 0 = 3.
  expect(likes.of(post(4, true), 11)).toMatchObject({ liked: true, likes: 4 });
  clock.now = 20;
  await answer(0, true);
  expect(await pressed).toBeNull();
  expect(likes.of(post(3, false), 19)).toMatchObject({ liked: true, likes: 4, busy: false });
  // The answer came at 20. A record read at 21 is believed as it stands, whereas the one read at
  // 19 still had the like added.
  expect(likes.of(post(3, false), 21)).toMatchObject({ liked: false, likes: 3 });
});

test('a refused like goes back, and the one who pressed hears of it', async () => {
  const { likes, answer } = setUp();
  // The comment shares the id p with the post, which shows that their keys are kept apart:
  // unliking one leaves the other liked.
  const comment: Likeable = { comment: { id: 'p', likeCount: 1, likedByViewer: true } };
  const pressed = likes.toggle('ann', comment, 5);
  expect(likes.of(post(3, true), 5).liked).toBe(true);
  expect(likes.of(comment, 5)).toMatchObject({ likes: 0, feedback: { kind: 'unlike' } });
  await answer(0, false);
  expect((await pressed)?.text).toContain('comment like');
  expect(likes.of(comment, 5)).toMatchObject({ likes: 1, feedback: { kind: 'rollback' } });
});

test('a second press does nothing, or waits for its turn', async () => {
  const { likes, answer, names } = setUp();
  const press = (queue: boolean) => void likes.toggle('ann', post(0, false), 5, { queue });
  press(false);
  press(false);
  expect(likes.of(post(0, false), 5).liked).toBe(true);
  // Queued behind the like still under way, it shows at once but is sent after the first answer.
  press(true);
  expect(likes.of(post(0, false), 5).liked).toBe(false);
  await answer(0, true);
  expect(names()).toEqual(['like', 'unlike']);
  await answer(1, false);
  // The refused unlike falls back to the like that the server accepted: 0 + 1 - 0 = 1.
  expect(likes.of(post(0, false), 5)).toMatchObject({ liked: true, likes: 1, busy: false });
  // Back to what the server holds: nothing more to send after a refusal.
  press(true);
  press(true);
  await answer(2, false);
  expect(names()).toHaveLength(3);
  expect(likes.of(post(0, false), 5)).toMatchObject({ liked: true, busy: false });
});

test('a trade without a post gets one, and is liked as one with it', async () => {
  const { likes, answer, names } = setUp();
  const trade: Likeable = { trade: { userId: 'bo', orderId: 'o' } };
  void likes.toggle('ann', trade, 5);
  // Asked for while the like is making the post, it shares that request, so the calls list just
  // one post.
  const thread = likes.threadFor(trade);
  await answer(0, true);
  expect(await thread).toBe('p');
  expect(names()).toEqual(['post', 'like']);
  // The like began under the trade's key and was moved to the post's key once the id was known, so
  // a record of the post finds it too.
  expect(likes.of(post(0, false), 5)).toMatchObject({ liked: true, busy: true });
  await answer(1, true);
  expect(likes.of(trade, 5)).toMatchObject({ liked: true, likes: 1, busy: false });
  likes.countReplies('p', 7);
  // The count of 7 was told at 10. It replaces that of a record read at 5, while one read at 11
  // keeps its own count of 1.
  expect([likes.of(trade, 5).replies, likes.of(post(0, false), 11).replies]).toEqual([7, 1]);
});

test('another person finds nothing of it, and sends nothing', async () => {
  const { likes, answer, names, clock } = setUp();
  const trade: Likeable = { trade: { userId: 'bo', orderId: 'o' } };
  const pressed = likes.toggle('ann', trade, 5);
  // The sign-in changes while the post is being made. The answer then belongs to somebody else, so
  // threadFor throws before a like can be sent.
  clock.identity = 'cy';
  expect(likes.of(trade, 5)).toMatchObject({ liked: false, likes: 0, busy: false });
  await answer(0, true);
  expect(await pressed).toBeNull();
  expect(names()).toEqual(['post']);
  expect(likes.of(post(0, false), 5).liked).toBe(false);
});
