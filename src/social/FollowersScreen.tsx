import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { usePushSession } from '../push/session';
import * as accounts from '../server/endpoints/accounts';
import { goBackOr } from '../ui/goBack';
import { Notice } from '../ui/Notice';
import { SkyListPage } from '../ui/SkyListPage';
import { TabBar, useTabBarClearance } from '../ui/TabBar';
import { colors, textStyles } from '../ui/theme';
import { usePull } from '../ui/usePull';
import { FollowerRow, FollowersSkeleton } from './FollowerRow';
import { followersKey } from './followersCache';
import { createFollowersPage, type FollowersPage } from './followersPage';
import { useViewerKey } from './useViewerKey';

export function FollowersScreen() {
  const { handle = '' } = useLocalSearchParams<{ handle: string }>();
  const { identity } = usePushSession().auth;
  const key = useViewerKey(handle);
  return (
    <View style={styles.page}>
      {key ? (
        <Followers key={key} handle={handle} cacheKey={followersKey(identity ?? '', handle)} />
      ) : null}
      <TabBar />
    </View>
  );
}

type Props = { handle: string; cacheKey: string };

function Followers({ handle, cacheKey }: Props) {
  const [page] = useState(() => createFollowersPage(accounts, handle, cacheKey));
  useEffect(() => page.open(), [page]);
  const { snapshot, error, busy, message } = useSyncExternalStore(
    page.subscribe,
    page.state,
    page.state,
  );
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) void page.read();
  }, [page, isFocused]);
  const pull = usePull(page.read);

  const alerts = [
    message,
    error === 'failed' && snapshot
      ? 'Followers could not be refreshed. Pull down to try again.'
      : null,
  ].filter((text) => text !== null);
  return (
    <SkyListPage
      title="Followers"
      onBack={() => goBackOr(`/u/${encodeURIComponent(handle)}`)}
      {...pull}
      head={
        <View style={styles.head}>
          {alerts.map((text) => (
            <Text key={text} accessibilityRole="alert" style={styles.alert}>
              {text}
            </Text>
          ))}
        </View>
      }
      data={snapshot?.followers ?? []}
      keyExtractor={({ userId }) => userId}
      renderItem={({ item: person }) => (
        <FollowerRow
          person={person}
          viewerId={snapshot?.viewerId}
          following={snapshot?.following?.has(person.userId)}
          busy={busy.has(person.userId)}
          onToggle={page.toggle}
        />
      )}
      empty={
        pull.refreshing ? null : <Nobody page={page} error={error} isRead={snapshot !== null} />
      }
      footer={
        snapshot?.hasMore ? <Text style={styles.more}>Showing the newest followers.</Text> : null
      }
      paddingBottom={useTabBarClearance()}
    />
  );
}

type NobodyProps = {
  page: FollowersPage;
  error: 'unavailable' | 'failed' | null;
  isRead: boolean;
};

function Nobody({ page, error, isRead }: NobodyProps) {
  const style = styles.notice;
  if (error === 'unavailable') {
    return <Notice title="This profile's followers aren't available." style={style} />;
  }
  if (isRead) return <Notice title="No followers yet." style={style} />;
  if (error === null) return <FollowersSkeleton />;
  const action = { label: 'Try again', onPress: page.retry };
  return <Notice title="Followers could not be loaded." action={action} urgent style={style} />;
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  head: { paddingBottom: 12, gap: 8 },
  alert: { paddingHorizontal: 16, ...textStyles.bodySmallStrong, color: colors.redText },
  notice: { marginHorizontal: 12 },
  more: { padding: 16, ...textStyles.footnote, textAlign: 'center', color: colors.textMid },
});
