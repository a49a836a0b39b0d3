/*
 * Drives the follow store with a fixed clock and fake requests, and checks how the shown counts
 * move before, after and without the server's consent.
 */
import { createFollows } from './follows';

test('a follow moves the counts of both people, and goes back when refused', async () => {
  // Looked up at each send, so a name added later makes the next request fail.
  const fails = new Set<string>();
  const send = (name: string) => async () => {
    if (fails.has(name)) throw new Error(name);
  };
  const onFollow = jest.fn();
  const follows = createFollows({
    now: () => 10,
    identity: () => 'ann',
    followUser: send('follow'),
    unfollowUser: send('unfollow'),
    onFollow,
  });
  // Read at 5, before the changes at 10, so these come on top of it.
  const served = { follows: false, followers: 3, readAt: 5 };
  const shown = () => ({ ...follows.of('bo', served), following: follows.countOf(7, 5) });

  // Not awaited yet: the viewer's own total moves at once, 7 to 8, while the other's followers
  // wait at 3 for the answer.
  const followed = follows.toggle('ann', 'bo', served);
  expect(shown()).toEqual({
    follows: true,
    confirmed: false,
    busy: true,
    followers: 3,
    following: 8,
  });
  expect(await followed).toBeNull();
  expect(onFollow).toHaveBeenCalledWith({ viewerId: 'ann', targetId: 'bo', following: true });
  expect(shown()).toMatchObject({ confirmed: true, busy: false, followers: 4, following: 8 });
  // A total read at 11 already holds the change of 10, so 8 stays 8.
  expect(follows.countOf(8, 11)).toBe(8);

  fails.add('unfollow');
  const refused = follows.toggle('ann', 'bo', served);
  expect(shown()).toMatchObject({ follows: false, followers: 4, following: 7 });
  expect((await refused)?.text).toBe('Could not update your follow. Try again.');
  expect(shown()).toMatchObject({ follows: true, followers: 4, following: 8 });

  follows.hear({ viewerId: 'ann', targetId: 'bo', following: false });
  expect(shown()).toMatchObject({ follows: false, followers: 3, following: 7 });
});

// Here the new reading begins at 10, the very moment of the change, and must still count as
// holding it: 8, not 9.
test('a total that is read anew at the news of a follow has counted it', async () => {
  let readAt = 0;
  const follows = createFollows({
    now: () => 10,
    identity: () => 'ann',
    followUser: async () => {},
    unfollowUser: async () => {},
    onFollow: (change) => {
      follows.hear(change);
      readAt = 10;
    },
  });
  await follows.toggle('ann', 'bo', { follows: false, readAt: 5 });
  expect([follows.countOf(7, 5), follows.countOf(8, readAt)]).toEqual([8, 8]);
});
