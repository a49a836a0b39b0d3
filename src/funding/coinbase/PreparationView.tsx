/*
 * Shows a spinner while the checkout is prepared, or the failure with a button to try again. The
 * button counts down the deposit's retry pause, which is read anew at each render and is not part
 * of the state.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Callout } from '../../ui/Callout';
import { Cta } from '../../ui/Cta';
import { Spinner } from '../../ui/Spinner';
import { colors, textStyles } from '../../ui/theme';
import type { CoinbaseDeposit } from './coinbaseDeposit';

type Props = {
  deposit: CoinbaseDeposit;
  state: ReturnType<CoinbaseDeposit['get']>;
  onBack: () => void;
};

export function PreparationView({ deposit, state, onBack }: Props) {
  const { failure, preparing, actions } = state;
  // The deposit refuses a retry during the same wait, so the disabled button and the refusal
  // agree.
  const seconds = useSecondsLeft(deposit.retryWaitMs);
  return (
    <>
      <View style={styles.middle}>
        {failure ? (
          <Callout tone="problem" text={failure} />
        ) : (
          <>
            <Spinner color={colors.textMid} />
            <Text style={styles.text}>Preparing your secure checkout…</Text>
          </>
        )}
      </View>
      <View>
        {failure ? (
          <Cta
            label={seconds > 0 ? `Try again in ${seconds}s` : 'Try again'}
            disabled={preparing || seconds > 0}
            onPress={() => deposit.retry(actions)}
          />
        ) : null}
        <Cta ghost label="Back" onPress={onBack} />
      </View>
    </>
  );
}

/** Whole seconds, counted down once a second. */
function useSecondsLeft(readMs: () => number): number {
  // Rounded up, so 400 ms still reads as 1 and zero appears only when the wait is over.
  const left = () => Math.ceil(readMs() / 1000);
  // The count itself is unused; raising it forces a render that reads the clock again.
  const [, redraw] = useState(0);
  const isWaiting = left() > 0;
  // Depends on whether there is a wait, not on the seconds, so one interval lasts through it and
  // is cleared at zero.
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => redraw((count) => count + 1), 1000);
    return () => clearInterval(timer);
  }, [isWaiting]);
  return left();
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
  text: { ...textStyles.body, color: colors.textMid },
});
