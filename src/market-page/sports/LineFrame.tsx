import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { haptics } from '../../platform/haptics';
import { discoveryStyles } from '../../ui/discoveryStyles';
import { LOOKS } from '../buttonLook';
import { type MyPick, myPickBubble } from '../hero/PickBubble';
import { SellButton, TradeButton } from '../OutcomeBuyRow';
import type { SideChoice } from '../positions/heldSides';

/** One side of a line as its button shows it. */
export type SideButton = { label: string; price: string; color?: string; onPress?: () => void };

export const buttonOf = ({ name, price, buy }: SideChoice, color?: string): SideButton => ({
  label: name,
  price,
  color,
  onPress: buy,
});

type Props = {
  held: { onSell: () => void; onBuyMore?: () => void };
  /** The held side, with its price of this moment; none where both are held. */
  side?: SideButton | null;
  saleWaits?: boolean;
};

/** What someone can do with a line of the game that they hold. */
export const HeldButtons = ({ held, side, saleWaits }: Props) => (
  <View style={styles.row}>
    <SellButton waits={saleWaits} onPress={held.onSell} />
    {side ? (
      <TradeButton
        look={LOOKS.yes}
        text={`Buy more ${side.label}`}
        price={side.price}
        onPress={selecting(side.onPress)}
      />
    ) : null}
    {!side && held.onBuyMore ? (
      <TradeButton look={LOOKS.yes} text="Buy more" onPress={selecting(held.onBuyMore)} />
    ) : null}
  </View>
);

/** The card of a line; what the viewer holds of it stands in a bubble on its upper edge. */
export const LineFrame = ({ bubble, children }: { bubble?: MyPick; children: ReactNode }) => (
  <View style={[discoveryStyles.card, styles.card, bubble && styles.heldCard]}>
    {bubble ? myPickBubble(bubble, styles.bubble) : null}
    {children}
  </View>
);

/** A press that chooses a side, and is felt as a choice. */
export const selecting = (choose?: () => void) => () => {
  haptics.selection();
  choose?.();
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  card: { padding: 12, gap: 10 },
  heldCard: { marginTop: 14, paddingTop: 22 },
  bubble: { top: -14, right: 12 },
});
