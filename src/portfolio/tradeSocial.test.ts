import { createLikes } from '../people/likes';
import type { TradePostSummary } from '../server/records/people';
import { createTradeSocial } from './tradeSocial';

function setUp() {
  const server = { liked: true, fails: [] as string[], asked: [] as string[] };
  let time = 0;
  const now = () => ++time;
  const answer = async <T>(name: string, reply: T): Promise<T> => {
    server.asked.push(name);
    if (server.fails.includes(name)) throw new Error(name);
    return reply;
  };
  const post: TradePostSummary = { postId: 'post', likeCount: 3, commentCount: 1, liked: true };
  const made = { post: { id: 'post' } };
  const likes = createLikes({
    now,
    identity: () => 'ann',
    likePost: () => answer('like', null),
    unlikePost: () => answer('unlike', null),
    likeComment: jest.fn(),
    unlikeComment: jest.fn(),
    ensureTradePost: () => answer('post', made),
    ensureFeedTradePost: jest.fn(),
    onPostLiked: jest.fn(),
  });
  const social = createTradeSocial({
    userId: 'ann',
    isCurrent: () => true,
    likes,
    getTradePosts: (_, ids) =>
      answer('read', { posts: Object.fromEntries(ids.map((id) => [id, post])) }),
    now,
  });
  return { server, social };
}

test('a like shows at once and is sent once, however often it is tapped', async () => {
  const { server, social } = setUp();
  const liking = social.toggleLike('trade');
  await social.toggleLike('trade');
  expect(social.shownOf('trade').social).toMatchObject({ liked: true, likeCount: 1 });
  await liking;
  expect(server.asked).toEqual(['post', 'like', 'read']);
  expect(social.shownOf('trade').social).toMatchObject({ liked: true, likeCount: 3 });
});

test.each([
  ['refused', 'like', false, 'rollback'],
  ['saved but not read again', 'read', true, 'like'],
])('a like that was %s', async (_, fails, liked, cue) => {
  const { server, social } = setUp();
  server.fails = [fails];
  await social.toggleLike('trade');
  const shown = social.shownOf('trade');
  expect([shown.social.liked, shown.likeFeedback?.kind]).toEqual([liked, cue]);
  expect(social.state().error !== null).toBe(!liked);
});

test('hundreds of trades are asked for in parts', async () => {
  const { server, social } = setUp();
  social.read(Array.from({ length: 120 }, (_, at) => `trade-${at}`));
  await new Promise((resolve) => setTimeout(resolve));
  expect(server.asked).toHaveLength(3);
  expect(Object.keys(social.state().posts)).toHaveLength(120);
});
