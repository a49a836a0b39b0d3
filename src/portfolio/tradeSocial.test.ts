import type { TradePostSummary } from '../server/records/people';
import { ownTrade, readTradePosts } from './tradeSocial';

test('hundreds of trades are asked for in parts', async () => {
  const post: TradePostSummary = { postId: 'post', likeCount: 3, commentCount: 1, liked: true };
  const read = jest.fn(async (_: string, ids: readonly string[]) => ({
    posts: Object.fromEntries(ids.map((id) => [id, post])),
  }));
  const orderIds = Array.from({ length: 120 }, (_, at) => `trade-${at}`);
  const posts = await readTradePosts(read, 'ann', orderIds);
  expect(read).toHaveBeenCalledTimes(3);
  expect(Object.keys(posts)).toEqual(orderIds);
  expect(ownTrade('ann', 'trade-119', posts).trade.post).toMatchObject({ id: 'post' });
  expect(ownTrade('ann', 'constructor', posts).trade.post).toBeUndefined();
});
