/*
 * Shows a guild's members as a ranked list that can be switched between metrics. Rows are built
 * from the member list and the leaderboard together, then filtered by whom the viewer has blocked.
 * Each row may offer a Manage button, which puts a dialog model into state held here, and one
 * dialog beside the scroll view shows whatever that state holds. Loading, failure and an empty
 * guild each have their own display.
 */
import { router } from 'expo-router';
import { useMemo, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { figureLine } from '../../lib/figureLine';
import { profileOpener } from '../../people/feed/profileOpener';
import { personTarget, useModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import { LeaderCard, LeaderCardSkeleton } from '../../people/ranking/LeaderCard';
import { rewardTierBadge } from '../../people/rewardTier';
import { ActionDialog, type ActionDialogModel } from '../../ui/ActionDialog';
import { EdgeScrollView } from '../../ui/EdgeScrollView';
import { NearRows } from '../../ui/NearRows';
import { Notice } from '../../ui/Notice';
import { SegmentedPill } from '../../ui/SegmentedPill';
import { Problem } from '../Problem';
import { memberPnl } from '../people';
import { manageDialog } from './manageDialogs';
import {
  canManageMember,
  MEMBER_METRICS,
  type MemberRow,
  memberLine,
  memberRows,
} from './memberRows';
import type { GuildPart } from './useGuildPage';

const GAP = 8;

export function GuildMembers({ page }: GuildPart) {
  const { bottom } = useSafeAreaInsets();
  // One dialog serves the whole list; null means closed. Rows fill it through onManage.
  const [dialog, setDialog] = useState<ActionDialogModel | null>(null);
  const { members, membersFailed, leaderboard, manageError, refreshing, refresh } = page;
  const { metric, setMetric, viewerId, role } = page;
  const { isBlocked } = useModerationSlot();
  // The initializer function makes one Animated.Value for the life of the component. The scroll
  // view and NearRows are given the same one, which is how the rows follow the scrolling.
  const [scrollY] = useState(() => new Animated.Value(0));
  // A blocked person disappears from the list unless the viewer can manage them; hiding those too
  // would take away the only Manage button this list has for them. The viewer's id and role are
  // dependencies because that exception rests on them.
  const rows = useMemo(
    () =>
      memberRows(members, leaderboard, metric).filter(
        (row) => !isBlocked(row.userId) || canManageMember(row, { viewerId, role }),
      ),
    [members, leaderboard, metric, isBlocked, viewerId, role],
  );
  // NearRows is keyed by metric, so switching the metric mounts it afresh instead of reusing what
  // it held for the other order. The skeleton needs members to be missing without a failure: a
  // failed read shows the Problem text, and a loaded but empty list shows the notice.
  return (
    <>
      <EdgeScrollView
        refreshing={refreshing}
        onRefresh={refresh}
        paddingBottom={bottom + 24}
        scrollY={scrollY}
        contentContainerStyle={styles.content}
      >
        <SegmentedPill items={MEMBER_METRICS} value={metric} onChange={setMetric} fill />
        <Problem text={manageError} />
        <Problem text={membersFailed ? 'The member list could not load. Pull to refresh.' : null} />
        <View style={styles.rows}>
          <NearRows
            key={metric}
            items={rows}
            keyOf={({ userId }) => userId}
            renderRow={(row) => <Member page={page} row={row} onManage={setDialog} />}
            gap={GAP}
            scrollY={scrollY}
          />
          {rows.length === 0 && !members && !membersFailed ? <LeaderCardSkeleton /> : null}
        </View>
        {members?.length === 0 ? (
          <Notice title="No members yet" text="Members appear here once they join." />
        ) : null}
      </EdgeScrollView>
      <ActionDialog dialog={dialog} onClose={() => setDialog(null)} />
    </>
  );
}

type MemberProps = GuildPart & { row: MemberRow; onManage: (dialog: ActionDialogModel) => void };

/**
 * Profile and stats may both be missing from a row. Without stats the badge and amount are left
 * out, so an unknown result isn't shown as a zero.
 */
function Member({ page, row, onManage }: MemberProps) {
  const { viewerId, role: viewerRole } = page;
  const { userId, role, profile, stats, rank } = row;
  const isViewer = userId === viewerId;
  // Whoever manages somebody still does after blocking them.
  const isBlocked = useModerationSlot().isBlocked(userId);
  const name = nameOf(profile, 'member');
  // Uses the real name even on the viewer's own row, where the card itself says "You".
  const member = { userId, name, isAdmin: role === 'admin' };
  return (
    <LeaderCard
      name={isViewer ? 'You' : name}
      rank={rank}
      badge={stats ? rewardTierBadge(stats) : undefined}
      amount={stats ? memberPnl(stats.totalPnlUsd) : undefined}
      sub={figureLine(`${isBlocked ? 'Blocked · ' : ''}${memberLine(row)}`)}
      avatarUri={profile?.avatarUrl}
      onPress={profileOpener(router, { userId, handle: profile?.handle }, viewerId)}
      moderation={isBlocked ? undefined : personTarget(userId, profile)}
      action={
        canManageMember(row, { viewerId, role: viewerRole })
          ? {
              label: 'Manage',
              accessibilityLabel: `Manage ${name}`,
              // The dialog builder gets onManage as well, so an action in one dialog can put the
              // next one in its place through the same state.
              onPress: () => onManage(manageDialog(page, member, onManage)),
            }
          : undefined
      }
    />
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 12, paddingTop: 12, gap: 12 },
  rows: { gap: GAP },
});
