/*
 * Draws one line out of a group, with a picker when the group has more than one value. The card
 * keeps no state: the caller passes the sides and holding of the selected value and learns of
 * another choice through `onSelect`. A holding that can be shown takes the place of the buy
 * buttons.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { TradeSideName } from '../../money/marketSides';
import { colors, textStyles } from '../../ui/theme';
import { sideLook } from '../buttonLook';
import type { MyPick } from '../hero/PickBubble';
import { TradeButton } from '../OutcomeBuyRow';
import { HeldButtons, LineFrame, type SideButton, selecting } from './LineFrame';
import { LinePicker } from './LinePicker';

/** How the viewer holds the shown line. */
export type HeldMark = {
  side: 'left' | 'right' | 'both';
  onSell: () => void;
  /** Where both sides are held. */
  onBuyMore?: () => void;
  bubble?: MyPick;
};

type Props = {
  label: string;
  volumeLabel?: string | null;
  values: readonly number[];
  selected: number | null;
  onSelect: (value: number) => void;
  /** Without sides the shown line no longer trades; another of the group may. */
  left?: SideButton | null;
  right?: SideButton | null;
  held?: HeldMark | null;
  heldValues?: readonly number[];
  saleWaits?: boolean;
};

/**
 * One shared array gives the picker the same reference at each render when no held values are
 * passed.
 */
const NO_VALUES: never[] = [];

/** Lines that differ only by their number: one of them, and the way to the others. */
export function LineGroupCard({
  label,
  volumeLabel,
  values,
  selected,
  onSelect,
  left,
  right,
  held,
  heldValues = NO_VALUES,
  saleWaits,
}: Props) {
  const sides = { left, right, both: null };
  const heldSide = held && sides[held.side];
  // A holding on one side counts only while that side is given. Held on the left with no `left`,
  // the mark is null, and bubble and sell button go; "both" counts even without sides.
  const mark = held?.side === 'both' || heldSide ? held : null;
  return (
    <LineFrame bubble={mark?.bubble}>
      <View>
        <Text numberOfLines={2} style={styles.label}>
          {label}
        </Text>
        {volumeLabel ? <Text style={styles.volume}>{volumeLabel}</Text> : null}
      </View>
      {mark ? <HeldButtons held={mark} side={heldSide} saleWaits={saleWaits} /> : null}
      {!mark && (left || right) ? (
        <View style={styles.sides}>
          {left ? <BuyButton side="yes" {...left} /> : null}
          {right ? <BuyButton side="no" {...right} /> : null}
        </View>
      ) : null}
      {values.length > 1 ? (
        <LinePicker
          values={values}
          selected={selected}
          heldValues={heldValues}
          onSelect={onSelect}
        />
      ) : null}
    </LineFrame>
  );
}

/**
 * Left is drawn as "yes" and right as "no". The side affects only the look; what is bought lies in
 * `onPress`.
 */
const BuyButton = ({
  side,
  label,
  price,
  color,
  onPress,
}: SideButton & { side: TradeSideName }) => (
  <TradeButton
    look={sideLook(label, side, color)}
    text={label}
    price={price}
    onPress={selecting(onPress)}
  />
);

const styles = StyleSheet.create({
  label: { ...textStyles.subheading, color: colors.textHigh },
  volume: { ...textStyles.caption, color: colors.textMid },
  sides: { flexDirection: 'row', gap: 8 },
});
