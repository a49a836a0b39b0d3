/*
 * Sums up a filled order. With two or more legs it draws a card with the venues' artwork, the
 * breakdown of the route and, if there is one, the saving; with fewer, the saving line stands
 * alone or nothing is drawn. The saving line is plain text unless the caller passes onToggle,
 * which makes it a button that unfolds the calculation. Whether it is unfolded is the caller's
 * state, handed down as open.
 */
import { StyleSheet, Text, View } from 'react-native';
import { tradeVenueArtwork } from '../markets/venueLooks';
import { displayMoney } from '../money/format';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { withHaptic } from '../ui/withHaptic';
import { receiptRouteLabel } from './quotedSavings';
import { RouteBreakdown } from './RouteBreakdown';
import { SavingBreakdown } from './SavingBreakdown';
import { TrendUp } from './TrendUp';
import type { QuotedSaving, RouteLeg, TradeAction } from './venueReviewTypes';

/**
 * The open flag has an effect only together with onToggle: without a handler the line stays plain
 * text and the breakdown isn't drawn, even if open is true.
 */
type Props = {
  route: readonly RouteLeg[];
  saving: QuotedSaving | null;
  action: TradeAction;
  open?: boolean;
  onToggle?: () => void;
};

/** Where an order was filled, and what the Auto route saved. */
export function FilledRoute({ route, saving, action, open = false, onToggle }: Props) {
  // Made once and used in both places: by itself for a short route, or as the last part of the
  // card.
  const saved = saving ? <SavingLine saving={saving} open={open} onToggle={onToggle} /> : null;
  // An order filled at one venue has no split to explain, so the card is left out. With no saving
  // either, this returns null.
  if (route.length < 2) return saved;
  // Just the first two legs are looked at, and a venue without artwork drops out of the list. The
  // pair is drawn only if both are there: in a route of three whose second leg has none, the third
  // doesn't step in and the card goes without pictures.
  const artworks = route.slice(0, 2).flatMap(({ venue }) => tradeVenueArtwork(venue) ?? []);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        {artworks.length === 2 ? (
          <View {...unspoken} style={styles.artworks}>
            {artworks.map(({ header }, place) => (
              <Image
                key={header}
                source={header}
                contentFit="contain"
                style={[styles.artwork, { left: place * 20 }]}
              />
            ))}
          </View>
        ) : null}
        <View style={styles.titles}>
          <Text style={styles.title}>
            {action === 'buy' ? 'Filled' : 'Sold'} across {route.length} venues
          </Text>
          <Text style={styles.subtitle}>Auto routing</Text>
        </View>
      </View>
      <RouteBreakdown route={route} action={action} flat />
      {saved}
    </View>
  );
}

type SavingLineProps = { saving: QuotedSaving; open: boolean; onToggle?: () => void };

/**
 * The content is shared by the plain and the pressable form. Both carry the same label, so a
 * screen reader gets one sentence and not the pieces of text.
 */
function SavingLine({ saving, open, onToggle }: SavingLineProps) {
  const saved = displayMoney(saving.savedUsd);
  const label = `Saved ${saved} versus ${saving.name} alone, at quote`;
  const content = (
    <>
      <TrendUp size={16} />
      <Text style={styles.line}>
        <Text style={styles.saved}>Saved {saved}</Text> vs {saving.name} alone, at quote
      </Text>
    </>
  );
  if (!onToggle) {
    return (
      <View accessible accessibilityLabel={label} style={styles.saving}>
        {content}
      </View>
    );
  }
  // The breakdown is a sibling of the button, not a child, so that its rows can be read one by one
  // and a tap on them doesn't fold it.
  return (
    <View>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityHint="Shows how the saving is worked out."
        accessibilityState={{ expanded: open }}
        hitSlop={4}
        onPress={withHaptic(() => onToggle())}
        style={[styles.saving, open && styles.joined]}
      >
        {content}
        <Text style={[styles.chevron, open && styles.turned]}>›</Text>
      </InteractionPressable>
      {open ? (
        <SavingBreakdown
          saving={saving}
          routeLabel={receiptRouteLabel(saving)}
          style={styles.panel}
        />
      ) : null}
    </View>
  );
}

/**
 * Some numbers depend on each other. The second picture starts at 20 and is 32 wide, which makes
 * the 52 of artworks. While unfolded, joined squares off the lower corners of the line, and panel
 * continues it with the same colour, side padding and a radius of 14 at the bottom.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    gap: 14,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  artworks: { width: 52, height: 32 },
  artwork: { position: 'absolute', width: 32, height: 32 },
  titles: { flex: 1 },
  title: { ...textStyles.bodyStrong, color: colors.textHigh },
  subtitle: { ...textStyles.footnote, color: colors.textMid },
  saving: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 14,
    backgroundColor: colors.onBrand,
  },
  joined: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  line: { ...textStyles.caption, flex: 1, color: colors.alphaWhite83 },
  saved: { fontFamily: fonts.bold, color: colors.brand },
  chevron: { ...textStyles.subheading, color: colors.alphaWhite70 },
  turned: { transform: [{ rotate: '90deg' }] },
  panel: {
    paddingHorizontal: 12,
    paddingBottom: 12,
    borderBottomLeftRadius: 14,
    borderBottomRightRadius: 14,
    backgroundColor: colors.onBrand,
  },
});
