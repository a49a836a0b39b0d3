/*
 * Lays out the figures a person checks before sending. With a review in the state it shows the
 * quote's debit, receipt and fee under a countdown ring; without one it shows the entered amount
 * and a free fee. Both ways end in the same card, which speaks its rows when it appears, while the
 * quoted version announces a refresh or a changed quote by itself.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { atomicLabel } from '../money/format';
import { announce } from '../platform/announce';
import { Row } from '../ui/Row';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { amountAtomic, chosenNetwork } from './form';
import { QuoteRing } from './QuoteRing';
import {
  figures,
  isAcknowledged,
  quoteNotes,
  reviewFlags,
  spokenTimerLabel,
  timerLabel,
} from './quoteRules';
import type { QuoteReview, WithdrawState } from './state';

/** What leaves the balance, what arrives, and for how long that holds. */
export function ReviewBlock({ state }: { state: WithdrawState }) {
  const { review } = state;
  if (review) return <QuotedReview state={state} review={review} />;
  // With no quote there is no fee to take off, so the entered amount is also the amount received.
  const token = chosenNetwork(state)?.token;
  return (
    <Figures
      rows={[
        ['You receive', `${atomicLabel(amountAtomic(state))} ${token}`],
        ['Total fee', 'Free — gas sponsored'],
      ]}
    />
  );
}

/** Said as they come; what changes later is told by itself. */
function Figures({ rows }: { rows: [label: string, value: string][] }) {
  // The initialiser runs once per mount, so the text stays as first shown: rows A/1 and B/2 give
  // "A: 1. B: 2". The effect below depends on that fixed text, and a refreshed quote therefore
  // doesn't make the whole card speak again.
  const [first] = useState(() => rows.map((row) => row.join(': ')).join('. '));
  useEffect(() => announce(first), [first]);
  return (
    <View style={styles.card}>
      {rows.map(([label, value], place) => (
        <Row key={label} label={label} value={value} divided={place > 0} />
      ))}
    </View>
  );
}

function QuotedReview({ state, review }: { state: WithdrawState; review: QuoteReview }) {
  const { refreshing } = state;
  const { quote, request, quotedAt } = review;
  // The visible timer label and the spoken one are both built from these flags, which keeps them
  // telling the same story.
  const flags = reviewFlags(review, state);
  // Worked out from the quote's own amount, not from what the form holds now, so the rows describe
  // the quote itself.
  const { debit, receive } = figures(quote, quote.amountAtomic);
  const token = request.tokenSymbol;

  const changed = isAcknowledged(review)
    ? null
    : 'The quote changed. Review it before withdrawing.';
  // A refresh goes before a change: first the fresh quote is announced as on its way, and once it
  // is there the change is told if it hasn't been acknowledged.
  const notice = refreshing ? 'Getting a fresh quote' : changed;
  // Depends on the text alone, so renders with the same notice stay silent. After a spell of null
  // the same notice is spoken again.
  useEffect(() => {
    if (notice) announce(notice);
  }, [notice]);

  return (
    <>
      <View
        accessible
        role="group"
        accessibilityLabel={spokenTimerLabel(flags, refreshing)}
        style={styles.timer}
      >
        <QuoteRing
          quoteKey={quote.previewId}
          expiresAt={Date.parse(quote.expiresAt)}
          quotedAt={quotedAt}
          refreshing={refreshing}
        />
        <Text style={styles.timerLabel}>{timerLabel(flags, refreshing)}</Text>
      </View>
      <Figures
        rows={[
          ['Leaves your balance', `$${atomicLabel(debit)}`],
          ['Estimated receive', `${atomicLabel(receive)} ${token}`],
          ['Estimated total fee', `${atomicLabel(quote.feeAtomic)} ${token}`],
        ]}
      />
      {quoteNotes(review).map((note) => (
        <Text key={note} style={styles.note}>
          {note}
        </Text>
      ))}
    </>
  );
}

/**
 * Tabular figures give every digit the same width, which keeps the timer label from shifting as
 * its digits change.
 */
const styles = StyleSheet.create({
  timer: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  timerLabel: { ...textStyles.bodySmall, color: colors.textMid, fontVariant: ['tabular-nums'] },
  card: {
    ...CARD_SURFACE,
    paddingHorizontal: 16,
    borderRadius: 20,
    backgroundColor: colors.white,
  },
  note: { ...textStyles.caption, color: colors.textMid },
});
