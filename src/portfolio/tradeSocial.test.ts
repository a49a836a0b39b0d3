import type { TradePostSummary } from '../server/records/people';
import { createTradeSocial } from './tradeSocial';

function setUp() {
  const server = { liked: true, fails: [] as string[], asked: [] as string[] };
  const answer = async <T>(name: string, reply: T): Promise<T> => {
    server.asked.push(name);
    if (server.fails.includes(name)) throw new Error(name);
    return reply;
  };
  const post: TradePostSummary = { postId: 'post', likeCount: 3, commentCount: 1, liked: true };
  const cues: string[] = [];
  const social = createTradeSocial({
    userId: 'ann',
    isCurrent: () => true,
    cue: (_, kind) => cues.push(kind),
    getTradePosts: (_, ids) =>
      answer('read', { posts: Object.fromEntries(ids.map((id) => [id, post])) }),
    ensureTradePost: () => answer('post', { post: { id: 'post', likeCount: 2 } }),
    likePost: () => answer('like', null),
    unlikePost: () => answer('unlike', null),
  });
  return { server, social, cues };
}

test('a like shows at once and is sent once, however often it is tapped', async () => {
  const { server, social, cues } = setUp();
  const liking = social.toggleLike('trade');
  await social.toggleLike('trade');
  expect(social.state().posts.trade).toMatchObject({ liked: true, likeCount: 1 });
  await liking;
  expect(server.asked).toEqual(['post', 'like', 'read']);
  expect(social.state().posts.trade?.likeCount).toBe(3);
  expect(cues).toEqual(['like']);
});

test.each([
  ['refused', 'like', false, ['like', 'rollback']],
  ['saved but not read again', 'read', true, ['like']],
])('a like that was %s', async (_, fails, liked, expected) => {
  const { server, social, cues } = setUp();
  server.fails = [fails];
  await social.toggleLike('trade');
  expect(social.state().posts.trade?.liked).toBe(liked);
  expect(social.state().error !== null).toBe(!liked);
  expect(cues).toEqual(expected);
});

test('hundreds of trades are asked for in parts', async () => {
  const { server, social } = setUp();
  social.read(Array.from({ length: 120 }, (_, at) => `trade-${at}`));
  await new Promise((resolve) => setTimeout(resolve));
  expect(server.asked).toHaveLength(3);
  expect(Object.keys(social.state().posts)).toHaveLength(120);
});
