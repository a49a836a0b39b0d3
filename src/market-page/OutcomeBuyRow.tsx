import { StyleSheet, Text, View } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from '../ui/InteractionPressable';
import { usePageWidth } from '../ui/pageWidth';
import { colors, fonts, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { type ButtonLook, LOOKS, sideLook } from './buttonLook';

type BuySide = 'yes' | 'no';

/** On a phone of less width, most teams' lines have no room beside their price at the full size. */
const NARROW = 375;

export type OutcomeBuyRowProps = {
  name: string;
  /** Offers that side alone; `yesPrice` is then its price. */
  buySide?: BuySide;
  /** What the two sides of a line are called, in place of Yes and No. */
  sideNames?: { yes: string; no: string };
  /** The colours of the two sides where they have names of their own. */
  sideColors?: { yes?: string; no?: string };
  /** The colour of the outcome's line in the chart. */
  chartColor?: string;
  yesPrice: string;
  noPrice: string;
  onBuy?: (side: BuySide) => void;
  /** What the buttons would buy can't be told, so that there are none. */
  unbuyable?: boolean;
  /** The viewer holds the outcome. */
  owned?: boolean;
  onSell?: () => void;
  saleWaits?: boolean;
  onBuyMore?: () => void;
};

export function OutcomeBuyRow(props: OutcomeBuyRowProps) {
  const { name, buySide, sideNames, sideColors, chartColor, yesPrice, noPrice } = props;
  const { onBuy, unbuyable, owned, onSell, saleWaits, onBuyMore } = props;
  if (!owned && unbuyable) return null;
  const buy = (side: BuySide) => () => {
    haptics.selection();
    onBuy?.(side);
  };

  if (owned) {
    return (
      <View style={styles.row}>
        <SellButton waits={saleWaits} onPress={onSell} />
        {onBuyMore ? (
          <TradeButton
            look={LOOKS.yes}
            text="Buy more"
            onPress={() => {
              haptics.selection();
              onBuyMore();
            }}
          />
        ) : null}
        {onBuyMore || unbuyable ? null : (
          <TradeButton
            look={LOOKS.yes}
            text="Buy more"
            price={yesPrice}
            onPress={buy(buySide ?? 'yes')}
          />
        )}
      </View>
    );
  }
  if (buySide) {
    const text = `Buy ${name}`;
    return (
      <View style={styles.row}>
        <TradeButton
          look={sideLook(name, buySide, chartColor)}
          text={text}
          label={text}
          price={yesPrice}
          onPress={buy(buySide)}
        />
      </View>
    );
  }
  return (
    <View style={styles.row}>
      {(['no', 'yes'] as const).map((side) => {
        const sideName = sideNames?.[side] ?? (side === 'no' ? 'No' : 'Yes');
        const text = `Buy ${sideName}`;
        return (
          <TradeButton
            key={side}
            look={sideLook(sideName, side, sideColors?.[side])}
            text={text}
            label={sideNames && text}
            price={side === 'no' ? noPrice : yesPrice}
            onPress={buy(side)}
          />
        );
      })}
    </View>
  );
}

type TradeButtonProps = {
  look: ButtonLook;
  text: string;
  price?: string;
  /** Spoken in place of the text; the price follows it. */
  label?: string;
  busy?: boolean;
  onPress?: () => void;
};

/** It grows with its text: neither the side nor the price may be cut. */
export function TradeButton({ look, text, price, label, busy = false, onPress }: TradeButtonProps) {
  const isNarrow = usePageWidth() < NARROW;
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityValue={label && price ? { text: price } : undefined}
      accessibilityState={{ busy }}
      onPress={onPress}
      style={[styles.button, { backgroundColor: look.ground }]}
    >
      <Text style={[styles.text, isNarrow && styles.narrow, { color: look.ink }]}>
        {text}
        {price === undefined ? null : <Text style={styles.price}> {price}</Text>}
      </Text>
    </InteractionPressable>
  );
}

type SellButtonProps = { waits?: boolean; onPress?: () => void };

export const SellButton = ({ waits, onPress }: SellButtonProps) => (
  // Android reads out "busy" alone where there is no label.
  <TradeButton
    look={LOOKS.no}
    text="Sell position"
    label="Sell position"
    busy={waits}
    onPress={withHaptic(onPress)}
  />
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8, borderRadius: 16, backgroundColor: colors.white },
  button: {
    flex: 1,
    minHeight: 48,
    paddingHorizontal: 4,
    paddingVertical: 4,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: {
    ...textStyles.bodyStrong,
    textAlign: 'center',
  },
  narrow: { fontSize: 14, letterSpacing: -0.28 },
  price: { fontFamily: fonts.regular, fontVariant: ['tabular-nums'] },
});
