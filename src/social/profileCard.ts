/*
 * Reshapes a feed entry for its author's profile, leaving out `onFollow`, the stats and the note.
 */
import type { ActivityCardModel } from '../people/feed/ActivityCard';
import type { ActivityRow } from '../people/feed/useActivityFeed';

/** The card of one entry on its author's profile. A post without words speaks of its trade. */
export function profileCard({ item, post }: Pick<ActivityRow, 'item' | 'post'>): ActivityCardModel {
  const { stats, action, side, sideChip, size, note, market, onFollow, ...shared } = post;
  // Blank words count as none, and the trade then speaks for the post.
  const trade = item.type === 'post' && !item.post.body?.trim() ? item.post.tradeRef : undefined;
  const isMarketKnown = market.title !== '' || market.outcomes.length > 0;
  // With 'Posted', `side` holds the post's words and not an outcome.
  const words = trade
    ? { verb: trade.side === 'buy' ? 'Bought' : 'Sold', pill: trade.outcome }
    : action === 'Posted'
      ? { body: side }
      : { verb: action, pill: side, size };
  // A market that isn't known yet gets at least a title.
  const embed = trade ? { ...market, title: trade.title || 'View market' } : undefined;
  return { ...shared, ...words, market: isMarketKnown ? market : embed };
}
