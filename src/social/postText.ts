/*
 * Turns posts, comments and trades from the server into the texts that cards, replies and shared
 * messages show. `toCard` builds a whole card, taking the trade's part from `tradeTexts`, which
 * gets its dollars from `tradePostUsd`. Missing values become empty or general texts, so a card
 * can be drawn before its market is read.
 */
import { capitalised } from '../lib/capitalised';
import { activityDate, tradePill } from '../markets/marketText';
import { relAge } from '../markets/relAge';
import type { ActivityEmbed } from '../markets/types';
import { venueDisplayName } from '../money/venueNames';
import type { TradePostModel } from '../people/feed/tradePostModel';
import { rewardTierBadge } from '../people/rewardTier';
import type { PersonName, PostComment, PostDetail, TradeRef } from '../server/records/people';

/**
 * Amounts are whole numbers of millionths: '12500000' is 12.50 dollars.
 */
const ATOMIC_PER_DOLLAR = 1_000_000;

export const authorName = (user: PersonName | null | undefined): string =>
  user?.handle ?? user?.displayName ?? 'trader';

/**
 * Blank names count as missing, so the result is null when neither name has anything to show.
 */
export function replyName(user: PersonName | null | undefined): string | null {
  const handle = user?.handle?.trim();
  return handle ? `@${handle}` : user?.displayName?.trim() || null;
}

/** What a comment answers, as its card names it. */
export function commentReplyProps(
  { parentCommentId }: PostComment,
  comments: readonly PostComment[],
  post: { userId: string; author?: PersonName | null },
) {
  // Without a parent the comment answers the post itself. If its author has no name to show,
  // nothing is said of a reply.
  if (!parentCommentId) {
    const replyTo = replyName(post.author);
    return replyTo ? { replyTo, replyToAuthorId: post.userId, replyToPost: true } : {};
  }
  const parent = comments.find(({ id }) => id === parentCommentId);
  // The parent may have been deleted while its answers stayed.
  if (!parent) return { replyToUnavailable: true };
  return { replyTo: replyName(parent.author) ?? 'a comment', replyToAuthorId: parent.userId };
}

/** What was paid or received; a sale without its shares has none that could be trusted. */
export function tradePostUsd({ side, amountAtomic, sharesAtomic }: TradeRef): number | null {
  // Digits alone pass, which keeps out signs, fractions and the empty string; `Number` would turn
  // the last into 0.
  const isAmount = typeof amountAtomic === 'string' && /^\d+$/.test(amountAtomic);
  if (!isAmount || (side === 'sell' && !sharesAtomic)) return null;
  const usd = Number(amountAtomic) / ATOMIC_PER_DOLLAR;
  // A string of several hundred digits becomes Infinity, and '0' is no amount worth showing; both
  // give null.
  return Number.isFinite(usd) && usd > 0 ? usd : null;
}

function tradeTexts(trade: TradeRef, market?: ActivityEmbed | null) {
  const usd = tradePostUsd(trade);
  return {
    stats: trade.venue ? `on ${capitalised(venueDisplayName(trade.venue))}` : '',
    action: trade.side === 'buy' ? 'Bought' : 'Sold',
    side: tradePill(market?.tradedMarket, trade.outcome),
    sideChip: true,
    size: usd === null ? '' : `$${usd.toFixed(usd >= 100 ? 0 : 2)}`,
  };
}

/** One about a trade may come without words. */
type ShownPost = Omit<PostDetail['post'], 'body'> & { body?: string | null };

/** The card of the post that a page shows. `market` is missing until it is read. */
export function toCard(
  post: ShownPost,
  author: PostDetail['author'],
  openMarket: (id: string) => void,
  market?: ActivityEmbed | null,
  now = Date.now(),
): TradePostModel {
  const { tradeRef, body, createdAt } = post;
  const marketId = tradeRef?.venueMarketId;
  // Stands in until the market is read. Without a trade it stays empty, which `profileCard` takes,
  // together with no outcomes, for an unknown market.
  const title = tradeRef?.title ?? (marketId ? 'View market' : '');
  // The post's words go to `note` when there is a trade, and to `side` when there is none.
  // `profileCard` relies on the action 'Posted' to find them there.
  return {
    ...(tradeRef
      ? { ...tradeTexts(tradeRef, market), note: body?.trim() || undefined }
      : { stats: '', action: 'Posted', side: body ?? '', size: '' }),
    author: authorName(author),
    avatarUri: author?.avatarUrl || undefined,
    badge: rewardTierBadge(author),
    market: market ?? { title, meta: '', outcomes: [], tvl: '' },
    likes: post.likeCount,
    replies: post.commentCount,
    age: relAge(createdAt, now),
    date: activityDate(createdAt, now),
    onOpenMarket: marketId ? () => openMarket(marketId) : undefined,
  };
}

/** What is sent to friends, with a link to the post. */
export const postShareText = ({ id, body, tradeRef }: ShownPost, words = body): string =>
  `${words || tradeRef?.title || 'Shared on Murn'}\nmurn://post/${encodeURIComponent(id)}`;
