/*
 * Serves pages of posts and trades, either by the people the caller follows or by everybody the
 * caller may see. Both routes go through feedPage, which brings posts and trades into one shape,
 * filters, sorts and cuts them, and only then builds the records to send. A trade somebody has
 * written about appears as its post, not twice.
 */
import type { FastifyInstance } from 'fastify';
import { callerOf, limitOf } from '../access';
import { listingsAt } from '../markets/catalogue';
import { notesOf } from '../markets/notes';
import { publicSummary } from '../markets/traders';
import { isoTime } from '../money/amounts';
import type { Sandbox } from '../sandbox';
import { invalid } from './input';
import { canSee, followedBy } from './people';
import { postById, postRecord, tradeRecord } from './postRecords';
import { allTrades, type MadeTrade } from './trades';
import type { Post } from './world';

export type Paged = { Querystring: { limit?: string; before?: string } };

export function feedEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<Paged>('/api/users/:userId/feed', (request) => {
    const { userId } = callerOf(request);
    return feedPage(sandbox, userId, request.query, followedBy(sandbox, userId));
  });

  app.get<Paged>('/api/feed/global', (request) =>
    feedPage(sandbox, callerOf(request).userId, request.query, null),
  );
}

/** Posts and trades, newest first: of some people, or of everybody with a public profile. */
export function feedPage(
  sandbox: Sandbox,
  viewerId: string,
  query: Paged['Querystring'],
  authors: string[] | null,
  most = 100,
) {
  const limit = limitOf(query.limit, 20, most);
  // Without a cursor the bound is Infinity and cuts nothing off. Text that Date.parse can't read
  // gives NaN and is refused.
  const before = query.before === undefined ? Number.POSITIVE_INFINITY : Date.parse(query.before);
  if (Number.isNaN(before)) throw invalid();
  // An item stamped exactly at the cursor stays out. Null authors means no limit by author, while
  // an empty list matches nobody, so a caller who follows no one gets an empty page.
  const shown = ({ userId, atMs }: { userId: string; atMs: number }) =>
    atMs < before && (!authors || authors.includes(userId)) && canSee(sandbox, viewerId, userId);

  const posts = spokenPosts(sandbox).map((post) => ({
    atMs: post.createdAtMs,
    userId: post.userId,
    // Kept as a function, so that only items left after the cut are turned into records.
    record: () => ({ type: 'post', post: postRecord(sandbox, post, viewerId) }),
  }));
  const { tradePosts } = sandbox.world.social;
  // A linked post with an empty body doesn't count: spokenPosts drops it, so the trade has to
  // appear itself.
  const isTold = ({ orderId }: MadeTrade) =>
    tradePosts[orderId] !== undefined &&
    Boolean(postById(sandbox, tradePosts[orderId].postId)?.body);
  const trades = allTrades(sandbox)
    .filter((trade) => !isTold(trade))
    .map((trade) => ({
      atMs: trade.atMs,
      userId: trade.userId,
      record: () => ({ type: 'trade', trade: tradeRecord(sandbox, trade, viewerId) }),
    }));
  const items = [...posts, ...trades]
    .filter(shown)
    .sort((a, b) => b.atMs - a.atMs)
    .slice(0, limit)
    .map(({ atMs, userId, record }) => ({
      ...record(),
      author: publicSummary(sandbox, userId),
      at: isoTime(atMs),
    }));
  return { items };
}

function spokenPosts(sandbox: Sandbox): Post[] {
  // The return value is dropped; the calls have to come before markets.notes is read below, so
  // that the notes they leave there are included.
  for (const { market, ladder } of listingsAt(sandbox.now())) {
    notesOf(sandbox, (ladder ?? market).conditionId);
  }
  const { markets, social } = sandbox.world;
  return [...Object.values(markets.notes).flat(), ...Object.values(social.posts)].filter(
    ({ body }) => body !== '',
  );
}
