/*
 * Turns a position into the buttons or notes that belong under it. The decision is made in
 * positionOffer; the component maps the kind of offer to what is drawn, and a press pushes the
 * route that came with the offer. Nothing is sold or claimed from here.
 */
import { type Href, router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { venueName } from '../money/venueNames';
import type { AggPosition } from '../server/records/insights';
import { PillButton } from '../ui/PillButton';
import { colors, textStyles } from '../ui/theme';
import { positionOffer, type SaleOptions } from './heldPosition';

/**
 * Everything besides position and venueLabel is passed on to positionOffer as the sale options.
 */
type Props = SaleOptions & {
  position: AggPosition;
  /** Names the venue where one row stands for several positions. */
  venueLabel?: string;
};

/** What a position held at its venues offers: a payout, a sale, or why there is neither. */
export function AggPositionActions({ position, venueLabel, ...options }: Props) {
  const offer = positionOffer(position, options);
  switch (offer.kind) {
    case 'nothing':
      return null;
    case 'note':
      return <Note text={offer.text} />;
    case 'claim':
      return (
        <Action
          label={venueLabel ? `Review payout on ${venueLabel}` : 'Review payout'}
          route={offer.route}
        />
      );
    case 'sell': {
      // One button for the whole sale, whose short label leaves out the venues. The spoken text
      // names the outcome and joins the venues, as in “Sell Yes on A or B” for two.
      const venues = offer.venues.map(venueName).join(' or ');
      return (
        <Action label="Sell" spoken={`Sell ${position.outcome} on ${venues}`} route={offer.route} />
      );
    }
    // A button per sale, then a note per count of dust: two sales and a dust of 1 give two buttons
    // and one note. A restricted account changes the wording of the buttons, not their routes.
    case 'venues':
      return (
        <View style={styles.column}>
          {offer.sales.map(({ leg, route }) => (
            <Action
              key={leg.venueMarketOutcomeId}
              label={`${options.accountRestricted ? 'Review position exit' : 'Sell'} on ${venueName(leg.venue)}`}
              route={route}
            />
          ))}
          {Array.from({ length: offer.dust }, (_, place) => place).map((place) => (
            <Note
              key={place}
              text="Polymarket’s remaining shares are below its 0.01-share sell increment."
            />
          ))}
          {offer.unnamed ? (
            <Note text="This position’s trading identifier is unavailable. Refresh to check again." />
          ) : null}
        </View>
      );
  }
}

const Note = ({ text }: { text: string }) => <Text style={styles.note}>{text}</Text>;

/**
 * What spoken holds goes to PillButton beside the label, for a button whose visible text says too
 * little by itself.
 */
type ActionProps = { label: string; spoken?: string; route: Href };

const Action = ({ label, spoken, route }: ActionProps) => (
  <PillButton label={label} spoken={spoken} onPress={() => router.push(route)} />
);

const styles = StyleSheet.create({
  column: { gap: 8 },
  note: { ...textStyles.caption, color: colors.textMid },
});
