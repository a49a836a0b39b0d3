import { memo } from 'react';
import type { Animated } from 'react-native';
import { nameOf } from '../people/personName';
import { SegmentedPill } from '../ui/SegmentedPill';
import type { BoardMode } from './communityState';
import type { Community } from './createCommunity';
import { GuildBoard } from './GuildBoard';
import { HeroPage } from './PageShell';
import { PodiumHero, type PodiumSlot } from './PodiumHero';
import { guildBoard, guildMetricLabel } from './ranking';
import { UserBoard } from './UserBoard';
import { useCommunityState } from './useCommunityState';

const MODES: readonly BoardMode[] = ['Users', 'Guilds'];

type Props = { community: Community; scrollY: Animated.Value };

function usePodium(community: Community): { top: PodiumSlot[]; loading: boolean } {
  const mode = useCommunityState(community, 'boardMode');
  const board = useCommunityState(community, 'board');
  const guilds = useCommunityState(community, 'guilds');
  const metric = useCommunityState(community, 'metric');
  if (mode === 'Users') {
    return {
      top: (board.value?.entries ?? []).slice(0, 3).map(({ profile }) => ({
        name: nameOf(profile, 'trader'),
        photoUri: profile?.avatarUrl,
      })),
      loading: board.value === null && !board.error,
    };
  }
  return {
    top: guildBoard(guilds.value ?? [], metric)
      .slice(0, 3)
      .map(({ name, avatarUrl, stats }) => ({
        name,
        amount: guildMetricLabel(stats, metric),
        photoUri: avatarUrl,
      })),
    loading: guilds.value === null && !guilds.error,
  };
}

/** Who is ahead: traders or guilds. */
export const LeaderboardPage = memo(function LeaderboardPage({ community, scrollY }: Props) {
  const mode = useCommunityState(community, 'boardMode');
  const podium = usePodium(community);
  return (
    <HeroPage
      community={community}
      page="leaderboard"
      scrollY={scrollY}
      hero={(place) => (
        <PodiumHero {...place} {...podium}>
          <SegmentedPill
            glass
            segmentWidth={70}
            items={MODES}
            value={mode}
            onChange={(boardMode) => community.set({ boardMode })}
          />
        </PodiumHero>
      )}
    >
      {mode === 'Users' ? (
        <UserBoard community={community} />
      ) : (
        <GuildBoard community={community} />
      )}
    </HeroPage>
  );
});
