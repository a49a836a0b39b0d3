import { router, useLocalSearchParams } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { GuildBonusOnFocus } from '../../people/guildBonus/GuildBonusSession';
import { AppTopBar } from '../../ui/AppTopBar';
import { goBackOr } from '../../ui/goBack';
import { murnAssets } from '../../ui/murnAssets';
import { Bone, SkeletonGroup } from '../../ui/Skeleton';
import { colors } from '../../ui/theme';
import { UnderlineTabs } from '../../ui/UnderlineTabs';
import { GuildChatView } from '../chat/GuildChatView';
import { SignedIn } from '../SignedIn';
import { GuildInfo } from './GuildInfo';
import { GuildMembers } from './GuildMembers';
import type { GuildView } from './guildPage';
import { TransferGuild } from './TransferGuild';
import { type GuildPart, useGuildPage, useGuildTitle, usePageState } from './useGuildPage';

type Tab = { key: GuildView; label: string };
const MEMBER_TABS: readonly Tab[] = [
  { key: 'info', label: 'Info' },
  { key: 'chat', label: 'Chat' },
  { key: 'members', label: 'Members' },
];
const VISITOR_TABS: readonly Tab[] = [
  { key: 'activity', label: 'Activity' },
  { key: 'members', label: 'Members' },
];

/** Another guild starts with nothing of the one before. */
export function GuildPage() {
  const { id = 'generic_guild', member } = useLocalSearchParams<{ id?: string; member?: string }>();
  const view = member === '0' ? 'activity' : 'chat';
  return (
    <SignedIn>
      <OneGuild key={id} guildId={id} firstView={view} />
    </SignedIn>
  );
}

function OneGuild({ guildId, firstView }: { guildId: string; firstView: GuildView }) {
  const { page, isFocused, edit } = useGuildPage(guildId, firstView);
  const view = usePageState(page, 'view');
  const isWaiting = usePageState(page, 'waiting');
  const tabs = usePageState(page, 'role') ? MEMBER_TABS : VISITOR_TABS;
  return (
    <View style={styles.page}>
      <GuildBonusOnFocus reason="guild" guildId={guildId} />
      <AppTopBar
        title={useGuildTitle(page)}
        onBack={() => goBackOr('/')}
        action={murnAssets.seBell}
        actionLabel="Notifications"
        onAction={() => router.push('/notifications')}
      />
      {isWaiting ? (
        <Opening />
      ) : (
        <>
          <UnderlineTabs
            items={tabs}
            value={view}
            onChange={(key) => page.show(tabs.find((tab) => tab.key === key)?.key ?? view)}
            fill
          />
          <Shown page={page} view={view} isFocused={isFocused} onEdit={edit} />
        </>
      )}
      <TransferGuild page={page} />
    </View>
  );
}

type ShownProps = GuildPart & { view: GuildView; isFocused: boolean; onEdit: () => void };

function Shown({ page, view, isFocused, onEdit }: ShownProps) {
  if (view === 'chat') return <GuildChatView page={page} isFocused={isFocused} />;
  if (view === 'members') return <GuildMembers page={page} />;
  return <GuildInfo page={page} onEdit={onEdit} />;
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
