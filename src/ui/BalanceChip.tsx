import { StyleSheet, Text, View } from 'react-native';
import { groupedAmount } from '../money/format';
import { floorCents } from '../money/tradeAmounts';
import { useAccountBalance } from '../wallet/useAccountBalance';
import { Image } from './Image';
import { murnAssets } from './murnAssets';
import { colors, ONE_LINE_GROWTH, textStyles } from './theme';

export type LiveBalance = {
  /** The amount to show, or a dash when none is known. */
  text: string;
  /** Spoken instead of the amount when it is the last-known balance. */
  stale: string | null;
  /** Spoken instead of the amount when it is a live reading that has aged. */
  aged: string | null;
};

export function useLiveBalance(): LiveBalance {
  const { totalUsd, lastKnown, aged, loading } = useAccountBalance();
  const remembered = totalUsd === null ? lastKnown : null;
  const amount = totalUsd ?? remembered?.totalUsd ?? null;
  const text = amount === null ? '—' : groupedAmount(floorCents(amount));
  if (remembered) {
    const updating = loading ? ' Updating.' : '';
    const stale = `Last known balance ${text}. ${remembered.label}.${updating}`;
    return { text, stale, aged: null };
  }
  return { text, stale: null, aged: aged && `Balance ${text}. ${aged.label}.` };
}

/** Reads the balance also while hidden, so that it is fresh when it appears. */
export function BalanceChip({ hidden = false }: { hidden?: boolean }) {
  const { text, stale, aged } = useLiveBalance();
  if (hidden) return null;
  const label = stale ?? aged;
  return (
    <View
      accessible
      accessibilityLabel={label ?? `Balance ${text}`}
      role="group"
      style={styles.chip}
    >
      <View style={styles.coin}>
        <Image source={murnAssets.seUsdcOuter} contentFit="fill" style={styles.coinOuter} />
        <Image source={murnAssets.seUsdcInner} contentFit="fill" style={styles.coinInner} />
      </View>
      <Text
        maxFontSizeMultiplier={ONE_LINE_GROWTH}
        style={[styles.amount, label !== null && styles.old]}
      >
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  chip: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  coin: { width: 18, height: 18, borderRadius: 9, backgroundColor: '#2775ca' },
  coinOuter: { position: 'absolute', left: 6.45, top: 4.58, width: 5.03, height: 9.04 },
  coinInner: { position: 'absolute', left: 2.23, top: 2.62, width: 13.54, height: 12.97 },
  amount: {
    ...textStyles.button,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
  old: { color: colors.textLow },
});
