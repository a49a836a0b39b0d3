/*
 * Runs a Stripe card deposit on one screen. A flow object, created once from the inputs, owns the
 * state; the component subscribes to it, opens it on mount and looks up the page for the current
 * step in a table. The pages call the flow's methods, and the state it publishes picks the next
 * page. The step 'complete' has no entry in the table and gets its closing page here.
 */
import { type ComponentType, useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, Text, View } from 'react-native';
import { displayMoney } from '../../money/format';
import { randomUuid } from '../../platform/crypto';
import { useOnramp } from '../../platform/onramp';
import { Callout } from '../../ui/Callout';
import { Cta } from '../../ui/Cta';
import { Spinner } from '../../ui/Spinner';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { useCardPaid } from '../useCardPaid';
import { AddressStep, IdentityStep, KycStep, PendingStep } from './IdentitySteps';
import { EmailStep, RegisterStep } from './LinkSteps';
import { CardStep, ReviewStep, UncertainStep } from './PaymentSteps';
import { StripeFrame } from './StripeFrame';
import { StripeStepPage, type StripeStepProps } from './StripeStepPage';
import { createStripeFlow, type StripeFlowInputs } from './stripeFlow';
import type { StripeStep } from './stripeFlowState';

/**
 * Apart from the two callbacks, which stay with the component, the props go to the flow as its
 * inputs.
 */
type Props = StripeFlowInputs & { onClose: () => void; onComplete: () => void };

/**
 * The Record type demands a page for each step but 'complete', so a new StripeStep without one
 * fails the type check. StartingStep is declared further down, which works because function
 * declarations are hoisted.
 */
const STEPS: Record<Exclude<StripeStep, 'complete'>, ComponentType<StripeStepProps>> = {
  initializing: StartingStep,
  email: EmailStep,
  register: RegisterStep,
  kyc: KycStep,
  address: AddressStep,
  identity: IdentityStep,
  pending: PendingStep,
  payment: CardStep,
  review: ReviewStep,
  uncertain: UncertainStep,
};

/** The card deposit itself. What it was given holds for its whole life: key it by user and amount. */
export function StripeDepositNative({ onClose, onComplete, ...inputs }: Props) {
  const onramp = useOnramp();
  // The initializer runs at the first render only. New props would change the amount shown below
  // but not this flow, leaving the two apart; hence the need for a key.
  const [flow] = useState(() =>
    createStripeFlow(inputs, { onramp, randomUuid, dismissKeyboard: Keyboard.dismiss }),
  );
  const state = useSyncExternalStore(flow.subscribe, flow.get);
  // The return value of open serves as the effect's cleanup.
  useEffect(() => flow.open(), [flow]);

  const { step, busy, errorText } = state;
  // Only 'polygon' is told apart in the text below; any other network is shown as Base.
  const { testMode, network } = inputs.configuration;
  // A finished test checkout moves no money, so it doesn't count as paid.
  useCardPaid(step === 'complete' && !testMode);
  // The flow is told before onClose, which may take this screen away. The Done button goes to
  // onComplete without this step.
  const close = () => {
    flow.leave();
    onClose();
  };
  // A null Step means completion: it also hides the notice about resuming and brings up the
  // closing page.
  const Step = step === 'complete' ? null : STEPS[step];
  // news is null while busy, then the error text if there is one, else the step: a failure on
  // 'kyc' gives its message, a success gives the name of the next step.
  return (
    <StripeFrame onClose={close} news={busy ? null : (errorText ?? step)}>
      {inputs.resumeSession && Step ? (
        <Callout
          tone="warning"
          text="Resume previous deposit · Confirm this payment before starting another deposit."
        />
      ) : null}
      {testMode ? (
        <Callout tone="plain" text="Test deposit · No real money or crypto will move." />
      ) : null}
      <View style={styles.amount}>
        <Text style={styles.caption}>Deposit amount</Text>
        <Text style={styles.dollars}>{`${displayMoney(Number(inputs.amount))} USD`}</Text>
        <Text style={styles.caption}>
          {`Receive USDC on ${network === 'polygon' ? 'Polygon' : 'Base'}. Review fees before you pay.`}
        </Text>
      </View>
      {errorText ? <Callout tone="problem" text={errorText} /> : null}
      {Step ? (
        <Step flow={flow} state={state} />
      ) : (
        <StripeStepPage
          tone={testMode ? 'received' : 'waiting'}
          title={testMode ? 'Test checkout complete' : 'Payment submitted'}
          text={
            testMode
              ? 'This was a Stripe sandbox checkout. Your Murn balance will not change.'
              : 'Your balance will update after the USDC arrives. You can close this screen while the deposit is processing.'
          }
          action={{ label: 'Done', onPress: onComplete }}
        />
      )}
      {busy && step !== 'initializing' ? (
        <View accessible role="group" accessibilityLabel="Working with Stripe" style={styles.busy}>
          <Spinner color={colors.textMid} />
        </View>
      ) : null}
    </StripeFrame>
  );
}

/**
 * Shows its own spinner, which is why the shared one is left out for 'initializing'. If the flow
 * is no longer busy but still on this step, the user can start it again by hand.
 */
function StartingStep({ flow, state }: StripeStepProps) {
  return state.busy ? (
    <Spinner color={colors.textMid} style={styles.busy} />
  ) : (
    <Cta label="Try again" onPress={() => void flow.initialize()} />
  );
}

const styles = StyleSheet.create({
  amount: {
    ...CARD_SURFACE,
    gap: 4,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  caption: { ...textStyles.caption, color: colors.textMid },
  dollars: { ...textStyles.pageTitle, color: colors.textHigh, fontVariant: ['tabular-nums'] },
  busy: { alignSelf: 'center' },
});
