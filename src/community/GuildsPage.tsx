/*
 * Lists the guilds of the chosen time window, narrowed by a search text, and lets the viewer join
 * one from its card. Window, search text and join refusals live in the community store, while the
 * mark for a running join is local to the list. Only the window keys the reading, so typing
 * filters guilds already at hand. A join goes from the card through `useGuildJoin` to the server,
 * and ends either in `showMembership` or in a refusal that comes back to the same card.
 */
import { router } from 'expo-router';
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { joinForBonus } from '../people/guildBonus/joinForBonus';
import { GuildCard, GuildCardSkeleton } from '../people/guilds/GuildCard';
import { guildJoinError } from '../people/guilds/guildErrors';
import { GUILD_PERIODS, guildStatTriple, memberText } from '../people/guilds/guildFigures';
import { isListed } from '../people/guilds/isListed';
import { guildList, showMembership } from '../people/guilds/membership';
import { useModerationSlot } from '../people/moderationSlot';
import { readViewerId } from '../people/ownAccount';
import { joinGuild } from '../server/endpoints/guilds';
import type { ListedGuild } from '../server/records/guilds';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { ReadingView } from '../ui/ReadingView';
import { SearchField } from '../ui/SearchField';
import { colors } from '../ui/theme';
import { useReading } from '../ui/useReading';
import { useSaving } from '../ui/useSaving';
import { withHaptic } from '../ui/withHaptic';
import { type Community, GUILD_WINDOWS } from './communityState';
import { Loading } from './Loading';
import { FlatPage } from './PageShell';
import { couldNotLoad } from './readings';
import { useCommunityState } from './useCommunityState';

/**
 * The id is encoded so that it stays one segment of the path: "a/b" becomes "a%2Fb" and does not
 * open a deeper route.
 */
export const openGuild = (id: string) => router.push(`/guilds/${encodeURIComponent(id)}`);

export const GuildsPage = memo(function GuildsPage({ community }: { community: Community }) {
  const query = useCommunityState(community, 'guildQuery');
  // Both the reading and the period label further down derive from this one value, so the two
  // change together.
  const window = GUILD_WINDOWS[useCommunityState(community, 'guildWindow')];
  const guilds = useReading(guildList, window);
  return (
    <FlatPage refreshing={guilds.refreshing} onRefresh={guilds.again}>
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
      <ReadingView
        reading={guilds}
        skeleton={<GuildBones />}
        failure={couldNotLoad('guilds')}
        retry="Retry"
        empty={{
          title: 'No guilds yet',
          text: 'Create the first guild and rally your traders.',
          // Judged on the whole list, before search and blocking. With ten guilds loaded and none
          // matching the query, the list is simply drawn without cards.
          when: (value) => value.length === 0,
        }}
      >
        {(value) => (
          <Guilds
            community={community}
            guilds={value}
            period={GUILD_PERIODS[window]}
            query={query.toLowerCase()}
          />
        )}
      </ReadingView>
    </FlatPage>
  );
});

/** One at a time. */
function useGuildJoin(community: Community) {
  const { saving, save } = useSaving();
  // Keeps its id after the join has ended, so it means something only together with `saving`.
  const [last, setLast] = useState<string>();
  const refusals = useCommunityState(community, 'guildRefusals');
  // Errors of the request are caught inside and turned into a refusal, so the card can drop the
  // promise.
  const join = (id: string) =>
    save(async () => {
      // Makes a new Map rather than changing the stored one, and starts from `community.get()`
      // instead of the rendered `refusals`, which may be old by the time a request ends. With a
      // refusal held for guild A, a call for B keeps A's entry and sets B's.
      const tell = (refusal: string | null) =>
        community.set({ guildRefusals: new Map(community.get().guildRefusals).set(id, refusal) });
      setLast(id);
      // Clears the message of an earlier attempt before the new one starts. The entry stays in the
      // map as null.
      tell(null);
      try {
        // Inside the `try`, so that failing to read the viewer's id is told on the card as well.
        const userId = await readViewerId();
        await joinForBonus(() => joinGuild(userId, id));
        // Reached only once the join has resolved; a throw above skips it and membership stays as
        // it was shown.
        showMembership(id, true);
      } catch (error) {
        tell(guildJoinError(error));
      }
    });
  // `joining` is undefined while nothing is being saved, so no card's id equals it and none is
  // busy.
  return { join, joining: saving ? last : undefined, refusals };
}

type GuildsProps = {
  community: Community;
  guilds: readonly ListedGuild[];
  period: string;
  /**
   * Must come in lower case, since only the names are lowered here: "Wolf" would never match "Wolf
   * Pack", while "wolf" does.
   */
  query: string;
};

function Guilds({ community, guilds, period, query }: GuildsProps) {
  const { join, joining, refusals } = useGuildJoin(community);
  const { isBlocked } = useModerationSlot();
  // An empty query is part of every name, so without a search only `isListed` decides.
  const shown = guilds.filter(
    (guild) => guild.name.toLowerCase().includes(query) && isListed(guild, isBlocked),
  );
  return (
    <View style={styles.list}>
      {shown.map(
        ({ id, name, memberCount, stats, description, bannerUrl, avatarUrl, viewerRole }) => (
          <GuildCard
            key={id}
            guildId={id}
            guild={{
              name,
              members: memberText(memberCount),
              stats: stats ? guildStatTriple(stats) : undefined,
              period,
              blurb: description,
              banner: murnAssets.giBanner,
              bannerUri: bannerUrl,
              avatarUri: avatarUrl,
            }}
            onPress={() => openGuild(id)}
            onJoin={() => void join(id)}
            joined={viewerRole !== null}
            busy={joining === id}
            error={refusals.get(id)}
          />
        ),
      )}
    </View>
  );
}

const GuildBones = () => (
  <Loading label="Loading guilds">
    <View style={styles.list}>
      <GuildCardSkeleton />
      <GuildCardSkeleton />
    </View>
  </Loading>
);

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
