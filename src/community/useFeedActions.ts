import { router } from 'expo-router';
import { useRef } from 'react';
import { seedMarket } from '../markets/seeds';
import type { ActivityEmbed } from '../markets/types';
import { copyText } from '../platform/clipboard';
import { showDialog } from '../platform/dialogs';
import { shareText } from '../platform/share';
import type { FeedItem } from '../server/records/people';
import { useLatest } from '../ui/useLatest';
import { type LikeFeedbackKind, useLikeFeedback } from '../ui/useLikeFeedback';
import { viewerOf } from './communityState';
import type { Community } from './createCommunity';
import type { FeedActions, FeedDeed } from './FeedRow';
import { feedSocialKey, shareWords } from './feedModel';
import { useCommunityState } from './useCommunityState';

const FAILURES: Record<FeedDeed, string> = {
  comments: 'Could not open comments. Please try again.',
  copy: 'Could not copy this post link. Please try again.',
  share: 'Could not share this activity. Please try again.',
};

/** What the rows of both feeds do when pressed, and the cues of their hearts. */
export function useFeedActions(community: Community, embeds: ReadonlyMap<string, ActivityEmbed>) {
  const viewerId = viewerOf({ account: useCommunityState(community, 'account') });
  const { events, emit } = useLikeFeedback(viewerId);
  const underWay = useRef(new Set<string>());
  const cue = useLatest((key: string, kind: LikeFeedbackKind) => emit(key, kind));

  async function open(item: FeedItem, deed: FeedDeed): Promise<void> {
    const key = feedSocialKey(item);
    const isActive = () => community.get().active;
    if (!isActive() || underWay.current.has(key)) return;
    underWay.current.add(key);
    community.set({ actionError: null });
    try {
      const id = encodeURIComponent(await community.likes.threadFor(item));
      if (isActive()) await act(item, deed, id);
    } catch {
      if (isActive()) community.set({ actionError: FAILURES[deed] });
    }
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
      if (community.get().active) {
        showDialog({ title: 'Link copied', message: 'Post link copied to your clipboard.' });
      }
    }
  }

  const actions = useLatest<FeedActions>({
    toggleLike: (item) => void community.likes.toggle(item, (...event) => cue.current(...event)),
    open: (item, deed) => void open(item, deed),
    openMarket(id) {
      seedMarket(community.get().markets.get(id));
      router.push({ pathname: '/market/[id]', params: { id } });
    },
    follow: (userId) => void community.follow(userId),
  });
  return { actions, events };
}
