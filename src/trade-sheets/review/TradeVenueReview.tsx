/*
 * Draws the sheet on which a user compares venues and confirms or cancels a trade. The props go
 * whole into useVenueReview, which returns the model, the rows and the handlers; the header,
 * cards, warning, summary and footer here only present that result. While a scan runs the summary
 * and its refresh link are hidden, and `locked` takes away closing, cancelling, refreshing and the
 * switch to Auto.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { displayShares } from '../../markets/shares';
import { displayMoney } from '../../money/format';
import type { QuoteTotals } from '../../money/quote';
import { type ReviewControls, useVenueReview } from '../../trading/useVenueReview';
import { VenueReviewCard } from '../../trading/VenueReviewCard';
import type { TradeVenueReviewModel } from '../../trading/venueReviewTypes';
import { useSpokenAlert } from '../../ui/AlertText';
import { FitText } from '../../ui/FitText';
import { FooterBar, FooterSlot } from '../../ui/FooterBar';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, textStyles } from '../../ui/theme';
import { useReduceMotion } from '../../ui/useReduceMotion';
import { withHaptic } from '../../ui/withHaptic';
import type { FactoidRow } from '../FactoidList';
import { TradeConfirmationBackground } from '../TradeConfirmationBackground';
import { TradeSheet } from '../TradeSheet';
import { VenueReviewHeader } from './VenueReviewHeader';
import { VenueReviewSummary } from './VenueReviewSummary';

/**
 * Extends ReviewControls because the same props object is passed on to useVenueReview.
 */
export type TradeVenueReviewProps = ReviewControls & {
  outcome: string;
  marketTitle?: string;
  amountLabel: string;
  /** The quote is renewed while the one on screen still holds. */
  updating?: boolean;
  /** A quote that failed is being asked for again by itself. */
  retrying?: boolean;
  /** Stands in place of "Confirm". */
  pendingLabel?: string | null;
  /**
   * Also decides whether the summary shows a list at all: with no rows here, the estimate rows are
   * not drawn either.
   */
  summaryRows: readonly FactoidRow[];
  /**
   * Builds the rows to show while there is an estimate but no quote yet. Left out, the summary
   * keeps the labels of summaryRows and puts dashes for the values.
   */
  estimateRows?: (estimate: QuoteTotals) => FactoidRow[];
  note?: string;
  /** Where "Confirm" does less than what was asked for. */
  shortfall?: string | null;
};

/** The second confirmation of a trade: where it goes, and what it gives there. */
export function TradeVenueReview(props: TradeVenueReviewProps) {
  const { action, selectedVenue, options, outcome, error, locked, pendingLabel = null } = props;
  const reduced = useReduceMotion();
  // The header attaches this to its market title block and the sheet receives it as `inSight`.
  // Without a marketTitle that block is not drawn and the ref stays null.
  const subject = useRef<View>(null);
  // One flag for all the cards, so opening the saving on one card opens it on the others too.
  const [savingOpen, setSavingOpen] = useState(false);
  const review = useVenueReview(props);
  // This `loading` comes from the review and goes to the cards. The header, the busy state of
  // "Confirm" and `renewing` use props.loading, so the two must not be swapped.
  const { model, rows, loading, scanning, estimating, canConfirm } = review;
  // A renewal counts only outside a load, so the refresh link does not say "Updating…" while
  // props.loading is set.
  const renewing = props.updating === true && !props.loading;
  // Auto routing is on offer but has no card of its own. A text link then takes its place, since
  // the user would have no other way on this sheet to pick it.
  const isAutoMissing = options.includes('all') && !rows.some(({ venue }) => venue === 'all');

  // The later assignments win: scanning over estimating, estimating over pendingLabel, and
  // pendingLabel over the plain "Confirm".
  let confirmLabel = pendingLabel ?? 'Confirm';
  if (scanning) confirmLabel = 'Finding a venue…';
  else if (estimating) confirmLabel = 'Getting final price…';
  // Tells a button that is off because something is under way from one that is simply off, and
  // gives the two different label colours. It compares the text itself, so rewording "Confirm"
  // above means changing it here too.
  const isWaiting = confirmLabel !== 'Confirm';

  // While locked the sheet gets no close handler at all. In the footer an error comes before the
  // shortfall in one line and sets the tone for both. Whether "Confirm" can be pressed rests on
  // canConfirm alone, not on its label.
  return (
    <TradeSheet
      expanded
      animateEntrance={false}
      onClose={locked ? undefined : review.cancel}
      background={<TradeConfirmationBackground />}
      inSight={subject}
      footer={
        <FooterBar
          note={[error, props.shortfall].filter(Boolean).join(' ')}
          tone={error ? 'error' : 'mid'}
          retrying={props.retrying}
        >
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Cancel trade review"
            disabled={locked}
            onPress={withHaptic(review.cancel)}
            style={[styles.button, styles.cancel]}
          >
            <Text style={styles.cancelLabel}>Cancel</Text>
          </InteractionPressable>
          <FooterSlot>
            <InteractionPressable
              job={confirmLabel}
              figures={`${review.figures}`}
              accessibilityRole="button"
              accessibilityLabel="Confirm trade"
              accessibilityState={{ busy: props.loading || pendingLabel !== null }}
              disabled={!canConfirm}
              onPress={withHaptic(review.confirm)}
              style={[styles.button, styles.confirm, !canConfirm && styles.off]}
            >
              <FitText
                minimumFontScale={0.7}
                style={[
                  styles.confirmLabel,
                  !canConfirm && (isWaiting ? styles.waitingLabel : styles.offLabel),
                ]}
              >
                {confirmLabel}
              </FitText>
            </InteractionPressable>
          </FooterSlot>
        </FooterBar>
      }
    >
      <VenueReviewHeader
        view={review}
        action={action}
        selectedVenue={selectedVenue}
        options={options}
        busy={props.loading}
        outcome={outcome}
        amountLabel={props.amountLabel}
        marketTitle={props.marketTitle}
        subject={subject}
      />
      <View style={styles.cards}>
        {rows.map((row) => (
          <VenueReviewCard
            key={row.venue}
            row={row}
            model={model}
            action={action}
            scanning={scanning}
            loading={loading}
            locked={locked}
            reduced={reduced}
            priceUpdated={review.updatedVenue === row.venue}
            savingOpen={savingOpen}
            onToggleSaving={() => setSavingOpen(!savingOpen)}
            onPress={review.select}
          />
        ))}
        {isAutoMissing ? (
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Use Auto routing"
            accessibilityState={{ selected: model.auto, disabled: locked }}
            disabled={locked}
            hitSlop={10}
            onPress={withHaptic(() => review.select('all', null))}
            style={styles.textButton}
          >
            <Text style={styles.link}>
              {model.auto ? 'Auto routing is on' : 'Use Auto routing'}
            </Text>
          </InteractionPressable>
        ) : null}
      </View>
      {model.worse ? <WorseWarning model={model} worse={model.worse} /> : null}
      {scanning ? null : (
        <View style={styles.summary}>
          <VenueReviewSummary
            model={model}
            action={action}
            outcome={outcome}
            summaryRows={props.summaryRows}
            estimateRows={props.estimateRows}
            note={props.note}
          />
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Refresh venue quotes"
            accessibilityState={{ disabled: locked, busy: renewing }}
            disabled={locked}
            hitSlop={10}
            onPress={withHaptic(review.refresh)}
            style={styles.textButton}
          >
            <Text style={[styles.link, renewing && styles.mutedLink]}>
              {renewing ? 'Updating…' : 'Refresh quotes'}
            </Text>
          </InteractionPressable>
        </View>
      )}
    </TradeSheet>
  );
}

type WorseProps = {
  model: TradeVenueReviewModel;
  /**
   * The parent passes the value it has already tested, so the warning needs no null check of its
   * own.
   */
  worse: NonNullable<TradeVenueReviewModel['worse']>;
};

/**
 * A component of its own because it calls a hook: it is mounted only while the model has a worse
 * quote, and a hook could not be called under that condition in the parent.
 */
function WorseWarning({ model, worse }: WorseProps) {
  // An estimate marks each share count with "~"; the budget is shown without it.
  const about = model.estimate ? '~' : '';
  // The title says "best" when the comparison is with the best venue, and gives the venue's name
  // otherwise. The sentence below names the venue in both cases.
  const target = worse.venue === model.bestVenue ? 'best' : worse.name;
  // The figures move with each quote, and are read where they stand.
  useSpokenAlert(`Fewer shares than ${target}`);
  const shares = (count: number) => about + displayShares(count);
  return (
    <View accessibilityRole="alert" style={styles.alert}>
      <Text style={styles.alertTitle}>
        {shares(worse.difference)} fewer shares than {target}
      </Text>
      <Text style={styles.alertText}>
        You’d get {shares(worse.selected)} here instead of {shares(worse.best)} shares on{' '}
        {worse.name} for the same {displayMoney(worse.budgetUsd)} amount.
      </Text>
    </View>
  );
}

/**
 * In the style arrays above later entries win: `confirm` narrows the side padding of `button` from
 * 24 to 12, leaving more room for long labels, and `off` replaces the primary background. The
 * radius of 28 is half the minimum height of 56, which makes the ends round.
 */
const styles = StyleSheet.create({
  cards: { gap: 12 },
  textButton: { alignSelf: 'center', minHeight: 24, justifyContent: 'center' },
  link: { ...textStyles.captionStrong, textDecorationLine: 'underline', color: colors.textHigh },
  mutedLink: { color: colors.textLow },
  alert: { gap: 2, padding: 14, borderRadius: 20, backgroundColor: '#fff7e6' },
  alertTitle: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  alertText: { ...textStyles.caption, color: colors.slate600 },
  summary: { gap: 16 },
  button: {
    minHeight: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 24,
  },
  cancel: { backgroundColor: colors.neutral },
  cancelLabel: { ...textStyles.heading, color: colors.textHigh },
  confirm: { paddingHorizontal: 12, backgroundColor: colors.primary },
  confirmLabel: { ...textStyles.heading, color: colors.white },
  off: { backgroundColor: colors.disabled },
  waitingLabel: { color: colors.textHigh },
  offLabel: { color: colors.onDisabled },
});
