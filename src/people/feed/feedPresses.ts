/*
 * Turns presses on feed cards into likes, comment threads, shares and page changes. Each handler
 * is built once per entry key and looks up its entry through `shown()` when pressed, so it works
 * on what the screen holds by then. `pressesOf` gives a card its handlers and leaves out those
 * with nowhere to go, while failures go back through `fail` under the entry's key.
 */
import { router } from 'expo-router';
import { activityEmbed } from '../../markets/activityEmbed';
import { seedMarket } from '../../markets/seeds';
import { copyText } from '../../platform/clipboard';
import { shareText } from '../../platform/share';
import type { MarketDetail } from '../../server/records/markets';
import type { FeedItem } from '../../server/records/people';
import { likes } from '../useLikes';
import { activityItemKey, feedAuthorId, feedMarketId, feedShareText } from './feedItems';
import { profileOpener } from './profileOpener';
import type { TradePostModel } from './tradePostModel';

/** A second tap on a slow phone opens no second page. */
const COMMENTS_REST_MS = 800;

type Presses = Pick<
  TradePostModel,
  'onLike' | 'onReply' | 'onShare' | 'onOpenAuthor' | 'onOpenMarket'
>;

/** Why a press failed, and on which card. */
export type FeedFailure = { key: string; text: string };

/**
 * Read anew at each step, also after a wait, so the caller must give its latest state and not a
 * copy from the first render.
 */
type Shown = {
  active: boolean;
  viewerId?: string;
  entries: readonly FeedItem[];
  readAt: number;
  marketsById: ReadonlyMap<string, MarketDetail>;
};

/**
 * What the cards of a feed do when pressed. A card's handlers stay the same for life; `shown` tells
 * what the screen shows by then.
 */
export function createFeedPresses(shown: () => Shown, fail: (failure: FeedFailure | null) => void) {
  const failOn = (item: FeedItem, text: string) => fail({ key: activityItemKey(item), text });
  const held = new Map<string, Presses>();
  // One lock for all cards: while one thread opens, a press on another card's comments does
  // nothing too.
  let isOpeningComments = false;

  async function like(item: FeedItem): Promise<void> {
    const { active, viewerId, readAt } = shown();
    if (!active || viewerId === undefined) return;
    fail(null);
    // Asked again after the wait, so that a refusal stays silent once the screen is left.
    const isWanted = () => shown().active;
    const refusal = await likes.toggle(viewerId, item, readAt, { isWanted });
    if (refusal && isWanted()) failOn(item, refusal.text);
  }

  async function openComments(item: FeedItem): Promise<void> {
    if (isOpeningComments) return;
    isOpeningComments = true;
    fail(null);
    try {
      const postId = await likes.threadFor(item);
      if (shown().active) router.push(`/post/${encodeURIComponent(postId)}`);
    } catch {
      failOn(item, 'Could not open comments. Please try again.');
    }
    // The rest begins when the request has ended, well or badly: one of 300 ms locks for 1100 ms
    // in all.
    setTimeout(() => {
      isOpeningComments = false;
    }, COMMENTS_REST_MS);
  }

  async function share(item: FeedItem): Promise<void> {
    const id = feedMarketId(item) ?? '';
    const market = shown().marketsById.get(id);
    try {
      await shareText(feedShareText(item, market && activityEmbed(market, id)));
    } catch {
      failOn(item, 'Could not share this activity. Please try again.');
    }
  }

  const openerOf = (item: FeedItem, viewerId: string | undefined) =>
    profileOpener(router, { userId: feedAuthorId(item), handle: item.author?.handle }, viewerId);

  function openMarket(item: FeedItem): void {
    const id = feedMarketId(item);
    if (!id) return;
    seedMarket(shown().marketsById.get(id));
    router.push({ pathname: '/market/[id]', params: { id } });
  }

  // Makes an entry's handlers at the first call and gives the same ones ever after, so a card that
  // compares its props sees no change.
  function lastingPresses(key: string): Presses {
    const known = held.get(key);
    if (known) return known;
    const on = (act: (item: FeedItem) => unknown) => () => {
      // An entry that has left the list since is not found, and the press does nothing.
      const item = shown().entries.find((each) => activityItemKey(each) === key);
      if (item) void act(item);
    };
    const presses = {
      onLike: on(like),
      onReply: on(openComments),
      onShare: on(share),
      onOpenAuthor: on((item) => openerOf(item, shown().viewerId)?.()),
      onOpenMarket: on(openMarket),
    };
    held.set(key, presses);
    return presses;
  }

  return {
    pressesOf(item: FeedItem, viewerId: string | undefined): Presses {
      const { onOpenAuthor, onOpenMarket, ...presses } = lastingPresses(activityItemKey(item));
      // Both are undefined where there is nothing to open, so a card can tell from the handler
      // whether the part is pressable.
      return {
        ...presses,
        onOpenAuthor: openerOf(item, viewerId) && onOpenAuthor,
        onOpenMarket: feedMarketId(item) ? onOpenMarket : undefined,
      };
    },

    /** Whether the link to an entry's post was copied. */
    async copyLink(item: FeedItem): Promise<boolean> {
      if (!shown().active) return false;
      try {
        const postId = await likes.threadFor(item);
        // The thread may take a while to come, and a screen left meanwhile must not change the
        // clipboard.
        if (!shown().active) return false;
        await copyText(`murn://post/${encodeURIComponent(postId)}`);
        return shown().active;
      } catch {
        failOn(item, 'Could not copy this post link. Please try again.');
        return false;
      }
    },
  };
}
