import { router } from 'expo-router';
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { profileOpener } from '../people/feed/profileOpener';
import { useFollow } from '../people/useFollows';
import type { Person } from '../server/records/people';
import { InteractionPressable } from '../ui/InteractionPressable';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { withHaptic } from '../ui/withHaptic';
import { FollowPill } from './FollowPill';
import { followerNames } from './followers';

type Props = {
  person: Person;
  viewerId?: string;
  /** What the server said; left out while it is unknown. */
  follows?: boolean;
  readAt: number;
  onToggle: (person: Person, isFollowed: boolean) => void;
};

export const FollowerRow = memo(function FollowerRow(props: Props) {
  const { person, viewerId, follows, readAt, onToggle } = props;
  const { userId, avatarUrl } = person;
  const { name, second } = followerNames(person);
  const { confirmed, busy } = useFollow(userId, { follows: follows ?? false, readAt });
  const open = profileOpener(router, person, viewerId);
  return (
    <View style={styles.row}>
      <InteractionPressable
        accessibilityLabel={`Open ${name}'s profile`}
        feedback="opacity"
        disabled={!open}
        onPress={withHaptic(open)}
        style={styles.person}
      >
        <UserAvatar uri={avatarUrl} seed={userId} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {second ? (
            <Text numberOfLines={1} style={styles.second}>
              {second}
            </Text>
          ) : null}
        </View>
      </InteractionPressable>
      {follows === undefined || userId === viewerId ? null : (
        <FollowPill
          name={name}
          following={confirmed}
          busy={busy}
          onPress={() => onToggle(person, confirmed)}
        />
      )}
    </View>
  );
});

const NAMES = [62, 56, 84, 70, 48, 90, 66, 58];

export function FollowersSkeleton() {
  return (
    <SkeletonGroup label="Loading followers" fill={false}>
      {NAMES.map((width) => (
        <View key={width} style={[styles.row, styles.boneRow]}>
          <Bone width={40} height={40} radius={20} />
          <Bone width={width} height={14} />
        </View>
      ))}
    </SkeletonGroup>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 64,
    marginHorizontal: 12,
    marginBottom: 8,
    paddingRight: 12,
    borderRadius: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    backgroundColor: colors.white,
    ...CARD_SURFACE,
  },
  boneRow: { paddingHorizontal: 12, gap: 12 },
  person: { flex: 1, padding: 12, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  second: { ...textStyles.caption, color: colors.textMid },
});
