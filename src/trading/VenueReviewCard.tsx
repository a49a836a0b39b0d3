/*
 * Draws one choice in the venue review, with its name, price and state, and hands a tap to the
 * caller together with the row. The texts come from reviewCardTexts; what is decided here is the
 * shape. A simple choice is one large button, while a selected route or a saving turns the card
 * into a container with the button on top and the breakdowns below. The card keeps no selection of
 * its own: row, model and the flags from the caller settle what is shown.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { displayShares } from '../markets/shares';
import { tradeVenueArtwork } from '../markets/venueLooks';
import { displayMoney } from '../money/format';
import { FitText } from '../ui/FitText';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useLargerText } from '../ui/useLargerText';
import { withHaptic } from '../ui/withHaptic';
import { RouteBreakdown } from './RouteBreakdown';
import { hasLongCounts, reviewCardTexts } from './reviewCard';
import { routeColor } from './routeLegs';
import { SavingBreakdown } from './SavingBreakdown';
import { TrendUp } from './TrendUp';
import { VenueMark } from './VenueMark';
import { VenueSelectionHighlight } from './VenueSelectionHighlight';
import type { TradeAction, TradeVenueReviewModel, VenueReviewRow } from './venueReviewTypes';

type Props = {
  row: VenueReviewRow;
  model: TradeVenueReviewModel;
  action: TradeAction;
  scanning: boolean;
  loading: boolean;
  /**
   * Disables the choice of venue, but not the toggle of the saving, which can still be read while
   * the card is locked.
   */
  locked: boolean;
  reduced: boolean | null;
  priceUpdated: boolean;
  /**
   * Held by the caller, like the selection: the card reports a press through onToggleSaving and
   * waits for the new value.
   */
  savingOpen: boolean;
  onToggleSaving: () => void;
  onPress: (venue: string, row: VenueReviewRow) => void;
};

/** What one venue would give for the trade; a tap asks for its quote. */
export function VenueReviewCard({
  row,
  model,
  action,
  scanning,
  loading,
  locked,
  reduced,
  priceUpdated,
  savingOpen,
  onToggleSaving,
  onPress,
}: Props) {
  const { venue, name, selected } = row;
  const texts = reviewCardTexts(row, { model, action, scanning, loading, priceUpdated });
  // The Auto card shows its legs only when it is selected, the scan is over and there are at least
  // two of them. With one leg it looks like any other card.
  const isRoute = venue === 'all' && selected && !scanning && model.route.length > 1;
  // A saving is shown on whichever card is selected, but not while loading, when it could belong
  // to an earlier quote. Without a saving there is a panel only for a split route marked as
  // uncompared, which then says why nothing is compared.
  const hasPanel = selected && !loading && (model.saving !== null || (isRoute && model.uncompared));
  // Only the look waits for the scan to end. The accessibility state below uses selected itself,
  // so a screen reader is told of the selection during the scan too.
  const chosen = selected && !scanning;
  const isLarger = useLargerText();
  // With larger text or long counts the words run into the artwork, which is then faded to keep
  // them legible. During a scan there is no column of values, so this reason falls away; a row
  // with the status in_route is faded in either case.
  const reachesBalloon = !scanning && (isLarger || hasLongCounts(model));

  const highlight = <VenueSelectionHighlight venue={venue} selected={chosen} reduced={reduced} />;
  // A split route draws its legs with artwork of their own further down, so the picture in the
  // corner is left out.
  const artwork = isRoute ? null : (
    <Artwork
      venue={venue}
      scanning={scanning}
      faded={row.status === 'in_route' || reachesBalloon}
    />
  );
  // A function that returns an element, not a component. Declared as a component in here it would
  // be a new type on each render, and React would mount the button afresh each time. What is
  // passed as behind comes first among the children, so that the names and values are drawn over
  // it.
  const button = (style: object, behind?: ReactNode) => (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={`Use ${name}`}
      accessibilityValue={{ text: texts.spoken }}
      accessibilityHint={
        row.autoSelected
          ? 'Currently selected by Auto. Select to use only this venue.'
          : 'Requests a fresh quote for this venue.'
      }
      accessibilityState={{ selected, disabled: locked }}
      disabled={locked}
      onPress={withHaptic(() => onPress(venue, row))}
      style={style}
    >
      {behind}
      <View style={styles.names}>
        <View style={styles.nameRow}>
          {scanning ? null : (
            <View style={[styles.radio, selected && styles.radioOn]}>
              {selected ? <View style={styles.radioDot} /> : null}
            </View>
          )}
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {row.best ? (
            <View style={[styles.best, chosen && styles.chosenBest]}>
              <Text style={[styles.bestText, chosen && styles.chosenBestText]}>Best</Text>
            </View>
          ) : null}
          {texts.inRoute ? (
            <View style={styles.inRoute}>
              <View style={[styles.dot, { backgroundColor: routeColor(model.route, venue) }]} />
              <Text style={styles.inRouteText}>In route</Text>
            </View>
          ) : null}
        </View>
        <Text numberOfLines={2} style={[styles.caption, chosen && styles.chosenCaption]}>
          {texts.caption}
        </Text>
      </View>
      {scanning ? null : (
        <View style={styles.values}>
          <FitText style={styles.price}>{texts.price}</FitText>
          {texts.value ? <Text style={styles.value}>{texts.value}</Text> : null}
          {texts.statusWord ? <Text style={styles.value}>{texts.statusWord}</Text> : null}
        </View>
      )}
    </InteractionPressable>
  );

  // With nothing below, the whole card is the button, and highlight and artwork lie inside it.
  if (!isRoute && !hasPanel) {
    return button(
      [styles.card, styles.plain],
      <>
        {highlight}
        {artwork}
      </>,
    );
  }
  // The saving has a button of its own, which must not sit inside another one. So the outer view
  // is no button here, and highlight and artwork move out to it, where they can extend behind the
  // lower part as well. Of the styles for the button the later ones win: a minimum height of 96
  // becomes 72, and 0 for a route.
  return (
    <View style={styles.card}>
      {highlight}
      {artwork}
      {button([styles.plain, styles.head, isRoute && styles.routeHead])}
      <View style={styles.below}>
        {isRoute ? <RouteBreakdown route={model.route} action={action} /> : null}
        {hasPanel ? (
          <SavingPanel
            model={model}
            routeName={model.split ? 'Auto route' : `${name} via Auto`}
            open={savingOpen}
            onToggle={onToggleSaving}
          />
        ) : null}
      </View>
    </View>
  );
}

/**
 * With scanning the picture takes another position, as the column of values isn't there.
 */
type ArtworkProps = {
  venue: string;
  scanning: boolean;
  /** Words stand over it, where a price would leave it free. */
  faded: boolean;
};

function Artwork({ venue, scanning, faded }: ArtworkProps) {
  const artwork = tradeVenueArtwork(venue);
  // A venue without artwork gets its logo or letter instead. It sits 104 from the right edge,
  // clear of the price, and moves to 16 during a scan.
  if (!artwork) {
    return (
      <View style={[styles.mark, scanning && styles.scannedMark, faded && styles.faded]}>
        <VenueMark venue={venue} />
      </View>
    );
  }
  // A cardTop that isn't given counts as -2, which lets the picture begin slightly above the
  // card's edge.
  const { card, cardWidth, cardHeight, cardTop = -2, cardLeft, scanningCardLeft } = artwork;
  const left = scanning ? scanningCardLeft : cardLeft;
  // The left position is converted to a distance from the right: a left of 220 and a width of 120
  // give 359 - 220 - 120 = 19. Anchored like this, the picture keeps its place beside the right
  // edge when the card is wider or narrower.
  return (
    <View
      {...unspoken}
      style={[
        styles.artwork,
        faded && styles.faded,
        { top: cardTop, right: 359 - left - cardWidth },
      ]}
    >
      <Image source={card} contentFit="contain" style={{ width: cardWidth, height: cardHeight }} />
    </View>
  );
}

type SavingPanelProps = {
  model: TradeVenueReviewModel;
  /**
   * What the route is called in the breakdown: “Auto route” if it is split, or else the venue's
   * name followed by “via Auto”.
   */
  routeName: string;
  open: boolean;
  onToggle: () => void;
};

function SavingPanel({ model: { saving }, routeName, open, onToggle }: SavingPanelProps) {
  // Reached only for a route marked as uncompared, because hasPanel asks for that when the saving
  // is null.
  if (!saving) {
    return (
      <Text style={styles.uncompared}>
        No single venue has a price for this amount right now, so there’s nothing to compare
        against.
      </Text>
    );
  }
  const saved = displayMoney(saving.savedUsd);
  // Heading and breakdown share one dark box, whose hidden overflow clips both to its rounded
  // corners. The heading is the button; the rows unfold below it and outside of it.
  return (
    <View style={styles.saving}>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel={`Saves ${saved} versus ${saving.name} alone`}
        accessibilityHint="Shows how the saving is worked out."
        accessibilityState={{ expanded: open }}
        onPress={withHaptic(onToggle)}
        style={styles.savingHead}
      >
        <TrendUp size={20} />
        <View style={styles.savingText}>
          <Text style={styles.savingTitle}>Saves {saved}</Text>
          <Text style={styles.savingLine}>
            +{displayShares(saving.extraShares)} shares vs {saving.name} alone
          </Text>
        </View>
        <Text style={styles.how}>{open ? 'Hide' : 'How?'}</Text>
      </InteractionPressable>
      {open ? (
        <SavingBreakdown saving={saving} routeLabel={routeName} style={styles.breakdown} />
      ) : null}
    </View>
  );
}

/**
 * Artwork and mark are positioned absolutely and take no touches, so they neither shift the text
 * nor block a tap on the card. The values are held to 44% of the width, which leaves the names the
 * larger part. In inRoute the padding of 4 is offset by a margin of -4, so its backing reaches out
 * to the left while the dot stays in line.
 */
const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, borderRadius: 24, backgroundColor: colors.white },
  plain: {
    minHeight: 96,
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: 8,
    padding: 14,
  },
  head: { minHeight: 72 },
  routeHead: { minHeight: 0 },
  below: { gap: 10, padding: 10, paddingTop: 0 },
  artwork: { position: 'absolute', pointerEvents: 'none' },
  mark: { position: 'absolute', top: 4, right: 104, pointerEvents: 'none' },
  scannedMark: { right: 16 },
  faded: { opacity: 0.2 },
  names: { flex: 1, gap: 4 },
  nameRow: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 8,
    rowGap: 4,
  },
  radio: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    borderColor: colors.slate300,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.white,
  },
  radioOn: { borderColor: colors.primary, backgroundColor: colors.primary },
  radioDot: { width: 8, height: 8, borderRadius: 4, backgroundColor: colors.brand },
  name: { ...textStyles.bodyStrong, flexShrink: 1, color: colors.textHigh },
  best: {
    paddingHorizontal: 7,
    paddingVertical: 1,
    borderRadius: 8,
    backgroundColor: colors.primary,
  },
  chosenBest: { backgroundColor: colors.brand },
  bestText: { ...textStyles.badge, color: colors.white },
  chosenBestText: { color: colors.onBrand },
  inRoute: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    marginLeft: -4,
    paddingHorizontal: 4,
    borderRadius: 8,
    backgroundColor: colors.alphaWhite83,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  inRouteText: { ...textStyles.badge, color: colors.textMid },
  caption: { ...textStyles.footnote, color: colors.textMid },
  chosenCaption: { fontFamily: fonts.medium, color: colors.textHigh },
  values: { maxWidth: '44%', alignItems: 'flex-end', gap: 4 },
  price: { ...textStyles.subheading, fontFamily: fonts.semibold, color: colors.textHigh },
  value: { ...textStyles.footnote, textAlign: 'right', color: colors.textMid },
  saving: { overflow: 'hidden', borderRadius: 16, backgroundColor: colors.onBrand },
  savingHead: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  savingText: { flex: 1 },
  savingTitle: { ...textStyles.bodyStrong, color: colors.brand },
  savingLine: { ...textStyles.footnote, color: colors.alphaWhite70 },
  how: { ...textStyles.captionStrong, color: colors.white },
  breakdown: { paddingHorizontal: 14, paddingBottom: 14 },
  uncompared: { ...textStyles.footnote, paddingHorizontal: 6, color: colors.textMid },
});
