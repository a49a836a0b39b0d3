/*
 * Draws the top of the home screen: the balance over its art, a deposit button, a note on the
 * amount's age or failure, and a link to refresh when that may help. All of it comes from one
 * account balance. When the present total is missing, the last known one stands in, dimmed and
 * labelled. The header also adds its refresh to the shared pulls, so that a pull on the screen
 * reaches the balance.
 */
import { router } from 'expo-router';
import { memo, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { spendablePrice } from '../money/format';
import { FitText } from '../ui/FitText';
import { HEADER_ARTBOARD_WIDTH, HOME_HEADER_HEIGHT, HomeHeaderDecorations } from '../ui/HeaderArt';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { usePageWidth } from '../ui/pageWidth';
import { Bone, PulseWhile, SkeletonGroup } from '../ui/Skeleton';
import { colors, fonts, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { type AccountBalance, useAccountBalance } from '../wallet/useAccountBalance';
import type { Pulls } from './pulls';

/** The art leaves room for a status bar of this height. */
const ART_INSET = 59;
/**
 * The refresh link's own height: its margin of 4 and its minimum height of 24.
 */
const LINK_ROOM = 28;

const openDeposit = () => router.push({ pathname: '/setup', params: { view: 'funds' } });

/** What stands under the amount, and how old it is if it isn't of now. */
function noteOf({ totalUsd, lastKnown, aged, loading, error }: AccountBalance) {
  // The last known label counts only while that older amount is the one on show.
  const lastLabel = totalUsd === null ? lastKnown?.label : undefined;
  // An error from before isn't told while a new try is running.
  if (loading) return lastLabel ?? aged?.label;
  // The age of a remembered amount goes before the error, and the error before the age of a
  // present total. With no total, nothing remembered and no error, the balance is called
  // unavailable.
  return lastLabel ?? error ?? (totalUsd === null ? 'Balance unavailable' : aged?.label);
}

export const BalanceHeader = memo(function BalanceHeader({ pulls }: { pulls: Pulls }) {
  const width = usePageWidth();
  const { top } = useSafeAreaInsets();
  const balance = useAccountBalance();
  const { loading, error, totalUsd, pullRefresh, refreshFunds } = balance;
  // What `add` returns becomes the effect's cleanup, so it has to be what takes the pull out
  // again.
  useEffect(() => pulls.add(pullRefresh), [pulls, pullRefresh]);

  const note = noteOf(balance);
  // A total that is merely aged doesn't bring up the link; an error does, even with a total on
  // show.
  const offersRefresh = !loading && (error !== null || totalUsd === null);
  // The art grows with the page but never shrinks: a page 1.2 times the artboard's width gives 1.2
  // times the height, a narrower one the plain height.
  const art = Math.max(1, width / HEADER_ARTBOARD_WIDTH) * HOME_HEADER_HEIGHT;
  // Only the part of the status bar beyond the art's own room is added: an inset of 62 adds 3, one
  // of 47 adds nothing.
  const height = art + Math.max(0, top - ART_INSET) + (offersRefresh ? LINK_ROOM : 0);
  return (
    <View style={[styles.header, { height }]}>
      <HomeHeaderDecorations width={width} />
      <Text style={styles.label}>Your balance</Text>
      <View style={styles.line}>
        <Amount {...balance} />
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel="Deposit"
          hitSlop={4}
          onPress={withHaptic(openDeposit)}
          style={styles.deposit}
        >
          <Image source={murnAssets.murnCoin} contentFit="contain" style={styles.coin} />
          <Image source={murnAssets.homeCoinPlus} contentFit="contain" style={styles.plus} />
        </InteractionPressable>
      </View>
      {note ? <Text style={styles.note}>{note}</Text> : null}
      {offersRefresh ? (
        <InteractionPressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={withHaptic(refreshFunds)}
          style={styles.refresh}
        >
          <Text style={styles.refreshText}>Refresh balance</Text>
        </InteractionPressable>
      ) : null}
    </View>
  );
});

function Amount({ totalUsd, lastKnown, loading }: AccountBalance) {
  // Set only when there is no present total, and so also decides the dimmed colour and the spoken
  // label. A total of 0 is a real amount and is kept.
  const remembered = totalUsd === null ? lastKnown : null;
  const amount = totalUsd ?? remembered?.totalUsd ?? null;
  // The skeleton is for a first load with nothing to show. If loading has ended without an amount,
  // the null goes on to spendablePrice.
  if (amount === null && loading) {
    return (
      <SkeletonGroup label="Loading balance" fill={false}>
        <Bone width={150} height={36} />
      </SkeletonGroup>
    );
  }
  const text = spendablePrice(amount);
  // The dimmed colour can't be heard, so the label says that the amount is an old one and whether
  // it is being updated.
  const spoken = remembered
    ? `Last known balance ${text}. ${remembered.label}.${loading ? ' Updating.' : ''}`
    : text;
  // During a refresh the amount stays readable and only pulses.
  return (
    <PulseWhile active={loading} style={styles.amountBox}>
      <FitText
        accessibilityLabel={spoken}
        role="group"
        style={[styles.amount, remembered && styles.old]}
      >
        {text}
      </FitText>
    </PulseWhile>
  );
}

/**
 * The header's content hangs from its bottom edge, so extra height for a tall status bar opens up
 * above the text. The amount may shrink within its line, which leaves the deposit button its full
 * size beside a long figure.
 */
const styles = StyleSheet.create({
  header: { alignItems: 'center', justifyContent: 'flex-end', paddingBottom: 28 },
  label: { ...textStyles.subheading, color: colors.textMid },
  line: {
    minHeight: 52,
    maxWidth: '100%',
    paddingHorizontal: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  amountBox: { flexShrink: 1 },
  amount: {
    ...textStyles.hero,
    fontFamily: fonts.bold,
    fontSize: 40,
    lineHeight: 50,
    letterSpacing: -1.2,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
  old: { color: colors.textLow },
  deposit: { width: 40, height: 40 },
  coin: { width: 40, height: 40, transform: [{ rotate: '12deg' }] },
  plus: { position: 'absolute', right: -4, bottom: -2, width: 18, height: 18 },
  note: { ...textStyles.caption, color: colors.textMid, textAlign: 'center' },
  refresh: { marginTop: 4, minHeight: 24, justifyContent: 'center' },
  refreshText: {
    ...textStyles.captionStrong,
    color: colors.textHigh,
    textDecorationLine: 'underline',
  },
});
