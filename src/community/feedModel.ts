import { activityDate, feedTradeAmounts, tradePill } from '../markets/marketText';
import { relAge } from '../markets/relAge';
import type { ActivityEmbed } from '../markets/types';
import { filledVenues } from '../markets/venues';
import type { ActivityCardModel } from '../people/feed/ActivityCard';
import { countsFor, feedAuthorName, feedMarketId } from '../people/feed/feedItems';
import { rewardTierBadge } from '../people/rewardTier';
import type { FeedItem } from '../server/records/people';

/** Order ids are unique for one trader only. */
export const feedKey = (item: FeedItem): string =>
  item.type === 'post' ? `p-${item.post.id}` : `t-${item.trade.userId}-${item.trade.orderId}`;

/** A trade and the post that discusses it are liked as one. */
export const feedSocialKey = (item: FeedItem): string =>
  item.type === 'trade' && item.trade.post?.id ? `p-${item.trade.post.id}` : feedKey(item);

export function serverSocial(item: FeedItem) {
  const { likes, replies, liked } = countsFor(item);
  return { likes, replies, liked };
}

const verbOf = ({ side }: { side: string }) => (side === 'buy' ? 'Bought' : 'Sold');

function wordsOf(item: FeedItem, embed: ActivityEmbed | undefined) {
  if (item.type === 'trade') {
    const { size, priceCents } = feedTradeAmounts(item.trade);
    return {
      verb: verbOf(item.trade),
      pill: tradePill(embed?.tradedMarket, item.trade.outcome, priceCents),
      size,
    };
  }
  const { body, tradeRef } = item.post;
  return {
    body: body || undefined,
    verb: tradeRef ? verbOf(tradeRef) : undefined,
    pill: tradeRef ? tradePill(embed?.tradedMarket, tradeRef.outcome) : undefined,
  };
}

/** The card of a post or a trade, without what can be done with it. */
export function toActivity(
  item: FeedItem,
  market: ActivityEmbed | undefined,
  openMarket: (id: string) => void,
): ActivityCardModel {
  const id = feedMarketId(item);
  // A post can mention a trade without naming its market.
  const embed = id || item.type === 'trade' ? market : undefined;
  return {
    ...serverSocial(item),
    ...wordsOf(item, embed),
    author: feedAuthorName(item),
    avatarUri: item.author?.avatarUrl || undefined,
    badge: rewardTierBadge(item.author),
    age: relAge(item.at),
    date: activityDate(item.at),
    ...(embed
      ? {
          market: embed,
          venues:
            item.type === 'trade'
              ? filledVenues(item.trade.venue, embed.venues, item.trade.venues)
              : embed.venues,
          onOpenMarket: id ? () => openMarket(id) : undefined,
        }
      : null),
  };
}

/** What was held, as long as the fresh value says the same. */
export const unchanged = <T>(held: T | null | undefined, fresh: T): T =>
  held && held !== fresh && JSON.stringify(held) === JSON.stringify(fresh) ? held : fresh;

/** The fresh list, made of the rows held before as far as they are the same. */
export function keepUnchanged(
  held: readonly FeedItem[] | null,
  fresh: readonly FeedItem[],
): readonly FeedItem[] {
  if (!held) return fresh;
  const known = new Map(held.map((item) => [feedKey(item), item]));
  const rows = fresh.map((item) => unchanged(known.get(feedKey(item)), item));
  return rows.length === held.length && rows.every((row, at) => row === held[at]) ? held : rows;
}

export type FeedFilter = { category: string; query: string };

export const isFiltering = ({ category, query }: FeedFilter): boolean =>
  category !== 'All' || query.trim() !== '';

/** What the reader looks for, among the rows that are there already. */
export function filterFeed(
  rows: readonly FeedItem[],
  embeds: ReadonlyMap<string, ActivityEmbed>,
  { category, query }: FeedFilter,
): readonly FeedItem[] {
  const wanted = query.trim().toLowerCase();
  return rows.filter((item) => {
    const embed = embeds.get(feedMarketId(item) ?? '');
    if (category !== 'All' && embed?.meta.toLowerCase() !== category.toLowerCase()) return false;
    const words = item.type === 'post' ? item.post.body : item.trade.outcome;
    const texts = [item.author?.handle, item.author?.displayName, embed?.title, words];
    return wanted === '' || texts.some((text) => text?.toLowerCase().includes(wanted));
  });
}

/** What is sent to friends beside the link. */
export function shareWords(item: FeedItem, embeds: ReadonlyMap<string, ActivityEmbed>): string {
  const body = item.type === 'post' ? item.post.body?.trim() : '';
  if (body) return body;
  const trade = item.type === 'post' ? item.post.tradeRef : item.trade;
  if (!trade) return 'Shared on Murn';
  const { title = 'Murn', tradedMarket } = embeds.get(trade.venueMarketId ?? '') ?? {};
  const market = tradedMarket ? `${tradedMarket} (${title})` : title;
  return `${feedAuthorName(item)} ${verbOf(trade).toLowerCase()} ${trade.outcome} on ${market}`;
}
