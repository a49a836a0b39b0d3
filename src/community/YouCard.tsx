/*
 * Draws the viewer's card: avatar with rank, name, a line of text, an amount, and a strip along
 * the bottom to press. The strip shares by default and runs `action` instead if one is given;
 * UserBoard uses the first for a ranked viewer and the second for the offer to join. The card
 * keeps no state, so the caller has to say when the action is busy.
 */
import { StyleSheet, Text, View } from 'react-native';
import { RankBadge } from '../people/ranking/RankBadge';
import { BalloonAvatar } from '../ui/BalloonAvatar';
import { Icon, type Picture } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

type Props = {
  /**
   * Left out for someone without a place, and no badge is drawn then.
   */
  rank?: number;
  name: string;
  sub: string;
  /**
   * Text that is already formatted. A leading "-" turns it red, and a missing or empty one draws
   * nothing.
   */
  amount?: string;
  avatarUri?: string | null;
  avatarArt?: Picture;
  /**
   * Used only if there is no `action`.
   */
  onShare?: () => void;
  /** Stands in place of "Share". */
  action?: { label: string; onPress: () => void; busy: boolean };
};

/** The viewer's own standing. */
export function YouCard(props: Props) {
  const { rank, name, sub, amount, avatarUri, avatarArt, onShare, action } = props;
  // The busy label is fixed, whatever `action.label` says, so an action given here is expected to
  // be a join.
  const actionLabel = action?.busy ? 'Joining…' : action?.label;
  // While the action is busy the strip has no press handler, so a second tap can't start it again.
  // It is dimmed and reported to screen readers as busy.
  return (
    <View style={styles.card}>
      <View style={styles.row}>
        <View style={styles.avatar}>
          <BalloonAvatar size={48} art={avatarArt} photoUri={avatarUri} />
          {typeof rank === 'number' ? (
            <RankBadge n={rank} tone="slate" ring={colors.white} style={styles.rank} />
          ) : null}
        </View>
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text style={styles.sub}>{sub}</Text>
        </View>
        {amount ? (
          <Text style={[styles.amount, amount.startsWith('-') && styles.loss]}>{amount}</Text>
        ) : null}
      </View>
      {action ? (
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel={actionLabel}
          accessibilityState={{ busy: action.busy }}
          hitSlop={6}
          onPress={action.busy ? undefined : withHaptic(action.onPress)}
          style={[styles.strip, styles.join, action.busy && styles.busy]}
        >
          <Text style={[styles.label, styles.joinLabel]}>{actionLabel}</Text>
        </InteractionPressable>
      ) : (
        <InteractionPressable
          accessibilityRole="button"
          hitSlop={6}
          onPress={withHaptic(onShare)}
          style={styles.strip}
        >
          <Icon source={murnAssets.co2Share} size={16} color={colors.textHigh} />
          <Text style={styles.label}>Share</Text>
        </InteractionPressable>
      )}
    </View>
  );
}

/**
 * Some numbers depend on each other. The strip's lower corners are 18 because the card's radius of
 * 24 less its padding of 6 leaves that, which keeps the curves parallel. The avatar box is 58
 * wide, 10 of padding and 48 of picture, so a badge at left 0 sticks out over the picture's edge.
 * The strip's height of 32 and a hitSlop of 6 above and below make 44 to press.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    alignSelf: 'stretch',
    padding: 6,
    borderRadius: 24,
    gap: 10,
    backgroundColor: colors.white,
  },
  row: { paddingTop: 8, paddingRight: 10, flexDirection: 'row', alignItems: 'center', gap: 12 },
  avatar: { width: 58, height: 48, paddingLeft: 10 },
  rank: { top: -2, left: 0 },
  texts: { flex: 1 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  sub: { ...textStyles.caption, color: colors.textMid },
  amount: {
    ...textStyles.subheading,
    fontVariant: ['tabular-nums'],
    color: colors.green,
  },
  loss: { color: colors.redText },
  strip: {
    minHeight: 32,
    borderTopLeftRadius: 4,
    borderTopRightRadius: 4,
    borderBottomLeftRadius: 18,
    borderBottomRightRadius: 18,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    backgroundColor: colors.neutral,
  },
  join: { backgroundColor: colors.brand },
  busy: { opacity: 0.6 },
  label: { ...textStyles.button, color: colors.textHigh },
  joinLabel: { fontFamily: fonts.semibold, color: colors.onBrand },
});
