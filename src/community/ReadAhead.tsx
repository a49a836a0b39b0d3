import { useIsFocused, useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';
import { following } from '../people/following';
import { guildList } from '../people/guilds/membership';
import { useViewerId } from '../people/ownAccount';
import { useLatest } from '../ui/useLatest';
import { useReading } from '../ui/useReading';
import { BOARD_WINDOWS, type Community, GUILD_WINDOWS, type PageKey } from './communityState';
import {
  followingFeed,
  followStats,
  leaderboard,
  publicFeed,
  referrals,
  storyRow,
  suggestions,
} from './readings';
import { useCommunityState } from './useCommunityState';

/** What others may have changed while the viewer was on a screen above. */
const FEEDS = [publicFeed, storyRow, followingFeed, followStats, following];

/** Marks as old what a return reads anew, however soon it comes. */
function useReturns(isRanking: boolean): void {
  const isFocused = useIsFocused();
  const stack = useNavigation().getParent();
  const showsRankings = useLatest(isRanking);
  const away = useRef<'on a tab' | 'on a screen above' | null>(null);
  useEffect(() => {
    if (!isFocused) {
      away.current = stack?.isFocused() === false ? 'on a screen above' : 'on a tab';
      return;
    }
    if (away.current !== null && showsRankings.current) void leaderboard.expire();
    if (away.current === 'on a screen above') {
      for (const reading of FEEDS) void reading.expire();
    }
    away.current = null;
  }, [isFocused, stack, showsRankings]);
}

/** Reads for all pages as soon as the tab opens, so that none has to wait when it is turned to. */
export function ReadAhead({ community, current }: { community: Community; current: PageKey }) {
  // Comes first: what is old by then is read once, and not twice.
  useReturns(current === 'leaderboard');
  const viewerId = useViewerId();
  useReading(publicFeed, 'all');
  useReading(storyRow, 'all');
  useReading(leaderboard, BOARD_WINDOWS[useCommunityState(community, 'boardWindow')]);
  useReading(guildList, GUILD_WINDOWS[useCommunityState(community, 'guildWindow')]);
  useReading(followingFeed, viewerId);
  useReading(followStats, viewerId);
  useReading(following, viewerId);
  useReading(suggestions, viewerId);
  useReading(referrals, viewerId);
  return null;
}
