import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sleep } from '../lib/abort';
import { getMe, getNotifications } from '../server/endpoints/accounts';
import { notificationTapped } from '../session/PushSession';
import { useSignedIn } from '../session/signedIn';
import { AppTopBar } from '../ui/AppTopBar';
import { Badge } from '../ui/Badge';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { goBack } from '../ui/goBack';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Notice } from '../ui/Notice';
import { ReadingView } from '../ui/ReadingView';
import { createReading } from '../ui/reading';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors, fonts, textStyles } from '../ui/theme';
import { UnderlineTabs } from '../ui/UnderlineTabs';
import { UserAvatar } from '../ui/UserAvatar';
import { useReading } from '../ui/useReading';
import { inboxDays, NOTIFICATION_FILTERS, type NotificationRow, notificationRows } from './inbox';
import { PushOffer } from './PushOffer';

const LONGEST_WAIT_MS = 10_000;

async function readInbox() {
  const { userId } = await getMe();
  return (await getNotifications(userId)).notifications;
}

async function giveUp(signal: AbortSignal): Promise<never> {
  await sleep(LONGEST_WAIT_MS, signal);
  throw new Error('The inbox timed out.');
}

const inbox = createReading('notifications', (_: 'newest', signal) =>
  Promise.race([readInbox(), giveUp(signal)]),
);
notificationTapped.add(() => void inbox.expire('newest'));

export function Notifications() {
  const { ready, identity } = useSignedIn();
  const [filter, setFilter] = useState('all');
  const reading = useReading(inbox, 'newest');
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.page}>
      <AppTopBar title="Notifications" onBack={goBack} />
      <UnderlineTabs items={NOTIFICATION_FILTERS} value={filter} onChange={setFilter} fill />
      {identity === null ? null : <PushOffer />}
      {ready && identity === null ? (
        <Notice
          fill
          title="Sign in to view notifications"
          text="Your notifications will appear here when you’re signed in."
        />
      ) : (
        <ReadingView
          fill
          reading={reading}
          skeleton={<NotificationsSkeleton />}
          failure="Could not load notifications"
          failureText="Please try again to check your inbox."
          spokenRetry="Retry loading notifications"
        >
          {(sent) => (
            <EdgeScrollView
              refreshing={reading.refreshing}
              onRefresh={reading.again}
              paddingBottom={bottom + 32}
              contentContainerStyle={styles.content}
            >
              <Days rows={notificationRows(sent)} filter={filter} />
            </EdgeScrollView>
          )}
        </ReadingView>
      )}
    </View>
  );
}

function Days({ rows, filter }: { rows: readonly NotificationRow[]; filter: string }) {
  const days = inboxDays(rows, filter);
  if (days.size === 0) return <EmptyState />;
  return [...days].map(([day, ofDay]) => (
    <View key={day}>
      <Text accessibilityRole="header" style={styles.day}>
        {day}
      </Text>
      {ofDay.map((row, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may say the same at the same minute
        <Row key={at} {...row} />
      ))}
    </View>
  ));
}

export const EmptyState = () => (
  <Notice
    fill
    title="No new notifications"
    text="Trades, follows and market updates will show up here."
  />
);

function Row({ title, body, category, age, unread }: NotificationRow) {
  return (
    <View style={[styles.row, unread && styles.unread]}>
      <View>
        <UserAvatar size={32} />
        {unread ? (
          <Image
            source={murnAssets.ntUnreadDot}
            accessible
            accessibilityLabel="Unread"
            style={styles.dot}
          />
        ) : null}
      </View>
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {body ? <Text style={styles.body}>{body}</Text> : null}
        <View style={styles.meta}>
          <Badge label={category} tone="sky" />
          <Text style={styles.age}>{age}</Text>
        </View>
      </View>
    </View>
  );
}

const BODIES = [160, 206, 152, 160, 140, 170];

export function NotificationsSkeleton() {
  return (
    <SkeletonGroup label="Loading notifications" style={styles.page}>
      <Bone width={74} height={13} style={styles.dayBone} />
      {BODIES.map((width, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never move
        <View key={at} style={styles.row}>
          <Bone width={32} height={32} radius={16} />
          <View style={[styles.texts, styles.bones]}>
            <Bone width={94} height={13} />
            <Bone width={width} height={13} />
            <View style={styles.meta}>
              <Bone width={49} height={20} radius={10} />
              <Bone width={46} height={10} />
            </View>
          </View>
        </View>
      ))}
    </SkeletonGroup>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { flexGrow: 1 },
  day: {
    paddingHorizontal: 16,
    paddingTop: 20,
    paddingBottom: 6,
    ...textStyles.captionStrong,
    color: colors.textMid,
  },
  dayBone: { marginHorizontal: 16, marginTop: 22, marginBottom: 9 },
  row: {
    paddingVertical: 12,
    paddingLeft: 13,
    paddingRight: 16,
    flexDirection: 'row',
    gap: 12,
    borderLeftWidth: 3,
    borderLeftColor: 'transparent',
  },
  unread: { borderLeftColor: colors.onBrand },
  dot: { position: 'absolute', top: -1, right: -1, width: 8, height: 8 },
  texts: { flex: 1 },
  bones: { gap: 8 },
  title: { ...textStyles.bodySmallStrong, fontFamily: fonts.semibold, color: colors.textHigh },
  body: { ...textStyles.bodySmall, color: colors.textMid },
  meta: { marginTop: 6, flexDirection: 'row', alignItems: 'center', gap: 8 },
  age: { ...textStyles.footnote, color: colors.textMid },
});
