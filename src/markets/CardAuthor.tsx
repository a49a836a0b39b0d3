/*
 * Sets an avatar beside a column of text: the name with an optional rank on the first line,
 * optional stats on the second.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, fonts } from '../ui/theme';
import { RankChip } from './RankChip';
import { UserAvatar } from './UserAvatar';

/**
 * An empty rank or stats counts as a missing one, so no blank chip or line takes up room.
 */
type Props = { name: string; avatarUri?: string; rank?: string; stats?: string };

/** Who wrote a note or a comment; keeps clear of the control at the card's corner. */
export function CardAuthor({ name, avatarUri, rank, stats }: Props) {
  return (
    <View style={styles.row}>
      <UserAvatar uri={avatarUri} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {rank ? <RankChip label={rank} /> : null}
        </View>
        {stats ? (
          <Text numberOfLines={1} style={styles.stats}>
            {stats}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/**
 * The text column takes the width the avatar leaves, and within its first line the name may
 * shrink. A long name is therefore cut short with an ellipsis instead of pushing the rank out of
 * the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: {
    flexShrink: 1,
    fontFamily: fonts.semibold,
    fontSize: 15,
    lineHeight: 22,
    letterSpacing: -0.15,
    color: colors.textHigh,
  },
  stats: { fontFamily: fonts.regular, fontSize: 13, lineHeight: 18, color: colors.textMid },
});
