/*
 * Draws the top of the venue review: artwork, a title, a badge with one short verdict, and the
 * traded market with its amount. The title and badge are each chosen by a chain of conditions on
 * the review's state, where the first match wins, so the order of those tests carries meaning. The
 * artwork and text replay a short motion when the header's identity changes.
 */
import type { Ref } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { tradeVenueArtwork } from '../../markets/venueLooks';
import { displayMoney, displaySharePrice } from '../../money/format';
import type { ReviewView } from '../../trading/reviewSteps';
import { tradeReviewVenueName } from '../../trading/routeLegs';
import { VenueMark } from '../../trading/VenueMark';
import type { TradeAction } from '../../trading/venueReviewTypes';
import { Image } from '../../ui/Image';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { useUpdateMotion } from '../../ui/useUpdateMotion';
import { tradePlacementAssets } from '../placementArt';

type Props = {
  view: ReviewView;
  action: TradeAction;
  selectedVenue: string;
  options: readonly string[];
  busy: boolean;
  outcome: string;
  amountLabel: string;
  marketTitle?: string;
  /** What is traded, and for how much. */
  subject: Ref<View>;
};

/**
 * The props that badgeOf reads; the header collects them as the rest of its own props and passes
 * them on in one piece.
 */
type Wording = Pick<
  Props,
  'view' | 'action' | 'selectedVenue' | 'options' | 'outcome' | 'amountLabel'
>;

function badgeOf(wording: Wording): string {
  const { view, action, selectedVenue, options, outcome, amountLabel } = wording;
  const { model, scanning, estimating } = view;
  const subject = `${amountLabel} · ${outcome}`;
  const quoting = `${subject} · quoting ${
    selectedVenue === 'all' ? 'Auto' : tradeReviewVenueName(selectedVenue)
  }`;
  // A sale being scanned names the selected venue instead of counting venues.
  if (scanning && action === 'sell') return quoting;
  if (scanning) {
    // "all" stands for Auto and is no venue to check: options of "all" and two venues read
    // "checking 2 venues", one venue reads "1 venue", and none gives just "venues".
    const count = options.filter((venue) => venue !== 'all').length;
    const venues = count === 0 ? 'venues' : `${count} venue${count === 1 ? '' : 's'}`;
    return `${subject} · checking ${venues}`;
  }
  const { estimate, saving } = model;
  // An estimate gives a price marked as approximate. Before there is one, the badge falls back to
  // the amount and the venue being quoted.
  if (estimating) {
    return estimate
      ? `Estimate · ~${displaySharePrice(estimate.estimatedAvgPrice)} per share`
      : quoting;
  }
  // Tested first among the verdicts, so a worse choice is never presented as a saving, a split or
  // an automatic pick.
  if (model.worse) return 'Not the best quote for this trade';
  if (saving) return `Saves ${displayMoney(saving.savedUsd)} vs ${saving.name} alone`;
  // The null test matters: with neither a best nor an active venue the two would be equal, and the
  // badge would claim a best quote.
  if (model.bestVenue !== null && model.bestVenue === model.activeVenue) return 'Best quote found';
  if (model.split) return 'Split across venues';
  return model.auto && model.quote ? 'Auto-selected venue' : 'Review your trade';
}

/**
 * A scan hides the venue name even if one is active. With no active venue, "Auto routing" appears
 * only while an estimate is awaited for "all".
 */
function titleOf({ model, scanning, estimating }: ReviewView, selectedVenue: string): string {
  if (scanning) return 'Scanning venues';
  if (model.activeVenue) return tradeReviewVenueName(model.activeVenue);
  return estimating && selectedVenue === 'all' ? 'Auto routing' : 'Choose a venue';
}

export function VenueReviewHeader({ busy, marketTitle, subject, ...wording }: Props) {
  const { view, selectedVenue, amountLabel, outcome } = wording;
  const { model, scanning, estimating, header } = view;
  // Keyed by the header's identity and not by the quote, so new figures for the same identity do
  // not set off the motion.
  const art = useVenueHeaderMotion(header.identity);
  const title = titleOf(view, selectedVenue);
  // The amount line is left out while scanning, or while estimating without an estimate, because
  // the badge already carries the amount and outcome then. Once an estimate turns the badge into a
  // price, the line appears below the market title.
  return (
    <View style={styles.header}>
      <Animated.View {...unspoken} style={art.art}>
        <HeaderArt venue={header.venue} route={model.route.map(({ venue }) => venue)} />
      </Animated.View>
      <Animated.View style={[styles.copy, art.text]}>
        <Text
          accessibilityRole="header"
          accessibilityLiveRegion="polite"
          accessibilityLabel={title}
          accessibilityState={{ busy }}
          style={styles.title}
        >
          {title}
        </Text>
        <View style={[styles.badge, model.worse && styles.mutedBadge]}>
          <Text style={[styles.badgeText, model.worse && styles.mutedBadgeText]}>
            {badgeOf(wording)}
          </Text>
        </View>
        {marketTitle ? (
          <View ref={subject} collapsable={false} style={styles.subject}>
            <Text numberOfLines={2} style={styles.market}>
              {marketTitle}
            </Text>
            {scanning || (estimating && !model.estimate) ? null : (
              <Text style={styles.amount}>
                {amountLabel} · {outcome}
              </Text>
            )}
          </View>
        ) : null}
      </Animated.View>
    </View>
  );
}

/** Lets the header settle anew each time it speaks of another venue. */
export function useVenueHeaderMotion(identity: string) {
  const progress = useUpdateMotion(identity);
  // Maps progress from 0 to 1 onto a style range, with 1 as the resting state. Halfway, the
  // artwork has opacity 0.775, sits 4 points low and is scaled to 0.97; the text moves and fades
  // less.
  const over = (from: number, to: number) =>
    progress.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return {
    art: {
      opacity: over(0.55, 1),
      transform: [{ translateY: over(8, 0) }, { scale: over(0.94, 1) }],
    },
    text: { opacity: over(0.64, 1), transform: [{ translateY: over(4, 0) }] },
  };
}

/**
 * Falls back step by step: scan art when there is no venue, a pair for a split route, the venue's
 * own artwork, and last a plain mark.
 */
function HeaderArt({ venue, route }: { venue: string | null; route: readonly string[] }) {
  if (venue === null) {
    return <Image source={tradePlacementAssets.scan} contentFit="contain" style={styles.scan} />;
  }
  // Only the first two legs are drawn, however long the route is. If either has no artwork the
  // pair is given up, and "all" is looked up like any other venue.
  const [first, second] = venue === 'all' ? route.map(tradeVenueArtwork) : [];
  if (first && second) {
    return (
      <View style={styles.pair}>
        <Image source={first.header} contentFit="contain" style={styles.first} />
        <Image source={second.header} contentFit="contain" style={styles.second} />
      </View>
    );
  }
  const artwork = tradeVenueArtwork(venue);
  if (!artwork) return <VenueMark venue={venue} header />;
  const { header, headerWidth: width, headerHeight: height } = artwork;
  return <Image source={header} contentFit="contain" style={{ width, height }} />;
}

/**
 * The pair overlaps on purpose: before rotation the first image spans 0 to 86 and the second 52 to
 * 146, so they share 34 of the 150 points, with the second on top because it is drawn later.
 */
const styles = StyleSheet.create({
  header: { alignItems: 'center', gap: 12 },
  scan: { width: 95, height: 96 },
  pair: { width: 150, height: 96 },
  first: {
    position: 'absolute',
    left: 0,
    top: 6,
    width: 86,
    height: 87,
    transform: [{ rotate: '-7deg' }],
  },
  second: {
    position: 'absolute',
    left: 52,
    top: 0,
    width: 94,
    height: 94,
    transform: [{ rotate: '6deg' }],
  },
  copy: { maxWidth: '100%', alignItems: 'center', gap: 8 },
  title: { ...textStyles.hero, textAlign: 'center', color: colors.textHigh },
  badge: {
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 20,
    backgroundColor: colors.green100,
  },
  mutedBadge: { backgroundColor: colors.neutral },
  badgeText: { ...textStyles.bodySmallStrong, textAlign: 'center', color: colors.onSuccess },
  mutedBadgeText: { color: colors.textMid },
  subject: { alignItems: 'center', gap: 2, marginTop: 4 },
  market: { ...textStyles.bodySmall, textAlign: 'center', color: colors.textMid },
  amount: { ...textStyles.bodySmallStrong, textAlign: 'center', color: colors.textHigh },
});
