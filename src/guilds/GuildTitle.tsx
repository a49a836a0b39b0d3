/*
 * Sets the guild's picture, name, verified mark and member count in one row. The count goes to
 * `memberText` even while it is undefined, so the wording for an unknown count is decided there.
 */
import { StyleSheet, Text, View } from 'react-native';
import { GuildVerifiedMark } from '../people/guilds/GuildVerifiedMark';
import { memberText } from '../people/guilds/guildFigures';
import { colors, textStyles } from '../ui/theme';
import { PfpBalloon } from './PfpBalloon';

type Props = {
  guildId: string;
  name: string;
  avatarUrl?: string | null;
  /** Missing until it is known. */
  memberCount?: number;
};

/** A guild's picture beside its name and how many belong to it. */
export const GuildTitle = ({ guildId, name, avatarUrl, memberCount }: Props) => (
  <View style={styles.row}>
    <PfpBalloon size={48} uri={avatarUrl} />
    <View style={styles.texts}>
      <View style={styles.line}>
        <Text accessibilityRole="header" style={styles.name}>
          {name}
        </Text>
        <GuildVerifiedMark guildId={guildId} size={13} />
      </View>
      <Text style={styles.members}>{memberText(memberCount)}</Text>
    </View>
  </View>
);

/**
 * `flex: 1` on the row fills the width only inside a parent that is itself a row. The name may
 * shrink, so a long one wraps and leaves the mark its place.
 */
const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, ...textStyles.heading, color: colors.textHigh },
  members: { ...textStyles.caption, color: colors.textMid },
});
