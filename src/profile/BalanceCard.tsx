/*
 * Shows the live balance in dollars with buttons that lead to depositing and withdrawing. The card
 * keeps no state: the figure and the remarks on its age come from useLiveBalance.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useLiveBalance } from '../ui/BalanceChip';
import { FitText } from '../ui/FitText';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';

/**
 * Depositing has no route of its own here: it opens the setup route with its view parameter set to
 * funds.
 */
const deposit = () => router.push({ pathname: '/setup', params: { view: 'funds' } });
const withdraw = () => router.push('/withdraw');

export function BalanceCard() {
  // The spoken label takes stale first, then aged, then the amount. Only stale also greys the
  // figure, so an aged balance looks the same as a fresh one.
  const { text, stale, aged } = useLiveBalance();
  // A lone dash passes through without a dollar sign; a text of 12.50 becomes $12.50.
  const amount = text === '—' ? text : `$${text}`;
  return (
    <View style={styles.card}>
      <View style={styles.texts}>
        <Text style={styles.label}>Balance</Text>
        <FitText
          testID="profile-balance"
          accessibilityLabel={stale ?? aged ?? amount}
          role="group"
          style={[styles.amount, stale !== null && styles.old]}
        >
          {amount}
        </FitText>
      </View>
      <View style={styles.actions}>
        <PillButton
          label="Deposit"
          icon={murnAssets.prDeposit}
          dark
          onPress={deposit}
          style={styles.action}
        />
        <PillButton
          label="Withdraw"
          icon={murnAssets.prWithdraw}
          onPress={withdraw}
          style={styles.action}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 14,
    borderRadius: 28,
    backgroundColor: colors.white,
  },
  texts: { gap: 2 },
  actions: { flexDirection: 'row', gap: 8 },
  action: { flex: 1, minHeight: 44, borderRadius: 22 },
  label: { ...textStyles.caption, color: colors.textMid },
  amount: { ...textStyles.hero, fontVariant: ['tabular-nums'], color: colors.textHigh },
  old: { color: colors.textLow },
});
