/*
 * Shows one line of a group, with a picker for the others when there is more than one value. Live
 * prices give the two sides; these serve both to find what the viewer holds on the line and to
 * build the buttons. A held line shows its holding's buttons in place of the buy buttons, and an
 * ended line shows neither. The picker stays in all these cases, so the viewer can move on to a
 * line that still trades.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TradeButton } from '../markets/OutcomeBuyRow';
import { colors, textStyles } from '../ui/theme';
import { heldOnLine } from './heldSides';
import { useBuyLine } from './LineCard';
import { HeldButtons, LineFrame, selecting, TWO_LINES } from './LineFrame';
import { LinePicker } from './LinePicker';
import type { LineGroup } from './lineGroups';
import { usePage } from './page';
import { useLive } from './pageLive';
import { type GroupSide, groupBuyRoute, groupSides } from './sportsCards';

type Props = {
  group: LineGroup;
  /** The shown line no longer trades; another of the group may. */
  ended?: boolean;
};

/** Lines that differ only by their number: one of them, and the way to the others. */
export const GroupCard = memo(function GroupCard({ group, ended = false }: Props) {
  const { game, viewer, held: actions } = usePage();
  const { key, label, volumeLabel, values, selected, heldValues, market } = group;
  const sides = useSides(group);
  // One side is enough to learn both labels; when both are missing the labels stay undefined.
  const { yesLabel, noLabel } = sides.yes ?? sides.no ?? {};
  // Holdings are matched by the market's condition id together with its labels and sides, so all
  // of them must come from the same shown line.
  const line = { id: market.conditionId, yesLabel, noLabel, ...sides };
  // Ended lines skip the lookup, which also takes the frame out of its held state.
  const held = ended ? undefined : heldOnLine(line, viewer.holdings, actions);
  // A holding on both sides has no single side to pass to its buttons, hence undefined there.
  return (
    <LineFrame held={held}>
      <View>
        <Text numberOfLines={2} style={styles.label}>
          {label}
        </Text>
        {volumeLabel ? <Text style={styles.volume}>{volumeLabel}</Text> : null}
      </View>
      {held ? (
        <HeldButtons held={held} side={held.side === 'both' ? undefined : sides[held.side]} />
      ) : null}
      {held || ended ? null : <SideButtons {...sides} />}
      {values.length > 1 ? (
        <LinePicker
          values={values}
          selected={selected}
          heldValues={heldValues}
          onSelect={(value) => game?.pick(key, value)}
        />
      ) : null}
    </LineFrame>
  );
});

/**
 * Turns the live left and right sides into yes and no choices. A side that is missing stays
 * undefined, and callers must allow for that.
 */
function useSides(group: LineGroup) {
  const { left, right } = useLive((lines) => groupSides(group, lines));
  const push = useBuyLine(group.market);
  // Keeps all fields of the side and adds a name and a buy action bound to this group's market.
  const choice = (side: GroupSide | undefined) =>
    side && { ...side, name: side.label, buy: () => push(groupBuyRoute(group, side)) };
  return { yes: choice(left), no: choice(right) };
}

/**
 * Yes always comes before no. A missing side leaves no gap or disabled button, just the other one.
 */
const SideButtons = ({ yes, no }: ReturnType<typeof useSides>) => (
  <View style={styles.sides}>
    {[yes, no].map((side) =>
      side ? (
        <TradeButton
          key={side.side}
          look={side.side}
          text={side.label}
          price={side.price}
          fit={TWO_LINES}
          onPress={selecting(side.buy)}
        />
      ) : null,
    )}
  </View>
);

const styles = StyleSheet.create({
  label: { ...textStyles.subheading, color: colors.textHigh },
  volume: { ...textStyles.caption, color: colors.textMid },
  sides: { flexDirection: 'row', gap: 8 },
});
