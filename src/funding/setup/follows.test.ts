/*
 * Checks how the follow store behaves when requests fail or overlap. The fake endpoints leave each
 * request open in sent until the test answers it, so the state can be examined before and after
 * every answer.
 */
import { createFollows } from './follows';

function open() {
  const sent: { kind: string; answer: (ok: boolean) => Promise<void> }[] = [];
  const call = (kind: string) => () =>
    new Promise((resolve, reject) => {
      sent.push({
        kind,
        async answer(ok) {
          if (ok) resolve(undefined);
          else reject(new Error('no'));
          // Yields one turn of the event loop, so the store's promise chain has run before the
          // test looks at it.
          await new Promise((next) => setImmediate(next));
        },
      });
    });
  const follows = createFollows({
    getSuggestedFollows: jest.fn(),
    followUser: call('follow'),
    unfollowUser: call('unfollow'),
  });
  const tap = async () => {
    void follows.toggleFollow('u1', 'mara');
    await new Promise((next) => setImmediate(next));
  };
  return { sent, tap, isFollowed: () => follows.get().followed.has('mara') };
}

beforeEach(() => jest.spyOn(console, 'warn').mockImplementation());

test('a follow that fails is taken back', async () => {
  const { sent, tap, isFollowed } = open();
  await tap();
  expect(isFollowed()).toBe(true);
  await sent[0]?.answer(false);
  expect(isFollowed()).toBe(false);
});

test('quick taps arrive in their order, and the row ends as the server has it', async () => {
  const { sent, tap, isFollowed } = open();
  await tap();
  await tap();
  expect(sent.map(({ kind }) => kind)).toEqual(['follow']);
  await sent[0]?.answer(true);
  expect(sent.map(({ kind }) => kind)).toEqual(['follow', 'unfollow']);
  expect(isFollowed()).toBe(false);
  // The unfollow fails after the follow succeeded, so the row returns to followed, the last state
  // the server accepted.
  await sent[1]?.answer(false);
  expect(isFollowed()).toBe(true);
});
