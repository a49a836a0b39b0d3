/*
 * Draws grey shapes in the outline of a receipt: a card, two rows of label and value, and a pill
 * below. One pulse drives the opacity of both blocks, so they fade in step, and the shapes are
 * kept from screen readers.
 */
import type { ReactElement } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useSkeletonPulse } from '../ui/usePulse';

/** Stands where a receipt is on its way; `card` is drawn as it is. */
export function TradeReceiptSkeleton({ card }: { card?: ReactElement }) {
  const opacity = useSkeletonPulse();
  // A fragment, so that the card and the rows become direct children of the parent and take its
  // spacing. A given `card` doesn't pulse. The bar widths double as keys and must differ.
  return (
    <>
      {card ?? <Animated.View {...unspoken} style={[styles.card, { opacity }]} />}
      <Animated.View {...unspoken} style={[styles.rows, { opacity }]}>
        {(['30%', '42%'] as const).map((width) => (
          <View key={width} style={styles.row}>
            <View style={[styles.bar, { width }]} />
            <View style={[styles.bar, styles.value]} />
          </View>
        ))}
        <View style={styles.venue} />
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  card: { height: 112, borderRadius: 24, backgroundColor: colors.neutral },
  rows: { width: '100%', gap: 32 },
  row: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  bar: { height: 14, borderRadius: 7, backgroundColor: colors.disabled },
  value: { width: 56 },
  venue: { width: 132, height: 30, borderRadius: 15, backgroundColor: colors.neutral },
});
