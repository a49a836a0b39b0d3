import { useLocalSearchParams } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { following } from '../people/following';
import { useModerationSlot } from '../people/moderationSlot';
import { useViewerId } from '../people/ownAccount';
import { follows } from '../people/useFollows';
import { isGone } from '../server/apiError';
import type { Person } from '../server/records/people';
import { AlertText } from '../ui/AlertText';
import { goBackOr } from '../ui/goBack';
import { Notice } from '../ui/Notice';
import { SkyListPage } from '../ui/SkyListPage';
import { TabBar, useTabBarClearance } from '../ui/TabBar';
import { colors, textStyles } from '../ui/theme';
import { useReading } from '../ui/useReading';
import { FollowerRow, FollowersSkeleton } from './FollowerRow';
import { followerNames, followersReading } from './followers';

export function FollowersScreen() {
  const { handle = '' } = useLocalSearchParams<{ handle: string }>();
  const reading = useReading(followersReading, handle);
  const { error, refreshing, again } = reading;
  const snapshot = isGone(error) ? undefined : reading.value;
  const { isBlocked } = useModerationSlot();
  const [refusal, setRefusal] = useState<string | null>(null);
  const refresh = useCallback(() => {
    again();
    void following.expire();
  }, [again]);

  const viewerId = useViewerId();
  const { value: followed, readAt } = useReading(following, viewerId);
  const toggle = useCallback(
    async (person: Person, isFollowed: boolean) => {
      if (!viewerId) return;
      setRefusal(null);
      const served = { follows: isFollowed, readAt };
      if (!(await follows.toggle(viewerId, person.userId, served))) return;
      const verb = isFollowed ? 'unfollow' : 'follow';
      setRefusal(`Could not ${verb} ${followerNames(person).name}. Please try again.`);
      refresh();
    },
    [viewerId, readAt, refresh],
  );

  const alerts = [
    refusal,
    error && snapshot ? 'Followers could not be refreshed. Pull down to try again.' : null,
  ].filter((text) => text !== null);
  return (
    <View style={styles.page}>
      <SkyListPage
        title="Followers"
        onBack={() => goBackOr(`/u/${encodeURIComponent(handle)}`)}
        refreshing={refreshing}
        onRefresh={refresh}
        head={
          <View style={styles.head}>
            {alerts.map((text) => (
              <AlertText key={text} text={text} style={styles.alert} />
            ))}
          </View>
        }
        data={snapshot?.followers.filter(({ userId }) => !isBlocked(userId)) ?? []}
        keyExtractor={({ userId }) => userId}
        renderItem={({ item: person }) => (
          <FollowerRow
            person={person}
            viewerId={viewerId ?? undefined}
            follows={followed?.has(person.userId)}
            readAt={readAt}
            onToggle={toggle}
          />
        )}
        empty={<Nobody isRead={snapshot !== undefined} error={error} again={again} />}
        footer={
          snapshot?.hasMore ? <Text style={styles.more}>Showing the newest followers.</Text> : null
        }
        paddingBottom={useTabBarClearance()}
      />
      <TabBar />
    </View>
  );
}

type NobodyProps = { isRead: boolean; error: unknown; again: () => void };

function Nobody({ isRead, error, again }: NobodyProps) {
  const style = styles.notice;
  if (isGone(error)) {
    return <Notice title="This profile's followers aren't available." style={style} />;
  }
  if (isRead) return <Notice title="No followers yet." style={style} />;
  if (error === undefined) return <FollowersSkeleton />;
  const action = { label: 'Try again', onPress: again };
  return <Notice title="Followers could not be loaded." action={action} urgent style={style} />;
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  head: { paddingBottom: 12, gap: 8 },
  alert: { paddingHorizontal: 16, ...textStyles.bodySmallStrong, color: colors.redText },
  notice: { marginHorizontal: 12 },
  more: { padding: 16, ...textStyles.footnote, textAlign: 'center', color: colors.textMid },
});
