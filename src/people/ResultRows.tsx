/*
 * Shows a person or a guild as a row with picture, name, a line of detail, and a chevron if it
 * leads somewhere. PersonRow and GuildRow turn their record into the props of the shared Row, and
 * a press pushes the matching route.
 */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { ListedGuild } from '../server/records/guilds';
import type { Person } from '../server/records/people';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { withHaptic } from '../ui/withHaptic';
import { memberText } from './guilds/guildFigures';
import { nameOf } from './personName';

/**
 * Profiles are reached by handle, so a person without one gets a row with no press, chevron or
 * spoken label. The display name is a detail only beside a handle. Encoding keeps the handle a
 * single part of the path: 'a/b' becomes 'a%2Fb'.
 */
export function PersonRow(person: Person) {
  const { userId, handle, displayName, avatarUrl } = person;
  const name = nameOf(person, 'trader');
  return (
    <Row
      avatar={<UserAvatar uri={avatarUrl} seed={userId} />}
      name={name}
      spoken={`Open ${name}'s profile`}
      detail={(handle && displayName) || undefined}
      onPress={handle ? () => router.push(`/u/${encodeURIComponent(handle)}`) : undefined}
    />
  );
}

/**
 * Reached by id, so the row can always be pressed.
 */
export function GuildRow({ id, name, memberCount, avatarUrl }: ListedGuild) {
  return (
    <Row
      avatar={<UserAvatar uri={avatarUrl} seed={id} />}
      name={name}
      detail={memberText(memberCount)}
      onPress={() => router.push(`/guilds/${encodeURIComponent(id)}`)}
    />
  );
}

type RowProps = {
  avatar: ReactNode;
  name: string;
  spoken?: string;
  detail?: string;
  onPress?: () => void;
};

/**
 * The spoken label is used only along with onPress, as it announces what a press does.
 */
const Row = ({ avatar, name, spoken, detail, onPress }: RowProps) => (
  <InteractionPressable
    accessibilityLabel={onPress && spoken}
    feedback="opacity"
    onPress={withHaptic(onPress)}
    style={styles.row}
  >
    {avatar}
    <View style={styles.texts}>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {detail ? (
        <Text numberOfLines={1} style={styles.detail}>
          {detail}
        </Text>
      ) : null}
    </View>
    {onPress ? (
      <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textMid} />
    ) : null}
  </InteractionPressable>
);

const styles = StyleSheet.create({
  row: { minHeight: 56, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  detail: { ...textStyles.caption, color: colors.textMid },
});
