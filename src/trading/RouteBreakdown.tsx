/*
 * Shows how an order is divided among venues: one bar with a segment per leg, and below it a line
 * per leg with its share, price and costs. Both parts walk the same route in the same order and
 * ask routeColor for the colour, so that the dot beside a name matches its segment. A card of its
 * own surrounds it unless flat is set.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayShares } from '../markets/shares';
import { tradeVenueArtwork } from '../markets/venueLooks';
import { displayMoney, displaySharePrice } from '../money/format';
import { Image } from '../ui/Image';
import { colors, fonts, textStyles } from '../ui/theme';
import { percent, routeColor } from './routeLegs';
import type { RouteLeg, TradeAction } from './venueReviewTypes';

type Props = {
  /**
   * Venue serves as the React key in the bar and in the list, so a venue may occur only once in a
   * route.
   */
  route: readonly RouteLeg[];
  action: TradeAction;
  /** Without a heading and corners of its own, for use inside a card. */
  flat?: boolean;
};

/** An order that goes to several venues: the whole as a bar, then leg by leg. */
export function RouteBreakdown({ route, action, flat = false }: Props) {
  // The segments start from a basis of 0 and grow by part, which leaves the width to the parts
  // alone: with 203 points, one gap of 3 and parts of 0.7 and 0.3, they get 140 and 60. A screen
  // reader hears the bar as one image, with percentage and name for each leg. A single leg is
  // first and last at once and is rounded at both ends.
  return (
    <View style={[styles.block, !flat && styles.card]}>
      {flat ? null : (
        <Text accessibilityRole="header" style={styles.heading}>
          {action === 'buy' ? 'Where your shares go' : 'Where your shares sell'}
        </Text>
      )}
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={route.map((leg) => `${percent(leg)} on ${leg.name}`).join(', ')}
        style={styles.bar}
      >
        {route.map((leg, place) => (
          <View
            key={leg.venue}
            style={[
              { flexGrow: leg.part, flexBasis: 0, backgroundColor: routeColor(route, leg.venue) },
              place === 0 && styles.first,
              place === route.length - 1 && styles.last,
            ]}
          />
        ))}
      </View>
      {route.map((leg) => (
        <Leg
          key={leg.venue}
          leg={leg}
          color={routeColor(route, leg.venue)}
          buys={action === 'buy'}
        />
      ))}
    </View>
  );
}

/**
 * Fee and cost appear for purchases only. For a sale the line ends with the average price, and the
 * column at the right stays empty.
 */
function Leg({ leg, color, buys }: { leg: RouteLeg; color: string; buys: boolean }) {
  const artwork = tradeVenueArtwork(leg.venue);
  const details = [`${displayShares(leg.shares)} shares`];
  // An average of 0 would still be shown, since just null and undefined are left out. The fee
  // below is tested for truth instead, so a numeric 0 adds no words.
  if (leg.avgPrice != null) details.push(`avg ${displaySharePrice(leg.avgPrice)}`);
  if (buys && leg.feeUsd) details.push(`fee ${displayMoney(leg.feeUsd)}`);
  return (
    <View style={styles.leg}>
      {artwork ? (
        <Image source={artwork.header} contentFit="contain" style={styles.artwork} />
      ) : null}
      <View style={styles.text}>
        <View style={styles.name}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text numberOfLines={1} style={styles.venue}>
            {leg.name}
          </Text>
          <Text style={styles.part}>{percent(leg)}</Text>
        </View>
        <Text style={styles.details}>{details.join(' · ')}</Text>
      </View>
      {buys && leg.costUsd != null ? (
        <Text style={styles.cost}>{displayMoney(leg.costUsd)}</Text>
      ) : null}
    </View>
  );
}

/**
 * The bar is 10 high and its ends have a radius of 5, half of that, which makes them full half
 * circles. A change of height needs both. In a leg, text takes the room between artwork and cost,
 * and a long venue name shrinks before its percentage does.
 */
const styles = StyleSheet.create({
  block: { width: '100%', gap: 12 },
  card: { padding: 14, borderRadius: 20, backgroundColor: colors.neutralLow },
  heading: {
    ...textStyles.badge,
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: colors.textMid,
  },
  bar: { flexDirection: 'row', gap: 3, height: 10 },
  first: { borderTopLeftRadius: 5, borderBottomLeftRadius: 5 },
  last: { borderTopRightRadius: 5, borderBottomRightRadius: 5 },
  leg: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  artwork: { width: 32, height: 32 },
  text: { flex: 1, gap: 1 },
  name: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  venue: { ...textStyles.bodySmallStrong, flexShrink: 1, color: colors.textHigh },
  part: { ...textStyles.bodySmallStrong, color: colors.textMid },
  details: { ...textStyles.footnote, color: colors.textMid },
  cost: { ...textStyles.bodySmallStrong, fontFamily: fonts.semibold, color: colors.textHigh },
});
