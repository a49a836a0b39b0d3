/*
 * Supplies the handlers for the rows of a feed: liking, opening comments, sharing, copying a link,
 * opening a market and following. Liking, comments, sharing and copying first clear the last
 * failure in the community state, and a new one is written there with the key of its card. They do
 * their work only while the screen has focus, which is checked again after waits, so a late answer
 * doesn't navigate or show a message over another screen.
 */
import { router } from 'expo-router';
import { useRef } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { seedMarket } from '../markets/seeds';
import { likes } from '../people/useLikes';
import { copyText } from '../platform/clipboard';
import { showDialog } from '../platform/dialogs';
import { shareText } from '../platform/share';
import type { FeedItem } from '../server/records/people';
import { useLatest } from '../ui/useLatest';
import type { Community } from './communityState';
import type { FeedActions, FeedDeed } from './FeedRow';
import { feedKey, feedSocialKey, shareWords } from './feedModel';
import type { FeedMarkets } from './useFeedMarkets';
import type { useFollowing } from './useFollowing';

const FAILURES: Record<FeedDeed, string> = {
  comments: 'Could not open comments. Please try again.',
  copy: 'Could not copy this post link. Please try again.',
  share: 'Could not share this activity. Please try again.',
};

/** What the rows of a feed do when pressed. */
export function useFeedActions(
  community: Community,
  { viewerId, follow }: ReturnType<typeof useFollowing>,
  { markets, embeds }: FeedMarkets,
  readAt: number,
) {
  // Posts with a deed under way. A ref is enough, as nothing is drawn from it.
  const underWay = useRef(new Set<string>());
  const active = useLatest(useLivePriceFocus());
  const isActive = () => active.current;
  const fail = (item: FeedItem, text: string) =>
    isActive() && community.set({ failure: { card: feedKey(item), text } });

  async function toggleLike(item: FeedItem): Promise<void> {
    if (!viewerId || !isActive()) return;
    community.set({ failure: null });
    // `isActive` goes along as a function, so that focus can be asked about at a later moment too.
    // A result that is set is the refusal to show.
    const refusal = await likes.toggle(viewerId, item, readAt, { isWanted: isActive });
    if (refusal) fail(item, refusal.text);
  }

  async function open(item: FeedItem, deed: FeedDeed): Promise<void> {
    const key = feedSocialKey(item);
    // The key belongs to the post and not to the deed, so pressing share while its comments are
    // opening does nothing.
    if (!isActive() || underWay.current.has(key)) return;
    underWay.current.add(key);
    community.set({ failure: null });
    try {
      // Encoded once here, because the id goes into both a route and a link.
      const id = encodeURIComponent(await likes.threadFor(item));
      if (isActive()) await act(item, deed, id);
    } catch {
      fail(item, FAILURES[deed]);
    }
    // Reached after success and failure alike, since the `catch` swallows the error. Without it
    // the post would stay locked.
    underWay.current.delete(key);
  }

  async function act(item: FeedItem, deed: FeedDeed, id: string): Promise<void> {
    const link = `murn://post/${id}`;
    if (deed === 'comments') {
      router.push(`/post/${id}`);
    } else if (deed === 'share') {
      await shareText(`${shareWords(item, embeds)}\n${link}`);
    } else {
      await copyText(link);
      // Focus may have gone while the text was being copied.
      if (isActive()) {
        showDialog({ title: 'Link copied', message: 'Post link copied to your clipboard.' });
      }
    }
  }

  return useLatest<FeedActions>({
    toggleLike: (item) => void toggleLike(item),
    open: (item, deed) => void open(item, deed),
    openMarket(id) {
      seedMarket(markets.get(id));
      router.push({ pathname: '/market/[id]', params: { id } });
    },
    // The card key is passed only when there is an item, so that a failure can be shown at the
    // card where it was pressed.
    follow: (userId, item) => void follow(userId, item && feedKey(item)),
  });
}
