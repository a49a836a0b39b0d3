/*
 * Draws one outcome of a market as a row: the name and chance on one line, a bar below, then the
 * venues that match. When the caller passes onPress, a Yes and a No button stand beside the bar,
 * and a press hands the chosen side back to that caller. A placeholder with the same column and
 * track stands in during loading. Nothing here keeps state, so what is shown follows from the
 * props.
 */
import { StyleSheet, Text, View } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from '../ui/InteractionPressable';
import { Bone } from '../ui/Skeleton';
import { colors, textStyles } from '../ui/theme';
import { MatchedVenues } from './MatchedVenues';
import type { CardOutcome } from './types';

type Props = CardOutcome & { onPress?: (side: 'yes' | 'no') => void };

/** One outcome of a market: its name, its chance and a bar as long as that chance. */
export function OutcomeBar({ name, percent, fill, color, matches, onPress }: Props) {
  // A percent that is no number, such as the dash that activityEmbed passes for an unknown chance,
  // ends up as the dash without a percent sign.
  const share = typeof percent === 'number' ? `${percent}%` : '—';
  // The bar takes its length from fill, a fraction, and not from percent: 0.42 becomes a width of
  // 42%. Passing 42 by mistake would ask for 4200%.
  return (
    <View style={styles.row}>
      <View style={styles.column}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text style={styles.percent}>{share}</Text>
        </View>
        <View style={styles.track}>
          <View style={[styles.fill, { width: `${fill * 100}%`, backgroundColor: color }]} />
        </View>
        <MatchedVenues matches={matches} />
      </View>
      {onPress ? (
        <>
          <SideButton side="yes" onPress={onPress} />
          <SideButton side="no" onPress={onPress} />
        </>
      ) : null}
    </View>
  );
}

type SideButtonProps = { side: 'yes' | 'no'; onPress: (side: 'yes' | 'no') => void };

function SideButton({ side, onPress }: SideButtonProps) {
  const isYes = side === 'yes';
  // The button is 26 points tall, and the hitSlop of 9 above and below makes 44 points respond to
  // a touch.
  return (
    <InteractionPressable
      accessibilityRole="button"
      hitSlop={{ top: 9, bottom: 9 }}
      onPress={() => {
        haptics.selection();
        onPress(side);
      }}
      style={[styles.side, isYes ? styles.yes : styles.no]}
    >
      <Text style={[styles.sideLabel, isYes ? styles.yesLabel : styles.noLabel]}>
        {isYes ? 'Yes' : 'No'}
      </Text>
    </InteractionPressable>
  );
}

/** Stands in for a bar while its market loads. */
export function OutcomeBarBones({ index }: { index: number }) {
  // The fixed line height of 18 keeps the 10 point bones from making the row lower than a line of
  // text would.
  return (
    <View style={styles.column}>
      <View style={[styles.line, styles.boneLine]}>
        <Bone width={index === 0 ? '38%' : '30%'} height={10} />
        <Bone width={28} height={10} />
      </View>
      <View style={styles.track} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  column: { flex: 1, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  boneLine: { height: 18 },
  name: {
    flexShrink: 1,
    ...textStyles.caption,
    color: colors.black,
  },
  percent: {
    ...textStyles.captionStrong,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
  track: { height: 4, borderRadius: 999, backgroundColor: '#e5e5e5', overflow: 'hidden' },
  fill: { height: '100%', borderRadius: 999 },
  side: {
    width: 52.5,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0px 1px 2px rgba(29,41,61,0.08)',
  },
  yes: { backgroundColor: colors.green100 },
  no: { backgroundColor: colors.red100 },
  sideLabel: textStyles.captionStrong,
  yesLabel: { color: colors.greenText },
  noLabel: { color: colors.red500 },
});
