/*
 * Draws the pages around paying: choosing a card, reviewing the quote, and dealing with a payment
 * that was refused or whose result is unknown. Amounts come from the session's quote, and the
 * buttons hand over to the flow, whose new state decides what shows next. Paying, trying again and
 * resuming all go through flow.pay.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayMoney } from '../../money/format';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { StripeStepPage, type StripeStepProps } from './StripeStepPage';

/**
 * Quote amounts arrive as strings. One that isn't numeric would reach displayMoney as NaN, and an
 * empty one as 0.
 */
const dollars = (amount: string) => displayMoney(Number(amount));

export function CardStep({ flow, state }: StripeStepProps) {
  // preparedPayment changes only the button's wording here; both labels call flow.prepareQuote.
  // The card box appears once there is a cardDisplay.
  const { busy, cardDisplay, preparedPayment } = state;
  return (
    <StripeStepPage
      title="Choose your card"
      text="Card details stay with Stripe. You will see the total cost before confirming your deposit."
      action={{
        label: preparedPayment ? 'Review deposit' : 'Choose a card',
        onPress: flow.prepareQuote,
        disabled: busy,
      }}
      other={{ label: 'Review identity details', onPress: flow.reviewIdentity, disabled: busy }}
    >
      {cardDisplay ? (
        <View style={[styles.card, styles.chosen]}>
          <Text style={styles.value}>{cardDisplay.label}</Text>
          {cardDisplay.sublabel ? <Text style={styles.label}>{cardDisplay.sublabel}</Text> : null}
        </View>
      ) : null}
    </StripeStepPage>
  );
}

export function ReviewStep({ flow, state }: StripeStepProps) {
  const { busy, session, cardDisplay } = state;
  // The quote and the destination live in the session, so without one there is nothing to review
  // and the page stays blank.
  if (!session) return null;
  const { quote, destinationAddress } = session;
  // Formatted once for both the button and the total row, so that the two can't differ.
  const total = dollars(quote.sourceTotalAmount);
  // Missing parts drop out before joining: 'Card' and '4242' give 'Card · 4242', while a label
  // alone gets no stray dot.
  const card = [cardDisplay?.label, cardDisplay?.sublabel].filter(Boolean).join(' · ');
  // The button's label names only the total; figures carries the card and the amount received
  // beside it.
  return (
    <StripeStepPage
      title="Review your deposit"
      action={{
        label: `Pay ${total}`,
        onPress: flow.pay,
        figures: `${card} ${quote.destinationAmount}`,
        disabled: busy,
      }}
      other={{ label: 'Change card or refresh quote', onPress: flow.changeCard, disabled: busy }}
    >
      <View style={styles.card}>
        <Row label="Deposit" value={`${dollars(quote.sourceAmount)} USD`} />
        <Row label="Stripe fee" value={dollars(quote.transactionFee)} />
        <Row label="Network fee" value={dollars(quote.networkFee)} />
        <View style={styles.rule} />
        <Row label="Total to pay" value={`${total} USD`} strong />
        <Row label="You receive" value={`${quote.destinationAmount} USDC`} strong />
      </View>
      <View style={styles.details}>
        <Text style={styles.label}>{card}</Text>
        <Text selectable style={styles.wallet}>{`Destination: ${destinationAddress}`}</Text>
      </View>
    </StripeStepPage>
  );
}

/**
 * In a style list later entries win, so strong overrides the text style that value sets.
 */
function Row({ label, value, strong }: { label: string; value: string; strong?: boolean }) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <Text style={[styles.value, strong && styles.strong]}>{value}</Text>
    </View>
  );
}

export function UncertainStep({ flow, state }: StripeStepProps) {
  const { busy, session, refused } = state;
  if (!session) return null;
  // A refusal is a known result, so this page offers another try without the warning about paying
  // twice that the other one carries.
  if (refused) {
    return (
      <StripeStepPage
        tone="stopped"
        title="Your payment was not accepted"
        text="You can try this payment again, or close this screen."
        action={{
          label: 'Try again',
          onPress: flow.pay,
          figures: session.quote.sourceTotalAmount,
          disabled: busy,
        }}
      />
    );
  }
  // The result is still open here and money may already be moving. Unlike the review, this page
  // therefore offers no change of card or quote, only the same payment again, and states the sum
  // authorized.
  return (
    <StripeStepPage
      tone="unsure"
      title="Your payment needs confirmation"
      text="Stripe may still be processing this payment. Resume the same payment to finish any verification and confirm its result."
      action={{
        label: 'Resume this payment',
        onPress: flow.pay,
        figures: session.quote.sourceTotalAmount,
        disabled: busy,
      }}
      note="You can close this screen. Your balance will update if the deposit arrives."
    >
      <View style={styles.card}>
        <Text style={styles.label}>Using the card previously selected for this deposit.</Text>
        <Text style={styles.warning}>
          {`Amount authorized: ${dollars(session.quote.sourceTotalAmount)} USD. Starting another deposit could result in a second payment.`}
        </Text>
      </View>
    </StripeStepPage>
  );
}

/**
 * strong is laid over value, which gives it a color; warning is used by itself and has to set its
 * own.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    gap: 12,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  chosen: { gap: 2 },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 16 },
  rule: { height: 1, backgroundColor: colors.borderLow },
  label: { ...textStyles.bodySmall, color: colors.textMid },
  value: { ...textStyles.bodySmall, color: colors.textHigh, fontVariant: ['tabular-nums'] },
  strong: { ...textStyles.bodySmallStrong },
  warning: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  details: { gap: 6 },
  wallet: { ...textStyles.caption, color: colors.textMid },
});
