/*
 * Lists deposits as cards, each with sender, amount, network, age and state. EarlierDeposits puts
 * a heading and an explaining text above the list and vanishes when there is nothing to show;
 * TransferList draws the rows and can be used alone. Neither keeps state: the deposits, the
 * current time and whether to animate come in from the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ProgressBar } from '../../ui/steps/ProgressBar';
import { shortId } from '../../ui/steps/steps';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import type { IncomingDeposit } from './incoming';
import { depositAge, earlierText } from './incomingText';

/**
 * The time is passed in, so the rows of one render measure their age against the same moment, and
 * ages move on only when the caller renders again.
 */
type Props = { deposits: readonly IncomingDeposit[]; now: number; animate: boolean };

/** Deposits from before this wait, until it is known what became of them. */
export function EarlierDeposits({ deposits, now, animate }: Props) {
  // Returning null keeps the heading from standing over an empty card.
  if (deposits.length === 0) return null;
  // Only the heading depends on this; the sentence below it is worded by earlierText from the
  // whole list.
  const many = deposits.length > 1;
  return (
    <View style={styles.section}>
      <Text accessibilityRole="header" style={styles.title}>
        {many ? 'Earlier deposits' : 'Earlier deposit'}
      </Text>
      <Text style={styles.text}>{earlierText(deposits)}</Text>
      <TransferList deposits={deposits} now={now} animate={animate} />
    </View>
  );
}

/**
 * Has no guard of its own for an empty list and would draw an empty card, so a caller should check
 * first, as EarlierDeposits does.
 */
export function TransferList({ deposits, now, animate }: Props) {
  return (
    <View style={styles.card}>
      {deposits.map((deposit, place) => {
        // The id serves as the row's key, so it has to be unique within the list.
        const { id, amount, confirmed, expired, from, network, at } = deposit;
        // Without a sender's address the network stands in for it: a deposit on Base reads "From
        // Base wallet".
        const sender = from ? `From ${shortId(from)}` : `From ${network} wallet`;
        // Confirmed is tested before expired, so a deposit with both flags reads Received. The
        // badge's colours below follow the same order and must be changed together with it.
        const state = confirmed ? 'Received' : expired ? 'Expired' : 'Confirming';
        // The row is one accessible element, so a screen reader speaks a single label, such as "+5
        // USDC, From Base wallet, Base, confirming". The age is not part of it. An expired deposit
        // loses its progress bar, since nothing more is awaited, and its amount is not green even
        // with a plus sign.
        return (
          <View
            key={id}
            accessible
            role="group"
            accessibilityLabel={[amount, sender, network, state.toLowerCase()].join(', ')}
            style={[styles.transfer, place > 0 && styles.ruled]}
          >
            <View style={styles.line}>
              <Text numberOfLines={1} style={styles.sender}>
                {sender}
              </Text>
              <Text style={[styles.amount, amount.startsWith('+') && !expired && styles.positive]}>
                {amount}
              </Text>
            </View>
            <View style={styles.line}>
              <Text numberOfLines={1} style={styles.detail}>
                {`${network} · ${depositAge(at, now)}`}
              </Text>
              <Text
                style={[
                  styles.badge,
                  confirmed ? styles.received : expired ? styles.expired : styles.confirming,
                ]}
              >
                {state}
              </Text>
            </View>
            {expired ? null : <ProgressBar done={confirmed} animate={animate} />}
          </View>
        );
      })}
    </View>
  );
}

/**
 * Rules between rows come from the ruled style, which the first row does not get. The sender and
 * detail texts may shrink, so a long one is cut to its single line instead of pushing the amount
 * or badge out of the card. Tabular figures keep the digits of the amounts equally wide.
 */
const styles = StyleSheet.create({
  section: { alignSelf: 'stretch', gap: 8, paddingTop: 8 },
  title: { ...textStyles.heading, color: colors.textHigh },
  text: { ...textStyles.bodySmall, color: colors.textMid },
  card: {
    ...CARD_SURFACE,
    marginTop: 4,
    paddingHorizontal: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  transfer: { paddingVertical: 14, gap: 8 },
  ruled: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  sender: { ...textStyles.bodyStrong, flexShrink: 1, color: colors.textHigh },
  amount: { ...textStyles.bodyStrong, color: colors.textHigh, fontVariant: ['tabular-nums'] },
  positive: { color: colors.green700 },
  detail: { ...textStyles.caption, flexShrink: 1, color: colors.textMid },
  badge: {
    ...textStyles.badge,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 10,
    overflow: 'hidden',
  },
  received: { color: colors.green700, backgroundColor: '#e8f8ed' },
  expired: { color: colors.textMid, backgroundColor: colors.neutral },
  confirming: { color: '#915700', backgroundColor: '#fff2d8' },
});
