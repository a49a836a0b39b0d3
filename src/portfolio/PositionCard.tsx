/*
 * Draws a card for one position or order from a ready-made row. The heading comes first, then
 * either the current worth or, for a closed position with history, what was paid and received.
 * Below the part that can be pressed come the social footer and the trading buttons, one group for
 * each position that can be acted on. The card fetches nothing and keeps no state: the row decides
 * which parts appear, and a footer button appears only when its callback is given.
 */
import { StyleSheet, Text, View } from 'react-native';
import { MarketImage } from '../markets/MarketImage';
import { VenueIcons } from '../markets/VenueIcons';
import { displayMoney } from '../money/format';
import { venueName } from '../money/venueNames';
import { ActionButton } from '../people/ActionButton';
import { actionStyles, LikeButton } from '../people/LikeButton';
import type { TradePostSummary } from '../server/records/people';
import { AggPositionActions } from '../trading/AggPositionActions';
import { Badge } from '../ui/Badge';
import { DimPressable } from '../ui/DimPressable';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { formatShares } from './amounts';
import type { ClosedPositionHistory } from './closedPositionHistory';
import type { PositionRow } from './positionRows';
import { VenueBreakdown } from './VenueBreakdown';

/**
 * What isn't named in the component's own parameters goes on to the footer as a whole, so a prop
 * added here reaches the footer unless it is taken out first.
 */
type Props = {
  /**
   * Already worded for display; only money amounts and share counts are still formatted here.
   */
  p: PositionRow;
  accountRestricted: boolean;
  /**
   * Without it the summary is a plain view that a screen reader doesn't announce as a button.
   */
  onPress?: () => void;
  /**
   * May be missing while the callbacks are there; the footer then shows counts of 0.
   */
  social?: Omit<TradePostSummary, 'postId'>;
  likeFeedback?: LikeFeedbackEvent;
  onLike?: () => void;
  onComments?: () => void;
  onShare?: () => void;
};

function pnlColor({ pnlNegative, pnlNeutral }: PositionRow): string {
  // Negative is tested first and wins if both flags are set. A row with neither flag counts as a
  // gain and turns green.
  if (pnlNegative) return colors.redText;
  return pnlNeutral ? colors.textMid : colors.greenText;
}

/** One position or order: what it is, how it stands, and what can be done with it. */
export function PositionCard({ p, accountRestricted, onPress, ...footer }: Props) {
  // The closed history takes precedence over the legs: it replaces the body and also hides the
  // breakdown by venue.
  const { agg, actions, venueLegs, closedHistory } = p;
  // Explicit actions replace the position itself, and an empty list of them means no buttons at
  // all. With two or more targets each is labelled with its first venue, to tell the groups apart.
  // Only the row's own agg receives the buy order's id. The key is made of eligibility and outcome
  // ids, so a change in either mounts the buttons afresh.
  const targets = actions ?? (agg ? [agg] : []);
  // Built once and placed in one of two wrappers, so that the pressable card and the plain one
  // can't drift apart.
  const summary = (
    <>
      <Heading p={p} />
      {closedHistory ? <ClosedBody p={p} history={closedHistory} /> : <Body p={p} />}
      {venueLegs && !closedHistory ? <VenueBreakdown legs={venueLegs} sold={p.venueSold} /> : null}
      {p.pnlNote ? <Text style={styles.note}>{p.pnlNote}</Text> : null}
    </>
  );
  return (
    <View style={styles.card}>
      {onPress ? (
        // The buttons below stand beside it: within a button, a screen reader wouldn't find them.
        <DimPressable
          pressedOpacity={0.85}
          accessibilityRole="button"
          onPress={onPress}
          style={styles.summary}
        >
          {summary}
        </DimPressable>
      ) : (
        <View style={styles.summary}>{summary}</View>
      )}
      <Footer {...footer} age={p.age} />
      {targets.map((target) => (
        <AggPositionActions
          key={`${target.payoutEligible} ${target.venues.map((part) => part.venueMarketOutcomeId)}`}
          position={target}
          accountRestricted={accountRestricted}
          combined={venueLegs !== undefined && !actions}
          buyOrderId={target === agg ? p.buyOrderId : undefined}
          venueLabel={
            targets.length > 1 && target.venues[0] ? venueName(target.venues[0].venue) : undefined
          }
        />
      ))}
    </View>
  );
}

function Heading({ p }: { p: PositionRow }) {
  // The icons depend on the number of legs, but each venue is drawn once: two legs at the same
  // venue give a single icon.
  const { venueLegs = [], closedHistory } = p;
  // A row without history gets null for both counts, just like a history that lacks them.
  const { boughtShares = null, soldShares = null } = closedHistory ?? {};
  // Compares with null and not for truth, so a count of 0 is still told. With nothing known of the
  // purchase and 5 shares sold, only the sale remains after the filter.
  const traded = [
    boughtShares !== null && `${formatShares(boughtShares)} shares bought`,
    soldShares !== null && `${formatShares(soldShares)} shares sold`,
  ].filter(Boolean);
  return (
    <View style={styles.head}>
      <MarketImage uri={p.thumbUri} category={p.category} style={styles.thumb} />
      <View style={styles.texts}>
        <View style={styles.venues}>
          {venueLegs.length > 1 ? (
            <VenueIcons
              venues={[...new Set(venueLegs.map(({ venue }) => venue))]}
              style={styles.icons}
            />
          ) : null}
          <Text numberOfLines={1} style={styles.venue}>
            {p.venue}
          </Text>
        </View>
        <Text numberOfLines={3} style={styles.title}>
          {p.title}
        </Text>
        <Badge label={p.side} />
        {traded.length > 0 ? <Text style={styles.note}>{traded.join(' · ')}</Text> : null}
      </View>
    </View>
  );
}

function Body({ p }: { p: PositionRow }) {
  // An amount of 0 is a real amount and is shown. Null, NaN and infinity lead to the wording for
  // an unavailable one.
  const { amountUsd, amountLabel } = p;
  // Leaves out the first letter so that it matches "Current value" as well as a longer label
  // ending in "current value". Either then reads "Value unavailable" when there is no amount;
  // other labels are kept whole.
  const isValue = amountLabel.endsWith('urrent value');
  return (
    <View style={styles.body}>
      {amountUsd !== null && Number.isFinite(amountUsd) ? (
        <Text style={styles.worth}>
          <Text style={styles.amount}>{displayMoney(amountUsd)}</Text> {amountLabel}
        </Text>
      ) : (
        <Text style={styles.label}>{isValue ? 'Value' : amountLabel} unavailable</Text>
      )}
      <View style={styles.right}>
        <Text style={[styles.amount, { color: pnlColor(p) }]}>{p.pnl}</Text>
        {p.pnlLabel ? <Text style={styles.label}>{p.pnlLabel}</Text> : null}
      </View>
    </View>
  );
}

function ClosedBody({ p, history }: { p: PositionRow; history: ClosedPositionHistory }) {
  // Marks both sums when the history is partial, as in "Invested (recorded)". The result below
  // them carries no such mark.
  const recorded = history.partial ? ' (recorded)' : '';
  // The labels double as React keys and must differ. Only the last line brings a colour; the
  // others fall back to the default in the loop.
  const lines = [
    { label: `Invested${recorded}`, amount: displayMoney(history.purchaseUsd) },
    { label: `Sale proceeds${recorded}`, amount: displayMoney(history.saleUsd) },
    { label: p.pnlLabel ?? 'Realized P&L', amount: p.pnl, color: pnlColor(p) },
  ];
  return (
    <View style={styles.lines}>
      {lines.map(({ label, amount, color = colors.textHigh }) => (
        <View key={label} style={styles.line}>
          <Text style={styles.label}>{label}</Text>
          <Text style={[styles.lineAmount, { color }]}>{amount}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Derived from the card's props, so that the rest object passed on there always fits. The age is
 * added because it comes from the row and not from the caller.
 */
type FooterProps = Omit<Props, 'p' | 'accountRestricted' | 'onPress'> & { age?: string };

function Footer({ social, likeFeedback, onLike, onComments, onShare, age }: FooterProps) {
  // An empty footer would still take up one of the card's gaps. An age alone is enough to keep it,
  // while social counts without a callback are not.
  if (!onLike && !onComments && !onShare && !age) return null;
  return (
    <View style={styles.footer}>
      {onLike ? (
        <LikeButton
          what="trade"
          likes={social?.likeCount ?? 0}
          liked={social?.liked}
          likeFeedback={likeFeedback}
          onLike={onLike}
        />
      ) : null}
      {onComments ? (
        <ActionButton
          icon={murnAssets.inIconBubble}
          label="Open trade comments"
          count={social?.commentCount ?? 0}
          onPress={onComments}
        />
      ) : null}
      {onShare ? (
        <ActionButton icon={murnAssets.mIconShare} label="Share position" onPress={onShare} />
      ) : null}
      <Text numberOfLines={1} style={actionStyles.age}>
        {age}
      </Text>
    </View>
  );
}

/**
 * In the body, the automatic left margin keeps the result at the right edge, even when it wraps
 * onto a line of its own.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 12,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  summary: { gap: 12 },
  head: { flexDirection: 'row', gap: 12 },
  thumb: { width: 64, height: 64, borderRadius: 16 },
  texts: { flex: 1, gap: 4 },
  venues: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  icons: { marginTop: 0 },
  venue: { flexShrink: 1, ...textStyles.footnote, color: colors.textMid },
  title: { ...textStyles.subheading, color: colors.textHigh },
  // Larger text takes a second line: squeezed into one, a figure would break in two.
  body: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 12 },
  right: { flexShrink: 1, marginLeft: 'auto', alignItems: 'flex-end' },
  worth: { flexShrink: 1, ...textStyles.footnote, color: colors.textMid },
  amount: { ...textStyles.heading, fontVariant: ['tabular-nums'], color: colors.textHigh },
  label: { ...textStyles.footnote, color: colors.textMid },
  lines: { gap: 6 },
  line: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'baseline', gap: 12 },
  lineAmount: { ...textStyles.bodySmallStrong, fontVariant: ['tabular-nums'] },
  note: { ...textStyles.footnote, color: colors.textMid },
  footer: { marginLeft: -4, flexDirection: 'row', alignItems: 'center', gap: 8 },
});
