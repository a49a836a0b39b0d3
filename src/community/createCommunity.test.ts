/*
 * Runs the community against faked calls and a clock moved by hand, and checks what its store
 * holds and which calls were made, in what order. open() builds and opens one community per test,
 * and the close that it returns ends the subscriptions and reads. Where the calls matter, a test
 * lets the opening reads finish with settle() and empties the log with asked(), so that a later
 * asked() names just what the tested step called.
 */
import { publishFollow } from '../people/feed/followChannel';
import type { FeedItem } from '../server/records/people';
import { isFollowed } from './communityState';
import { type CommunityCalls, createCommunity } from './createCommunity';
import { feedSocialKey } from './feedModel';

const VIEWER = 'did:privy:ann';

/**
 * A like count above 0 gives the trade a post, so its social key is p-p1. With 0 the post is null,
 * the key is t-mara-o1, and a like has to ask for a thread first.
 */
const trade = (likeCount = 0): FeedItem => ({
  type: 'trade',
  at: '2026-01-02T03:04:05.000Z',
  author: { handle: 'mara', tier: undefined, tierVerified: undefined, progression: undefined },
  trade: {
    orderId: 'o1',
    userId: 'mara',
    venueMarketId: 'none',
    side: 'buy',
    outcome: 'Yes',
    filledSizeAtomic: '1000000',
    costAtomic: '400000',
    at: '2026-01-02T03:04:05.000Z',
    post: likeCount ? { id: 'p1', likeCount } : null,
  },
});

const refuse = () => Promise.reject(new Error('refused'));
/**
 * A timer fires after the promise callbacks that are already queued and those that they queue in
 * turn, so the chains of faked replies have run to their end.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

function open(calls: Partial<CommunityCalls> = {}) {
  let now = 0;
  const asked: string[] = [];
  const told =
    <T>(name: string, reply: T) =>
    () => {
      // Logged when called, not when the reply arrives, so the log shows the order in which calls
      // begin.
      asked.push(name);
      return Promise.resolve(reply);
    };
  const community = createCommunity({
    getMe: told('me', { userId: VIEWER, accountRestricted: false, wallets: undefined }),
    getFullProfile: told('profile', {
      userId: VIEWER,
      handle: 'ann',
      publicVisibility: false,
      leaderboardMember: false,
      topics: [],
    }),
    getGlobalFeed: told('feed', { items: [trade()] }),
    getFeed: told('following', { items: [] }),
    getMarket: refuse,
    getFollowStats: told('stats', { following: 0, profitable: 0, avgWinRatePct: null }),
    getFollowing: told('followed', { following: [] }),
    getSuggestedFollows: told('suggested', { suggestions: [] }),
    getStoryFeed: told('stories', { authors: [] }),
    getLeaderboard: told('board', { entries: [], viewerJoined: false }),
    getGuilds: told('guilds', { guilds: [] }),
    getReferralCode: told('code', { code: 'ANN' }),
    getReferrals: told('referrals', { referrals: [] }),
    likePost: told('like', {}),
    unlikePost: told('unlike', {}),
    ensureFeedTradePost: told('thread', { post: { id: 'p9' } }),
    followUser: told('follow', {}),
    joinGuild: told('join', {}),
    joinLeaderboard: told('joinBoard', {}),
    setProfileVisibility: told('public', {}),
    // Leaves no name in the log, so the check for an earlier answer does not turn up in the
    // expected lists.
    publicPromptAnswered: () => Promise.resolve(false),
    savePublicPromptAnswer: told('answer', undefined),
    // The clock stands still until wait() moves it. The given calls are spread after this, so they
    // replace the fakes of the same name.
    now: () => now,
    ...calls,
  });
  const close = community.open();
  return {
    community,
    close,
    // splice(0) hands over the names and empties the log in one step.
    asked: () => asked.splice(0),
    wait: (ms: number) => {
      now += ms;
    },
    social: (item = trade()) => community.get().social.get(feedSocialKey(item)),
  };
}

describe('likes', () => {
  test('one tap at a time, on the post that the trade gets', async () => {
    const { community, asked, social, close } = open();
    await settle();
    asked();
    const cues: string[] = [];
    const cue = (_: string, kind: string) => void cues.push(kind);
    // Not awaited: toggle runs up to its first await, so the key is already in liking when the
    // second tap comes, and that tap returns without a cue or a call.
    const first = community.likes.toggle(trade(), cue);
    await community.likes.toggle(trade(), cue);
    expect(social()).toMatchObject({ likes: 1, liked: true });
    await first;
    expect(asked()).toEqual(['thread', 'like']);
    expect(cues).toEqual(['like']);
    close();
  });

  test('a refusal puts the count back and says so', async () => {
    const { community, social, close } = open({ likePost: refuse });
    await settle();
    const cue = jest.fn();
    await community.likes.toggle(trade(), cue);
    // The count went from 0 to 1 on the tap; the rollback writes the state from before it, 0 and
    // not liked.
    expect(social()).toMatchObject({ likes: 0, liked: false });
    expect(cue).toHaveBeenLastCalledWith(expect.anything(), 'rollback');
    expect(community.get().actionError).toBe('Could not update your like. Please try again.');
    close();
  });

  test('nothing is sent once the tab was left, and no heart stays lit', async () => {
    const { community, asked, social, close } = open();
    await settle();
    asked();
    const like = community.likes.toggle(trade(), jest.fn());
    // The tab is left while the thread is being asked for. toggle looks at active again after
    // that, sends no like and rolls back; nothing was thrown, so no error is set.
    community.setActive(false, false);
    await like;
    expect(asked()).toEqual(['thread']);
    expect(social()).toMatchObject({ likes: 0, liked: false });
    expect(community.get().actionError).toBeNull();
    close();
  });

  test('counts that were read before a like do not undo it; later ones stand', async () => {
    // Holds the resolver of the newest feed read, so the test decides when that read is answered.
    let answer = (_: { items: FeedItem[] }) => {};
    const getGlobalFeed = () =>
      new Promise<{ items: FeedItem[] }>((resolve) => {
        answer = resolve;
      });
    const { community, social, close } = open({ getGlobalFeed });
    await settle();
    answer({ items: [trade(4)] });
    await settle();
    // Begun before the like, so its reply of 4 is older than the like and the shown 5 stays. The
    // read further down begins after the like, and its reply removes the override, which leaves
    // the feed's own count to be shown.
    void community.reads.feed.load('quiet');
    await community.likes.toggle(trade(4), jest.fn());
    answer({ items: [trade(4)] });
    await settle();
    expect(social(trade(4))).toMatchObject({ likes: 5 });
    void community.reads.feed.load('quiet');
    answer({ items: [trade(5)] });
    await settle();
    expect(social(trade(4))).toBeUndefined();
    close();
  });
});

describe('follows', () => {
  test('a refused follow leaves what is known of the others unread', async () => {
    // With the list of followed people unreadable, its value is null. A refused follow has to drop
    // its own mark without turning that null into an empty list, which would say that nobody is
    // followed.
    const { community, close } = open({ followUser: refuse, getFollowing: refuse });
    await settle();
    const follow = community.follow('mara');
    expect(isFollowed(community.get(), 'mara')).toBe(true);
    await follow;
    expect(isFollowed(community.get(), 'mara')).toBe(false);
    expect(community.get().followed.value).toBeNull();
    expect(community.get().actionError).toBe('Could not follow this trader. Please try again.');
    close();
  });

  test('one made elsewhere shows at once and reads only the following on return', async () => {
    const { community, asked, close } = open();
    await settle();
    community.setActive(false, false);
    // The mark is made even while the tab is inactive. The clock hasn't moved on return, so the
    // feed and stories are left alone and just the three reads of loadFollowing run.
    publishFollow({ viewerId: VIEWER, targetId: 'mara', following: true });
    expect(isFollowed(community.get(), 'mara')).toBe(true);
    asked();
    community.setActive(true, false);
    expect(asked()).toEqual(['stats', 'followed', 'following']);
    close();
  });
});

// The clock and the time of the last load both start at 0, so 20,000 ms is below the limit of
// 30,000 and reads nothing, while exactly 30,000 reaches it. A covering screen makes the time
// irrelevant and adds the guilds, which are read first.
test.each([
  [20_000, false, []],
  [30_000, false, ['feed', 'stories', 'stats', 'followed', 'following']],
  [1000, true, ['guilds', 'feed', 'stories', 'stats', 'followed', 'following']],
])('back after %i ms, covered by another screen: %s', async (ms, wasCovered, reads) => {
  const { community, asked, wait, close } = open();
  await settle();
  asked();
  community.setActive(false, false);
  wait(ms);
  community.setActive(true, wasCovered);
  expect(asked()).toEqual(reads);
  close();
});

test('a failure is said only where there is nothing else to show', async () => {
  let fails = true;
  const getGlobalFeed = () => (fails ? refuse() : Promise.resolve({ items: [trade()] }));
  const { community, close } = open({ getGlobalFeed });
  await settle();
  expect(community.get().feed.error).toMatch('Could not load the public feed.');
  fails = false;
  await community.pull('discover');
  const { feed } = community.get();
  expect(feed).toEqual({ value: [trade()], error: null });
  await community.pull('discover');
  // toBe compares identity: an equal reply has to leave the held object in place.
  expect(community.get().feed.value).toBe(feed.value);
  fails = true;
  await community.pull('discover');
  // A failed pull keeps the last value and its null error, and pulling still has to end.
  expect(community.get()).toMatchObject({ feed, pulling: null });
  close();
});

test('a pull reads the account first where that failed before', async () => {
  let fails = true;
  const getMe = () =>
    fails
      ? refuse()
      : Promise.resolve({ userId: VIEWER, accountRestricted: false, wallets: undefined });
  const { community, close } = open({ getMe });
  await settle();
  // The account fails again here, so no viewer is known and the following feed stays unread.
  await community.pull('following');
  expect(community.get()).toMatchObject({ pulling: null, followingFeed: { value: null } });
  fails = false;
  // This pull reads the account, which itself starts the following feed, and then waits for that
  // read, so the value is there once pull resolves.
  await community.pull('following');
  expect(community.get()).toMatchObject({ pulling: null, followingFeed: { value: [] } });
  close();
});

test('a private profile is offered to be seen, until an answer is kept', async () => {
  const { community, asked, close } = open({ setProfileVisibility: refuse });
  await settle();
  expect(community.get().prompt).toBe('shown');
  await community.answerPublic(true);
  expect(community.get()).toMatchObject({
    prompt: 'shown',
    promptError: 'Could not make your profile public. Try again.',
  });
  asked();
  // The refusing setProfileVisibility writes nothing to the log; declining logs the saved answer
  // and closes the prompt.
  await community.answerPublic(false);
  expect(asked()).toEqual(['answer']);
  expect(community.get().prompt).toBe('hidden');
  close();
});
