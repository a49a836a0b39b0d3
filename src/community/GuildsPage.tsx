import { router } from 'expo-router';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { GuildCard, GuildCardSkeleton } from '../people/guilds/GuildCard';
import { GUILD_PERIODS, guildStatTriple, memberText } from '../people/guilds/guildFigures';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Notice } from '../ui/Notice';
import { SearchField } from '../ui/SearchField';
import { colors } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { GUILD_WINDOWS } from './communityState';
import type { Community } from './createCommunity';
import { Loading } from './Loading';
import { FlatPage } from './PageShell';
import { ReadError } from './ReadError';
import { useCommunityState } from './useCommunityState';

export const openGuild = (id: string) => router.push(`/guilds/${encodeURIComponent(id)}`);

export const GuildsPage = memo(function GuildsPage({ community }: { community: Community }) {
  const query = useCommunityState(community, 'guildQuery');
  return (
    <FlatPage community={community} page="guilds">
      <View style={styles.controls}>
        <SearchField
          value={query}
          onChange={(guildQuery) => community.set({ guildQuery })}
          placeholder="Search markets, guilds, events..."
          clearable
          style={styles.search}
        />
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel="Create a guild"
          onPress={withHaptic(() => router.push('/guilds/create'))}
          style={styles.add}
        >
          <Icon source={murnAssets.co2Plus} size={20} color={colors.textHigh} />
        </InteractionPressable>
      </View>
      <Guilds community={community} query={query} />
    </FlatPage>
  );
});

function Guilds({ community, query }: { community: Community; query: string }) {
  const { value: guilds, error } = useCommunityState(community, 'guilds');
  const period = GUILD_PERIODS[GUILD_WINDOWS[useCommunityState(community, 'guildWindow')]];
  const joining = useCommunityState(community, 'joiningGuild');
  const joinErrors = useCommunityState(community, 'guildJoinErrors');
  if (error) return <ReadError error={error} onRetry={() => community.reads.guilds.load()} />;
  if (guilds === null) {
    return (
      <Loading label="Loading guilds">
        <View style={styles.list}>
          <GuildCardSkeleton />
          <GuildCardSkeleton />
        </View>
      </Loading>
    );
  }
  if (guilds.length === 0) {
    return <Notice title="No guilds yet" text="Create the first guild and rally your traders." />;
  }
  return guilds
    .filter(({ name }) => name.toLowerCase().includes(query.toLowerCase()))
    .map(({ id, name, memberCount, stats, description, bannerUrl, avatarUrl, viewerRole }) => (
      <GuildCard
        key={id}
        guildId={id}
        guild={{
          name,
          members: memberText(memberCount),
          stats: stats ? guildStatTriple(stats) : undefined,
          period,
          blurb: description,
          bannerUri: bannerUrl,
          avatarUri: avatarUrl,
        }}
        onPress={() => openGuild(id)}
        onJoin={() => void community.joinGuild(id)}
        joined={viewerRole !== null}
        busy={joining === id}
        error={joinErrors[id]}
      />
    ));
}

const styles = StyleSheet.create({
  controls: { flexDirection: 'row', gap: 8 },
  search: { flex: 1 },
  add: {
    width: 48,
    height: 48,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  list: { gap: 16 },
});
