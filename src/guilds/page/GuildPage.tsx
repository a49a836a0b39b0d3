/*
 * Turns the route's parameters into one guild's page. The readings are started first, and their
 * detail decides between the full page and a placeholder that covers loading, a vanished guild and
 * a failed read. Only with a detail in hand is the page object built, which then feeds the tabs,
 * the chosen view and the transfer sheet. The top bar stays in place throughout, with an empty
 * title until the name is known.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { GuildBonusOnFocus } from '../../people/guildBonus/GuildBonusSession';
import { GUILD_GONE_COPY, guildGone } from '../../people/guilds/guildErrors';
import type { GuildDetail } from '../../server/records/guilds';
import { AppTopBar } from '../../ui/AppTopBar';
import { goBackOr } from '../../ui/goBack';
import { murnAssets } from '../../ui/murnAssets';
import { Notice } from '../../ui/Notice';
import { Bone, SkeletonGroup } from '../../ui/Skeleton';
import { colors } from '../../ui/theme';
import { UnderlineTabs } from '../../ui/UnderlineTabs';
import { GuildChatView } from '../chat/GuildChatView';
import { GuildInfo } from './GuildInfo';
import { GuildMembers } from './GuildMembers';
import { type GuildView, tabsFor } from './guildViews';
import { TransferGuild } from './TransferGuild';
import { useGuildPage, useGuildReadings } from './useGuildPage';

/** Another guild starts with nothing of the one before. */
export function GuildPage() {
  // Route parameters are strings, so the test is against '0': member=0 opens on "activity", while
  // a missing or different value opens on "chat".
  const { id = 'generic_guild', member } = useLocalSearchParams<{ id?: string; member?: string }>();
  // The key remounts everything below when the id changes, which drops the old guild's state and
  // applies firstView again.
  return <OneGuild key={id} guildId={id} firstView={member === '0' ? 'activity' : 'chat'} />;
}

type OneProps = { guildId: string; firstView: GuildView };

function OneGuild({ guildId, firstView }: OneProps) {
  const readings = useGuildReadings(guildId);
  const { value, error, again } = readings.detail;
  // A guild that is gone is hidden even if an earlier value is still held. With a different error
  // that value stays in use, so a failed reload doesn't blank a page already shown.
  const detail = guildGone(error) ? undefined : value;
  return (
    <View style={styles.page}>
      <GuildBonusOnFocus reason="guild" guildId={guildId} />
      <AppTopBar
        title={detail?.guild.name ?? ''}
        onBack={() => goBackOr('/')}
        action={murnAssets.seBell}
        actionLabel="Notifications"
        onAction={() => router.push('/notifications')}
      />
      {detail ? (
        <KnownGuild readings={readings} detail={detail} firstView={firstView} />
      ) : (
        <UnknownGuild error={error} onRetry={again} />
      )}
    </View>
  );
}

type KnownProps = {
  readings: ReturnType<typeof useGuildReadings>;
  detail: GuildDetail;
  firstView: GuildView;
};

function KnownGuild({ readings, detail, firstView }: KnownProps) {
  const page = useGuildPage(readings, detail, firstView);
  const { view, role, show } = page;
  // The tabs depend on the role, so joining or leaving can change which ones are offered.
  const tabs = tabsFor(role);
  return (
    <>
      <UnderlineTabs
        items={tabs}
        value={view}
        onChange={(key) => show(tabs.find((tab) => tab.key === key)?.key ?? view)}
        fill
      />
      {view === 'chat' ? (
        <GuildChatView page={page} />
      ) : view === 'members' ? (
        <GuildMembers page={page} />
      ) : (
        <GuildInfo page={page} />
      )}
      <TransferGuild page={page} />
    </>
  );
}

function UnknownGuild({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  // Without a detail and without an error the read is still under way.
  if (error === undefined) return <Opening />;
  // Has to come before the general case: trying again is pointless for a guild that no longer
  // exists, so this notice has no button.
  if (guildGone(error)) return <Notice title={GUILD_GONE_COPY} fill urgent />;
  const action = { label: 'Try again', onPress: onRetry };
  return <Notice title="Could not load this guild." action={action} fill urgent />;
}

const Opening = () => (
  <SkeletonGroup label="Loading guild" fill={false} contentStyle={styles.bones}>
    <Bone width="100%" height={36} radius={12} />
    <Bone width="100%" height={140} radius={20} />
    <Bone width="60%" height={24} />
    <Bone width="100%" height={96} radius={20} />
  </SkeletonGroup>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  bones: { padding: 12, gap: 16 },
});
