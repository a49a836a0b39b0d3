/*
 * Shows an author's avatar, name, rank and a line of stats, and opens the profile if a handler is
 * given. The same content goes into a plain view or a pressable one, so both look alike.
 */
import { StyleSheet, Text, View } from 'react-native';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { withHaptic } from '../ui/withHaptic';
import { RankChip } from './RankChip';

/**
 * An empty rank or stats counts as none: the chip or the second line is then left out.
 */
type Props = {
  name: string;
  avatarUri?: string;
  rank?: string;
  stats?: string;
  /** Opens the author's profile. */
  onOpen?: () => void;
};

/** Who wrote a note or a comment; keeps clear of the control at the card's corner. */
export function CardAuthor({ name, avatarUri, rank, stats, onOpen }: Props) {
  const content = (
    <>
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
    </>
  );
  // A press that opens nobody belongs to the card.
  if (!onOpen) return <View style={styles.row}>{content}</View>;
  return (
    <InteractionPressable
      accessibilityLabel={`Open ${name}'s profile`}
      feedback="opacity"
      onPress={withHaptic(onOpen)}
      style={styles.row}
    >
      {content}
    </InteractionPressable>
  );
}

/**
 * The column of texts takes the width beside the avatar, which gives a long name its limit. Only
 * the name may shrink, so it is cut short while the rank chip keeps its full width.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: {
    flexShrink: 1,
    ...textStyles.bodyStrong,
    color: colors.textHigh,
  },
  stats: { ...textStyles.caption, color: colors.textMid },
});
