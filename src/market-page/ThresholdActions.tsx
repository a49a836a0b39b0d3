/*
 * Draws the buy and sell buttons of a market whose two sides fit on one card, and opens the trade
 * screen for the side that is pressed. The live view, the order book and the round, if there is
 * one, are joined by bothSidesCard into names, prices and availability; where it gives null,
 * nothing is drawn. While a side is held, the row offers a sale beside a further purchase of that
 * side. A round limits buying twice: once when the buttons are drawn and again at the press.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AnimatedMarketPrice } from '../markets/AnimatedMarketPrice';
import type { TradeSideName } from '../money/marketSides';
import { haptics } from '../platform/haptics';
import { ROUND_CLOSING_NOTE } from '../rounds/roundRules';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, fonts, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { bothSidesCard, sideBuyRoute } from './bothSidesCard';
import { type ButtonLook, LOOKS, sideLook } from './buttonLook';
import { openTrade } from './openTrade';
import { usePage } from './page';
import { useLive, useLiveView } from './pageLive';
import { canTradeOutcome } from './positions/heldSides';
import { bookAsk } from './sports/liveLines';

/** What a round adds to the rules of buying. */
export type RoundBuys = {
  /** Its last seconds have begun. */
  closing: boolean;
  /**
   * Read while drawing: a side that fails it shows a dash for its price and its button is
   * disabled.
   */
  isAvailable: (side: string) => boolean;
  /** Asked at the press itself. */
  mayBuy: (side: string) => boolean;
};

/** A coin's market: both of its sides on one row of buttons. */
export const ThresholdActions = memo(function ThresholdActions({ round }: { round?: RoundBuys }) {
  // The page's own view makes the route and decides whether a trade may open; the names and prices
  // on the buttons come from the live view below.
  const { view, resolution, viewer, held } = usePage();
  const liveView = useLiveView((live) => live);
  // One flag for each live outcome, in the same order, so that a side's flag can be found by the
  // place of its name. Only an ask of exactly null marks a side as unsold.
  const isUnsold = useLive((lines) =>
    liveView.outcomes.map(({ name }) => bookAsk(lines, view.key, name) === null),
  );
  // A name that no row has, such as the "No" that bothSidesCard makes up for a market of one row,
  // is at place -1. No flag stands there, so only the round can bar that side.
  const card = bothSidesCard(liveView, viewer.position, (side) => {
    const place = liveView.outcomes.findIndex(({ name }) => name === side);
    return !isUnsold[place] && (round?.isAvailable(side) ?? true);
  });
  // This return stays below the hooks, which must run in the same order whether or not there is a
  // card.
  if (!card) return null;

  // The round is asked again because it may have moved on since the last draw. The haptic follows
  // both checks, so a refused press gives no feedback and opens nothing.
  const buy = (side: TradeSideName) => {
    if (round && !round.mayBuy(card[side].name)) return;
    if (!canTradeOutcome(view, resolution, card.yesRow)) return;
    haptics.selection();
    openTrade(sideBuyRoute(view, card, side));
  };
  // The label must match exactly. Without a match the colour is undefined, and sideLook falls back
  // on the look of the side.
  const colorOf = (name: string) => view.statements.find(({ label }) => label === name)?.color;
  // The button of a held side has the "yes" look even when "No" is held, because it stands beside
  // the sale button with the "no" look. Only a round gives a price scope, and only then does the
  // price slide.
  const button = (side: TradeSideName, text: string) => (
    <SideButton
      key={side}
      look={card.held ? LOOKS.yes : sideLook(card[side].name, side, colorOf(card[side].name))}
      text={text}
      price={card[side].price}
      priceScope={round && `${view.key}:${side}`}
      disabled={!card[side].available || round?.closing}
      onPress={() => buy(side)}
    />
  );
  // A constant keeps its narrowed type inside the press handler, so held.sell gets a position that
  // can't be null.
  const { position } = viewer;
  return (
    <View style={styles.card}>
      <View style={styles.row}>
        {position && card.held ? (
          <>
            <SideButton
              look={LOOKS.no}
              text="Sell position"
              busy={viewer.saleWaits}
              onPress={withHaptic(() => held.sell(position))}
            />
            {button(card.held.side, `Buy more ${card.held.name}`)}
          </>
        ) : (
          (['no', 'yes'] as const).map((side) => button(side, `Buy ${card[side].name}`))
        )}
      </View>
      {round?.closing ? <Text style={styles.closing}>{ROUND_CLOSING_NOTE}</Text> : null}
    </View>
  );
});

type ButtonProps = {
  look: ButtonLook;
  text: string;
  price?: string;
  /** Lets the price slide to its next value. */
  priceScope?: string;
  disabled?: boolean;
  busy?: boolean;
  onPress?: () => void;
};

/**
 * With a scope the price is drawn twice: an invisible copy takes up the room, and the sliding one
 * lies over it. The copy turns each digit into 8, so "42¢" is measured as "88¢" and the room stays
 * the same while only digits change. The label read aloud is made from the real price.
 */
function SideButton(props: ButtonProps) {
  const { look, text, price, priceScope, disabled = false, busy = false, onPress } = props;
  const ink = { color: look.ink };
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={price ? `${text} ${price}` : text}
      accessibilityState={{ disabled, busy }}
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, { backgroundColor: look.ground }, disabled && styles.disabled]}
    >
      <Text style={[styles.text, ink]}>{text}</Text>
      {price ? (
        <View>
          <Text style={[styles.price, ink, priceScope && styles.measure]}>
            {priceScope ? price.replace(/\d/g, '8') : price}
          </Text>
          {priceScope ? (
            <View style={styles.slot}>
              <AnimatedMarketPrice
                value={price}
                scopeKey={priceScope}
                style={[styles.price, ink]}
              />
            </View>
          ) : null}
        </View>
      ) : null}
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  card: { gap: 10 },
  row: { flexDirection: 'row', gap: 8 },
  button: {
    flex: 1,
    minHeight: 52,
    paddingHorizontal: 8,
    paddingVertical: 4,
    flexDirection: 'row',
    // A price that doesn't fit beside its side stands under it.
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    justifyContent: 'center',
    columnGap: 5,
    borderRadius: 16,
  },
  disabled: { opacity: 0.45 },
  text: { flexShrink: 1, ...textStyles.bodyStrong, textAlign: 'center' },
  price: {
    ...textStyles.bodyStrong,
    fontFamily: fonts.regular,
    fontVariant: ['tabular-nums'],
  },
  // The sliding price keeps room for more digits, which must not push the words off the middle.
  measure: { opacity: 0 },
  // Reaches over the button beside it, whose presses it must not take.
  slot: { position: 'absolute', width: '300%', alignItems: 'flex-start', pointerEvents: 'none' },
  closing: {
    ...textStyles.caption,
    paddingHorizontal: 40,
    textAlign: 'center',
    color: colors.textMid,
  },
});
