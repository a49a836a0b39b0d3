/*
 * Offers a button that activates trading on an account, with a note on what that does. Whether it
 * shows, and whether activation is under way, comes from the trading state of the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { AggTradingState } from '../trading/useAggTrading';
import { colors, textStyles } from '../ui/theme';
import { TextButton } from './TextButton';

/**
 * Narrowed to three members, so a caller may pass its whole trading state or just these.
 */
type Props = { trading: Pick<AggTradingState, 'canVerify' | 'verifying' | 'verify'> };

/** For an account whose balance is there, but not yet activated for trading. */
export function VerifyTrading({ trading: { canVerify, verifying, verify } }: Props) {
  // Callers can mount this unconditionally: with nothing to verify it adds no view.
  if (!canVerify) return null;
  return (
    <View style={styles.block}>
      <TextButton
        label={verifying ? 'Activating trading…' : 'Verify and activate trading'}
        disabled={verifying}
        onPress={verify}
      />
      <Text style={styles.note}>
        Checks your existing balance and activates your trading account. It does not transfer money.
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: 4 },
  note: { ...textStyles.footnote, color: colors.textMid },
});
