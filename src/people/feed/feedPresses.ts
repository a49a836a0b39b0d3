import { router } from 'expo-router';
import { activityEmbed } from '../../markets/activityEmbed';
import { seedMarket } from '../../markets/seeds';
import { copyText } from '../../platform/clipboard';
import { shareText } from '../../platform/share';
import type { FeedItem } from '../../server/records/people';
import type { LikeFeedbackKind } from '../../ui/useLikeFeedback';
import type { ActivityFeedStore } from './activityFeed';
import { activityItemKey, feedAuthorId, feedMarketId, feedShareText } from './feedItems';
import { profileOpener } from './profileOpener';
import type { TradePostModel } from './tradePostModel';

/** A second tap on a slow phone opens no second page. */
const COMMENTS_REST_MS = 800;

type Presses = Pick<
  TradePostModel,
  'onLike' | 'onReply' | 'onShare' | 'onOpenAuthor' | 'onOpenMarket'
>;

/** What the cards of a feed do when pressed. A card's handlers stay the same for life. */
export function createFeedPresses(
  feed: ActivityFeedStore,
  cue: (key: string, kind: LikeFeedbackKind) => void,
) {
  const held = new Map<string, Presses>();
  let isOpeningComments = false;

  async function openComments(item: FeedItem): Promise<void> {
    if (isOpeningComments) return;
    isOpeningComments = true;
    feed.fail(null);
    try {
      const postId = await feed.postIdOf(item);
      if (feed.isActive()) router.push(`/post/${encodeURIComponent(postId)}`);
    } catch {
      feed.fail('Could not open comments. Please try again.');
    }
    setTimeout(() => {
      isOpeningComments = false;
    }, COMMENTS_REST_MS);
  }

  async function share(item: FeedItem): Promise<void> {
    const id = feedMarketId(item) ?? '';
    const market = feed.state().markets.get(id);
    try {
      await shareText(feedShareText(item, market && activityEmbed(market, id)));
    } catch {
      feed.fail('Could not share this activity. Please try again.');
    }
  }

  const openerOf = (item: FeedItem) =>
    profileOpener(
      router,
      { userId: feedAuthorId(item), handle: item.author?.handle },
      feed.state().viewerId,
    );

  function openMarket(item: FeedItem): void {
    const id = feedMarketId(item);
    if (!id) return;
    seedMarket(feed.state().markets.get(id));
    router.push({ pathname: '/market/[id]', params: { id } });
  }

  function lastingPresses(key: string): Presses {
    const known = held.get(key);
    if (known) return known;
    const on = (act: (item: FeedItem) => unknown) => () => {
      const item = feed.state().items?.find((each) => activityItemKey(each) === key);
      if (item) void act(item);
    };
    const presses = {
      onLike: on((item) => feed.toggleLike(item, cue)),
      onReply: on(openComments),
      onShare: on(share),
      onOpenAuthor: on((item) => openerOf(item)?.()),
      onOpenMarket: on(openMarket),
    };
    held.set(key, presses);
    return presses;
  }

  return {
    pressesOf(item: FeedItem): Presses {
      const { onOpenAuthor, onOpenMarket, ...presses } = lastingPresses(activityItemKey(item));
      return {
        ...presses,
        onOpenAuthor: openerOf(item) && onOpenAuthor,
        onOpenMarket: feedMarketId(item) ? onOpenMarket : undefined,
      };
    },

    /** Whether the link to an entry's post was copied. */
    async copyLink(item: FeedItem): Promise<boolean> {
      if (!feed.isActive() || feed.state().viewerId === null) return false;
      try {
        const postId = await feed.postIdOf(item);
        if (!feed.isActive()) return false;
        await copyText(`murn://post/${encodeURIComponent(postId)}`);
        return feed.isActive();
      } catch {
        feed.fail('Could not copy this post link. Please try again.');
        return false;
      }
    },
  };
}
