/*
 * Draws one candidate as a radio button with avatar, name, role and, if known, the time of
 * joining. The row keeps no choice of its own: a press reports the user id, and the mark follows
 * the checked value passed in, so which row is chosen is the parent's to decide.
 */
import { StyleSheet, Text, View } from 'react-native';
import { BalloonAvatar } from '../../ui/BalloonAvatar';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, textStyles } from '../../ui/theme';
import { joinedLabel, type TransferCandidate } from './transferCandidates';

type Props = {
  candidate: TransferCandidate;
  checked: boolean;
  disabled: boolean;
  onChoose: (userId: string) => void;
};

export function CandidateRow({ candidate, checked, disabled, onChoose }: Props) {
  const { userId, name, role, joinedAt, avatarUrl } = candidate;
  // Any role other than 'admin' reads as Member.
  const place = role === 'admin' ? 'Admin' : 'Member';
  // Null for an empty date; the line then holds the role alone, without the dot.
  const joined = joinedLabel(joinedAt);
  return (
    <InteractionPressable
      accessibilityRole="radio"
      accessibilityLabel={`${name}, ${place}`}
      accessibilityState={{ checked, disabled }}
      feedback="opacity"
      disabled={disabled}
      onPress={() => onChoose(userId)}
      style={styles.row}
    >
      <BalloonAvatar size={36} photoUri={avatarUrl} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text style={styles.line}>{joined ? `${place} · ${joined}` : place}</Text>
      </View>
      <View style={[styles.mark, checked && styles.chosen]} />
    </InteractionPressable>
  );
}

/**
 * Being chosen only thickens the ring: 22 wide with a border of 7 on both sides leaves a white dot
 * of 8. The outer size stays the same, so nothing in the row moves.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    paddingHorizontal: 16,
    paddingVertical: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
  },
  texts: { flex: 1 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  line: { ...textStyles.caption, color: colors.textMid },
  mark: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    borderColor: colors.slate300,
    backgroundColor: colors.white,
  },
  chosen: { borderWidth: 7, borderColor: colors.primary },
});
