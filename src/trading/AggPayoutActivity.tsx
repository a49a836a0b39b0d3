/*
 * Reads the payout activity and lists it: claims that are still pending in the open, the rest
 * folded under one row with a summary. The hook merges the reading, its failure and its busy state
 * into one object and adds a check for whether that object is still the latest. The panel takes
 * its rows from there, and every way into the redeem screen passes through openClaim, which makes
 * that check first.
 */
import { router, useIsFocused } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { activityDate } from '../markets/marketText';
import { payoutLabel } from '../money/format';
import { type AggRedemption, redemptionOutcome } from '../money/redemptions';
import { AlertText } from '../ui/AlertText';
import { InteractionPressable } from '../ui/InteractionPressable';
import { PillButton } from '../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { useReading } from '../ui/useReading';
import { withHaptic } from '../ui/withHaptic';
import { type PayoutActivity, payoutActivity, payoutStatus, payoutSummary } from './payoutActivity';

/**
 * Stands in until the first reading has a value, so the panel needs no separate case for
 * undefined.
 */
const NOTHING: PayoutActivity = { pending: null, redemptions: [], error: null };
/**
 * Takes the place of the whole reading, not just of its error: after a failure the rows and the
 * saved payout are gone as well, and the message stands alone.
 */
const FAILED: PayoutActivity = {
  ...NOTHING,
  error: 'Payout activity could not be loaded. Refresh to try again.',
};

/**
 * Gives what is to be shown together with isCurrent, which belongs to the render that it was
 * returned from.
 */
export function useAggPayoutActivity(showHistory: boolean) {
  const { value = NOTHING, error, busy, again } = useReading(payoutActivity, { showHistory });
  const isFocused = useIsFocused();
  // Built anew on each render, and isCurrent relies on that: it compares by identity, so a handler
  // left over from an earlier render finds another object and gives up. Memoizing this would let
  // old handlers pass for as long as the object stayed the same.
  const shown = { ...(error === undefined ? value : FAILED), loading: busy, refresh: again };
  const latest = useLatest(shown);
  /** Whether nothing newer is on the screen by now. */
  const isCurrent = () => isFocused && latest.current === shown;
  return { ...shown, isCurrent };
}

/** The payouts that were asked for, and a way to look after each. */
export function AggPayoutActivity({ showHistory }: { showHistory: boolean }) {
  const { pending, redemptions, loading, error, refresh, isCurrent } =
    useAggPayoutActivity(showHistory);
  const [open, setOpen] = useState(false);
  // Without an id the redeem screen opens with empty params. That is the case for a saved payout
  // that has no redemptionId yet.
  function openClaim(redemptionId?: string): void {
    if (!isCurrent()) return;
    router.push({ pathname: '/trade/redeem', params: redemptionId ? { redemptionId } : {} });
  }
  const isOpenClaim = (row: AggRedemption) => redemptionOutcome(row) === 'pending';
  // Recent means still pending, whatever the age: an old claim without an end stays here, and one
  // that was settled a minute ago counts as past.
  const recent = redemptions.filter(isOpenClaim);
  const past = redemptions.filter((row) => !isOpenClaim(row));
  // A first load draws nothing, not even the heading. An error alone is enough for the panel,
  // since its Refresh button is the way to try again.
  if (!pending && !error && redemptions.length === 0) return null;

  return (
    <View style={styles.panel}>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          Payouts
        </Text>
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel="Refresh payouts"
          disabled={loading}
          hitSlop={12}
          onPress={withHaptic(refresh)}
        >
          <Text style={styles.link}>{loading ? 'Refreshing…' : 'Refresh'}</Text>
        </InteractionPressable>
      </View>
      <AlertText text={error} style={styles.error} />
      {pending ? (
        <PillButton
          dark
          label="Check saved payout"
          onPress={() => openClaim(pending.redemptionId)}
          style={styles.check}
        />
      ) : null}
      {redemptions.length > 0 ? (
        <View>
          {recent.map((row, place) => (
            <Payout key={row.id} row={row} ruled={place > 0} onPress={openClaim} />
          ))}
          {past.length > 0 ? (
            <InteractionPressable
              accessibilityRole="button"
              accessibilityState={{ expanded: open }}
              onPress={withHaptic(() => setOpen(!open))}
              style={[styles.row, styles.fold, recent.length > 0 && styles.rule]}
            >
              <View style={styles.text}>
                <Text style={styles.status}>Past payouts</Text>
                <Text style={styles.detail}>{payoutSummary(past)}</Text>
              </View>
              <Text style={styles.link}>{open ? 'Hide' : 'Show'}</Text>
            </InteractionPressable>
          ) : null}
          {open
            ? past.map((row) => <Payout key={row.id} row={row} ruled onPress={openClaim} />)
            : null}
        </View>
      ) : null}
    </View>
  );
}

/**
 * The row calls onPress with its own id. With ruled it has a line above it: the first recent row
 * goes without, while past rows have one each because the fold row stands over them.
 */
type PayoutProps = { row: AggRedemption; ruled: boolean; onPress: (id: string) => void };

function Payout({ row, ruled, onPress }: PayoutProps) {
  const outcome = redemptionOutcome(row);
  // An amount is shown just for these two outcomes; for any other, the row names no sum that might
  // be taken for money received.
  const isPaid = outcome === 'confirmed' || outcome === 'partial';
  // The filter drops whatever is false or empty, so the separator never stands alone: a pending
  // row with a creation date shows the date and nothing else.
  const details = [
    isPaid && payoutLabel(row.snapshot?.totalPayoutRaw),
    row.createdAt && activityDate(row.createdAt),
  ].filter(Boolean);
  return (
    <InteractionPressable
      accessibilityRole="button"
      onPress={withHaptic(() => onPress(row.id))}
      style={[styles.row, ruled && styles.rule]}
    >
      <Text style={styles.status}>{payoutStatus(outcome)}</Text>
      {details.length > 0 ? <Text style={styles.detail}>{details.join(' · ')}</Text> : null}
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  panel: {
    ...CARD_SURFACE,
    gap: 12,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { ...textStyles.subheading, color: colors.textHigh },
  link: { ...textStyles.captionStrong, color: colors.textMid },
  error: { ...textStyles.caption, color: colors.red500 },
  check: { alignSelf: 'flex-start' },
  row: { minHeight: 52, justifyContent: 'center', gap: 2 },
  fold: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  text: { flex: 1, gap: 2 },
  rule: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.borderMid },
  status: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  detail: { ...textStyles.footnote, color: colors.textMid },
});
