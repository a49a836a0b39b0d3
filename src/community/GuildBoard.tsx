/*
 * Ranks guilds by a metric that the viewer steps through with a button. The metric and the time
 * window live in the community state; the guilds come from the parent as a reading. Once they are
 * there, guildBoard orders them for the metric, and Rankings draws the viewer's own guild as a
 * card above the list. Ranks come from positions in that order, so both places show the same
 * number.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type GuildMetric, memberText } from '../people/guilds/guildFigures';
import { isListed } from '../people/guilds/isListed';
import { useModerationSlot } from '../people/moderationSlot';
import { LeaderCard } from '../people/ranking/LeaderCard';
import { shareText } from '../platform/share';
import { SITE_HOST } from '../platform/site';
import type { ListedGuild } from '../server/records/guilds';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Notice } from '../ui/Notice';
import { ReadingView } from '../ui/ReadingView';
import { SegmentedPill } from '../ui/SegmentedPill';
import { colors, textStyles } from '../ui/theme';
import type { ShownReading } from '../ui/useReading';
import { withHaptic } from '../ui/withHaptic';
import { type Community, GUILD_WINDOWS, type GuildWindow } from './communityState';
import { openGuild } from './GuildsPage';
import { LeaderSkeleton } from './Loading';
import { guildBoard, guildMetricLabel } from './ranking';
import { couldNotLoad } from './readings';
import { useCommunityState } from './useCommunityState';
import { YouCard } from './YouCard';

/**
 * Object.keys returns plain strings, hence the cast. The pills stand in the order of the keys in
 * GUILD_WINDOWS.
 */
const WINDOWS = Object.keys(GUILD_WINDOWS) as GuildWindow[];
/**
 * The button steps round this ring: PnL, Volume, Winrate and back to PnL. A new metric must be
 * linked in, or it can't be reached by pressing.
 */
const NEXT: Record<GuildMetric, GuildMetric> = {
  PnL: 'Volume',
  Volume: 'Winrate',
  Winrate: 'PnL',
};

type Props = { community: Community; guilds: ShownReading<readonly ListedGuild[]> };

/** Guilds by the figure that the viewer chooses. */
export function GuildBoard({ community, guilds }: Props) {
  const metric = useCommunityState(community, 'metric');
  // Used here just for the selected pill; the ranking below works on the list it is given.
  const window = useCommunityState(community, 'guildWindow');
  return (
    <>
      <View style={styles.controls}>
        <InteractionPressable
          accessibilityRole="button"
          hitSlop={6}
          onPress={withHaptic(() => community.set({ metric: NEXT[metric] }))}
          style={styles.metric}
        >
          <Text style={styles.by}>
            Best by: <Text style={styles.chosen}>{metric}</Text>
          </Text>
          <Icon source={murnAssets.gdIconChevron} size={16} color={colors.textHigh} />
        </InteractionPressable>
        <SegmentedPill
          segmentWidth={78}
          items={WINDOWS}
          value={window}
          onChange={(guildWindow) => community.set({ guildWindow })}
        />
      </View>
      <ReadingView
        reading={guilds}
        skeleton={<LeaderSkeleton label="Loading guild rankings" count={5} />}
        failure={couldNotLoad('guilds')}
        retry="Retry"
      >
        {(value) => <Rankings guilds={guildBoard(value, metric)} metric={metric} />}
      </ReadingView>
    </>
  );
}

type RankingsProps = { guilds: readonly ListedGuild[]; metric: GuildMetric };

/**
 * Expects the guilds already in order and does no sorting of its own.
 */
function Rankings({ guilds, metric }: RankingsProps) {
  const { isBlocked } = useModerationSlot();
  if (guilds.length === 0) {
    return (
      <Notice title="No guild rankings yet" text="Guild boards unlock as guilds start trading." />
    );
  }
  // The first guild in which the viewer has a role, or -1 when there is none.
  const own = guilds.findIndex(({ viewerRole }) => viewerRole !== null);
  // Shared by the card and the list, so a guild reads the same in both. Index 0 becomes rank 1.
  const rowOf = (guild: ListedGuild, at: number) => ({
    rank: at + 1,
    name: guild.name,
    sub: memberText(guild.memberCount),
    amount: guildMetricLabel(guild.stats, metric),
    avatarUri: guild.avatarUrl,
  });
  // The slice holds one guild or none: own 2 gives slice(2, 3), the third guild, and own -1 gives
  // slice(-1, 0), which is empty. In the list, guilds that isListed turns down become null instead
  // of being filtered out first, so the others keep their rank: with the second left out, the next
  // one still shows 3.
  return (
    <View style={styles.board}>
      {guilds.slice(own, own + 1).map((guild) => {
        // Takes own and not the map index, which is 0 here for whatever rank the guild has.
        const row = rowOf(guild, own);
        return <YouCard key={guild.id} {...row} onShare={() => shareGuild(row)} />;
      })}
      <View style={styles.list}>
        {guilds.map((guild, at) =>
          isListed(guild, isBlocked) ? (
            <LeaderCard key={guild.id} {...rowOf(guild, at)} onPress={() => openGuild(guild.id)} />
          ) : null,
        )}
      </View>
    </View>
  );
}

/**
 * Gets the finished row, so the shared text carries the rank and amount that are on the card.
 */
function shareGuild({ name, rank, amount }: { name: string; rank: number; amount: string }) {
  const text = `${name} is #${rank} on Murn (${amount}). Join us: https://${SITE_HOST}`;
  // A rejected share is dropped without a message; the catch keeps it from becoming an unhandled
  // rejection.
  shareText(text).catch(() => {});
}

const styles = StyleSheet.create({
  controls: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  metric: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 4 },
  by: { ...textStyles.bodySmall, color: colors.textMid },
  chosen: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  board: { gap: 16 },
  list: { gap: 8 },
});
