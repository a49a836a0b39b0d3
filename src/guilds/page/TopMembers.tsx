/*
 * Shows up to three people from the top of the leaderboard side by side, each opening a profile
 * when pressed. It doesn't sort: the order of the entries it receives is taken as the ranking.
 * With no leaderboard, or nobody left to show, the whole section is absent.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { profileOpener } from '../../people/feed/profileOpener';
import { useModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import type { GuildLeaderboardEntry } from '../../server/records/guilds';
import { BalloonAvatar } from '../../ui/BalloonAvatar';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, textStyles } from '../../ui/theme';
import { memberPnl, profileLabel } from '../people';
import { Section } from './Section';
import type { GuildPart } from './useGuildPage';

export function TopMembers({ page: { leaderboard, viewerId } }: GuildPart) {
  const { isBlocked } = useModerationSlot();
  // Blocked people are removed before the cut, so the next in line moves up. With A, B, C and D
  // where B is blocked, this gives A, C and D; cutting first would leave only A and C.
  const shown = leaderboard?.filter(({ userId }) => !isBlocked(userId)).slice(0, 3);
  if (!shown?.length) return null;
  return (
    <Section title="Top members">
      <View style={styles.row}>
        {shown.map((entry) => (
          <TopMember key={entry.userId} entry={entry} viewerId={viewerId} />
        ))}
      </View>
    </Section>
  );
}

type Props = { entry: GuildLeaderboardEntry; viewerId: string | null };

function TopMember({ entry: { userId, profile, totalPnlUsd }, viewerId }: Props) {
  // Changes only the visible name. The spoken label gets the viewer's id and works out its own
  // wording.
  const isViewer = userId === viewerId;
  const name = nameOf(profile, 'member');
  // May be missing, in which case the tile is still drawn but can't be pressed.
  const open = profileOpener(router, { userId, handle: profile?.handle }, viewerId);
  // The amount is green by default and turns red only below zero, so a result of exactly 0 is
  // green.
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={profileLabel(userId, name, viewerId)}
      feedback="opacity"
      disabled={!open}
      onPress={open}
      style={styles.member}
    >
      <BalloonAvatar size={64} photoUri={profile?.avatarUrl} />
      <Text numberOfLines={1} style={styles.name}>
        {isViewer ? 'You' : name}
      </Text>
      <Text style={[styles.amount, totalPnlUsd < 0 && styles.loss]}>{memberPnl(totalPnlUsd)}</Text>
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  member: { flex: 1, paddingTop: 12, alignItems: 'center', gap: 4 },
  name: { marginTop: 10, maxWidth: '100%', ...textStyles.bodySmallStrong, color: colors.textHigh },
  amount: { ...textStyles.captionStrong, fontVariant: ['tabular-nums'], color: colors.greenText },
  loss: { color: colors.redText },
});
