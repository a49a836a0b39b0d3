/*
 * Shows how a Coinbase checkout stands and offers the steps open to it. The standing decides which
 * buttons appear, statusTexts supplies the words, and each press goes to a method of the deposit.
 * Most of those methods get the actions taken from the deposit's state, while Check status and
 * Done need none.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayMoney } from '../../money/format';
import { Cta } from '../../ui/Cta';
import type { OrbTone } from '../../ui/steps/Orb';
import { colors, textStyles } from '../../ui/theme';
import { StateHeading } from '../StateHeading';
import { type CheckoutStanding, type CoinbaseCheckout, statusTexts } from './coinbaseCheckout';
import type { CoinbaseDeposit } from './coinbaseDeposit';
import type { CoinbaseSessionState } from './coinbaseSession';

export type CheckoutProps = {
  checkout: CoinbaseCheckout;
  standing: CheckoutStanding;
  deposit: CoinbaseDeposit;
  state: ReturnType<CoinbaseDeposit['get']>;
  onDone: () => void;
};

/**
 * Partial on purpose: a session state without an entry here is shown with the 'unsure' tone.
 */
const TONES: Partial<Record<CoinbaseSessionState, OrbTone>> = {
  processing: 'waiting',
  completed: 'received',
  failed: 'stopped',
};

/** How the payment stands, and what may be done about it. */
export function CheckoutStatus({ checkout, standing, deposit, state, onDone }: CheckoutProps) {
  const { session, requestAmount } = checkout;
  const { actions, events } = state;
  const { title, text } = statusTexts(checkout, standing, events.sessionFailed);
  // Two amounts can differ: the one asked for now and the one the existing session was made for.
  // If 100 is requested while the session holds 50, continuing keeps the 50 and starting the
  // requested checkout uses the 100. The replaces branch restarts with the saved amount.
  const requested = displayMoney(Number(requestAmount));
  const saved = displayMoney(Number(session.fiatAmount));
  const { continuesSaved, startsRequested, startsEnded, reloads, replaces, checks } = standing;
  // True when a button that moves the payment forward is on show. It turns Check status into a
  // ghost button, and Done becomes one if either an offer or Check status is present. With reloads
  // and checks both set, only Reload checkout is solid; with nothing set, Done is.
  const hasOffer = continuesSaved || startsRequested || startsEnded || reloads || replaces !== null;
  return (
    <View style={styles.status}>
      <StateHeading tone={TONES[standing.state] ?? 'unsure'} title={title} text={text} />
      <View style={styles.buttons}>
        {continuesSaved ? (
          <Cta
            label={`Continue saved ${saved} checkout`}
            onPress={() => deposit.continueSaved(actions)}
          />
        ) : null}
        {startsRequested ? (
          <Cta
            label={`Start new ${requested} ${standing.abandoned ? '' : 'test '}checkout`}
            onPress={() => deposit.replace(actions, requestAmount)}
          />
        ) : null}
        {startsEnded ? (
          <Cta
            label={`Start new ${requested} checkout`}
            onPress={() => deposit.startAfterEnded(actions)}
          />
        ) : null}
        {reloads ? <Cta label="Reload checkout" onPress={() => deposit.reload(actions)} /> : null}
        {replaces ? (
          <>
            <Text style={styles.caption}>
              {replaces === 'test'
                ? `Start a new test checkout for ${saved} USD.`
                : `Start a new checkout for ${saved} USD after closing this unavailable checkout. This does not cancel a payment already submitted.`}
            </Text>
            <Cta
              label={replaces === 'test' ? 'Start new test checkout' : 'Start new checkout'}
              onPress={() => deposit.replace(actions, session.fiatAmount)}
            />
          </>
        ) : null}
        {checks ? <Cta ghost={hasOffer} label="Check status" onPress={deposit.refresh} /> : null}
        <Cta ghost={hasOffer || checks} label="Done" onPress={onDone} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  status: { flexGrow: 1, gap: 20 },
  buttons: { marginTop: 'auto', gap: 4 },
  caption: { ...textStyles.caption, marginBottom: 8, textAlign: 'center', color: colors.textMid },
});
