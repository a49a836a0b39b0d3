/*
 * Puts a podium of the first three above the full ranking, for traders or for guilds as the mode
 * in the community store says. Both readings are taken whatever the mode, and the one in view
 * drives the pull to refresh, the podium and its loading state. The pill in the hero writes the
 * mode back to the store, which switches podium and list together.
 */
import { memo } from 'react';
import type { Animated } from 'react-native';
import type { GuildMetric } from '../people/guilds/guildFigures';
import { guildList } from '../people/guilds/membership';
import { type ModerationSlot, useModerationSlot } from '../people/moderationSlot';
import { nameOf } from '../people/personName';
import type { ListedGuild } from '../server/records/guilds';
import { SegmentedPill } from '../ui/SegmentedPill';
import { type ShownReading, useReading } from '../ui/useReading';
import { BOARD_WINDOWS, type BoardMode, type Community, GUILD_WINDOWS } from './communityState';
import { GuildBoard } from './GuildBoard';
import { HeroPage } from './PageShell';
import { PodiumHero, type PodiumSlot } from './PodiumHero';
import { type Board, guildBoard, guildMetricLabel } from './ranking';
import { leaderboard } from './readings';
import { UserBoard } from './UserBoard';
import { useCommunityState } from './useCommunityState';

const MODES: readonly BoardMode[] = ['Users', 'Guilds'];

/** The place of somebody blocked stays empty: the others keep theirs, as in the list below. */
const tradersAhead = (
  { entries }: Board,
  isBlocked: ModerationSlot['isBlocked'],
): (PodiumSlot | null)[] =>
  entries
    .slice(0, 3)
    .map(({ userId, profile }) =>
      isBlocked(userId) ? null : { name: nameOf(profile, 'trader'), photoUri: profile?.avatarUrl },
    );

/**
 * Uses the ranking of `guildBoard` for the same metric that labels the amounts, so the order of
 * the slots is the order of the places.
 */
const guildsAhead = (guilds: readonly ListedGuild[], metric: GuildMetric): PodiumSlot[] =>
  guildBoard(guilds, metric)
    .slice(0, 3)
    .map(({ name, avatarUrl, stats }) => ({
      name,
      amount: guildMetricLabel(stats, metric),
      photoUri: avatarUrl,
    }));

/**
 * A value at hand is never loading, so a refresh keeps the podium filled. Without one, an error
 * ends the loading until a retry makes the reading busy again.
 */
const isLoading = ({ value, error, busy }: ShownReading<unknown>) =>
  value === undefined && (error === undefined || busy);

type Props = { community: Community; scrollY: Animated.Value };

/** Who is ahead: traders or guilds. */
export const LeaderboardPage = memo(function LeaderboardPage({ community, scrollY }: Props) {
  const mode = useCommunityState(community, 'boardMode');
  const metric = useCommunityState(community, 'metric');
  // Traders and guilds keep separate windows. The guild one is the same store key that the guilds
  // page reads, so a choice carries over between the two.
  const board = useReading(leaderboard, BOARD_WINDOWS[useCommunityState(community, 'boardWindow')]);
  const guilds = useReading(guildList, GUILD_WINDOWS[useCommunityState(community, 'guildWindow')]);
  const { isBlocked } = useModerationSlot();
  const shown = mode === 'Users' ? board : guilds;
  // Undefined until the reading in view has a value; the hero then gets an empty list.
  const ahead =
    mode === 'Users'
      ? board.value && tradersAhead(board.value, isBlocked)
      : guilds.value && guildsAhead(guilds.value, metric);
  return (
    <HeroPage
      refreshing={shown.refreshing}
      onRefresh={shown.again}
      scrollY={scrollY}
      hero={(place) => (
        <PodiumHero {...place} top={ahead ?? []} loading={isLoading(shown)}>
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
        <UserBoard community={community} board={board} />
      ) : (
        <GuildBoard community={community} guilds={guilds} />
      )}
    </HeroPage>
  );
});
