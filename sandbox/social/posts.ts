/*
 * Serves posts with their comments, likes, and the notes people write under their trades. A trade
 * has no post until somebody opens or writes about it; discuss then makes one without words in
 * social.posts. Writing words moves it to the market notes under the same id, and deleting the
 * words moves it back, so likes and comments stay attached. Reading and liking go through postFor,
 * which applies the visibility rules.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, callerOf } from '../access';
import { addNote, commentsOn, noteById, removeNote } from '../markets/notes';
import { publicSummary } from '../markets/traders';
import { isOpen, operationsOf, walletFor } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { notFound, wordsOf } from './input';
import { tell } from './notices';
import { canSee } from './people';
import { commentRecord, postById, postFor, postRecord, tradePostOf } from './postRecords';
import { allTrades, type MadeTrade, orderTrade } from './trades';
import type { Post } from './world';

const LONGEST_NOTE = 500;

type OfPost = { Params: { postId: string } };

export function postEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<OfPost>('/api/posts/:postId', (request) => {
    const { userId } = callerOf(request);
    const post = postFor(sandbox, userId, request.params.postId);
    return {
      post: postRecord(sandbox, post, userId),
      author: publicSummary(sandbox, post.userId),
      comments: commentsOn(sandbox, post, userId).map((comment) =>
        commentRecord(sandbox, comment, userId),
      ),
    };
  });

  app.put<OfPost>('/api/users/:userId/likes/:postId', (request) => {
    const { userId } = callerOf(request);
    const post = postFor(sandbox, userId, request.params.postId);
    // Liking twice must not add the account twice, because the length of this list counts as
    // likes.
    if (!post.likedBy.includes(userId)) post.likedBy.push(userId);
    sandbox.changed();
    // Sent on every call, repeated likes included; tell drops a notice that is already there and
    // any to oneself. The quoted text stops at 60 characters, and a post without words is called a
    // trade.
    tell(sandbox, post.userId, userId, {
      type: 'post_like',
      title: 'New like',
      did: post.body ? `likes “${post.body.slice(0, 60)}”` : 'likes your trade',
    });
    return { liked: true };
  });

  app.delete<OfPost>('/api/users/:userId/likes/:postId', (request) => {
    const { userId } = callerOf(request);
    const post = postFor(sandbox, userId, request.params.postId);
    post.likedBy = post.likedBy.filter((id) => id !== userId);
    sandbox.changed();
    return { liked: false };
  });

  app.get<{ Querystring: { orders?: string } }>('/api/users/:userId/trade-posts', (request) => {
    const { userId } = callerOf(request);
    const posts = (request.query.orders ?? '').split(',').flatMap((orderId) => {
      const post = tradePostOf(sandbox, orderId, userId);
      // Orders without a post, and those of other people, drop out of the answer instead of
      // failing the whole request.
      if (!post || own(sandbox.world.social.tradePosts, orderId)?.userId !== userId) return [];
      const { id, likeCount, commentCount, likedByViewer } = post;
      // Wrapped twice because flatMap unwraps one level, leaving the pair of key and value that
      // Object.fromEntries needs.
      return [[orderId, { postId: id, likeCount, commentCount, liked: likedByViewer }]];
    });
    return { posts: Object.fromEntries(posts) };
  });

  app.put<{ Params: { orderId: string } }>(
    '/api/users/:userId/orders/:orderId/trade-post',
    (request) => {
      const account = callerOf(request);
      const { body } = bodyOf(request);
      const orders = operationsOf(walletFor(sandbox, account.userId), 'order');
      const order = orders.find(({ id }) => id === request.params.orderId);
      if (!order) throw notFound();
      const trade = orderTrade(order);
      // An open order without a trade may still fill, so it gets a 409; one that is no longer open
      // has nothing to discuss and gets a 404.
      if (!trade) throw isOpen(order) ? new Refusal(409, 'NOT_FILLED') : notFound();
      // A restricted account may still open the post under its trade; only adding words is
      // refused.
      if (body !== undefined && account.restricted) throw new Refusal(403, 'SOCIAL_SUSPENDED');
      // Words are checked before discuss creates anything, so refused text leaves no new post
      // behind. Leaving out the body means no words, whereas an empty body is refused.
      const words = body === undefined ? null : wordsOf(body, LONGEST_NOTE);
      const post = discuss(sandbox, trade);
      return {
        post: postRecord(
          sandbox,
          words === null ? post : writeNote(sandbox, post, words),
          account.userId,
        ),
      };
    },
  );

  app.put<{ Params: { traderUserId: string; orderId: string } }>(
    '/api/trades/:traderUserId/:orderId/post',
    (request) => {
      const { userId } = callerOf(request);
      const { traderUserId, orderId } = request.params;
      if (!canSee(sandbox, userId, traderUserId)) throw notFound();
      // A post that already exists is answered from the link, without gathering all trades.
      const known = own(sandbox.world.social.tradePosts, orderId);
      // The link is found by order id alone, so its owner is compared with the trader named in the
      // path.
      const knownPost = known?.userId === traderUserId ? postById(sandbox, known.postId) : null;
      if (knownPost) return { post: postRecord(sandbox, knownPost, userId) };
      const trade = allTrades(sandbox).find(
        (made) => made.orderId === orderId && made.userId === traderUserId,
      );
      if (!trade) throw notFound();
      return { post: postRecord(sandbox, discuss(sandbox, trade), userId) };
    },
  );

  app.put<OfPost>('/api/users/:userId/posts/:postId/note', (request) => {
    const { userId, restricted } = callerOf(request);
    const post = ownNote(sandbox, userId, request.params.postId);
    if (restricted) throw new Refusal(403, 'SOCIAL_SUSPENDED');
    const words = wordsOf(bodyOf(request).body, LONGEST_NOTE);
    return { post: postRecord(sandbox, writeNote(sandbox, post, words), userId) };
  });

  app.delete<OfPost>('/api/users/:userId/posts/:postId/note', (request) => {
    const note = ownNote(sandbox, callerOf(request).userId, request.params.postId);
    removeNote(sandbox, note.id);
    // Stores the post again without words and with its old id. Without this the comments and the
    // link from the trade would point to nothing.
    sandbox.world.social.posts[note.id] = { ...note, body: '' };
    sandbox.changed();
    return { deleted: true };
  });
}

function ownNote(sandbox: Sandbox, userId: string, postId: string): Post {
  // Looks among the notes only, so a post still without words gives a 404 even to its owner.
  // Somebody else's note gives a 403.
  const note = noteById(sandbox, postId);
  if (!note) throw notFound();
  if (note.userId !== userId) throw new Refusal(403, 'FORBIDDEN');
  return note;
}

/** The post under a trade, made when it is first needed. */
function discuss(sandbox: Sandbox, trade: MadeTrade): Post {
  const { posts, tradePosts } = sandbox.world.social;
  const known = postById(sandbox, own(tradePosts, trade.orderId)?.postId ?? '');
  if (known) return known;
  const { orderId, userId, conditionId, side, outcome, venues, cost, shares, atMs } = trade;
  // The post carries the time of the trade, not the time at which it was first opened.
  const post: Post = {
    id: randomUUID(),
    conditionId,
    userId,
    body: '',
    createdAtMs: atMs,
    likes: 0,
    likedBy: [],
    trade: { side, outcome },
  };
  posts[post.id] = post;
  const venue = (venues.length === 1 && venues[0]) || 'agg';
  // This link makes the next call find the same post instead of creating a second. It also copies
  // venue, cost and shares, which the post's record reads later.
  tradePosts[orderId] = { postId: post.id, userId, venue, cost, shares };
  sandbox.changed();
  return post;
}

/** Puts the author's words on the market's page; likes and answers stay with the post. */
function writeNote(sandbox: Sandbox, post: Post, body: string): Post {
  // The post is already a note, so its text is replaced in place.
  if (noteById(sandbox, post.id)) {
    post.body = body;
    sandbox.changed();
    return post;
  }
  // Has to go, since postById asks this store first and would keep finding the version without
  // words.
  delete sandbox.world.social.posts[post.id];
  const { likes, likedBy } = post;
  // The likes are put on whatever addNote returns, so they carry over no matter what it sets for a
  // new note.
  return Object.assign(addNote(sandbox, { ...post, body }), { likes, likedBy });
}
