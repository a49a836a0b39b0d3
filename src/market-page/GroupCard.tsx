/*
 * Joins a group of lines to the page's state and live prices, and hands the result to a card that
 * only draws. Both sides are worked out from the live lines, turned into choices with a name,
 * price and buy action, then matched with the viewer's holdings. Picking another value goes back
 * to the game under the group's key.
 */
import { memo } from 'react';
import { usePage } from './page';
import { useLive } from './pageLive';
import { heldOnLine, type SideChoice } from './positions/heldSides';
import { useBuyLine } from './sports/LineCard';
import { buttonOf } from './sports/LineFrame';
import { LineGroupCard } from './sports/LineGroupCard';
import type { LineGroup } from './sports/lineGroups';
import { type GroupSide, groupBuyRoute, groupSides } from './sports/sportsCards';
import { useTeamColors } from './sports/teamColors';

type Props = {
  group: LineGroup;
  /** The shown line no longer trades. */
  ended?: boolean;
};

/**
 * Holdings speak of yes and no, the card of left and right; yes is the left side throughout.
 */
const PLACES = { yes: 'left', no: 'right', both: 'both' } as const;

/** A group of the game's lines at prices of this moment. */
export const GroupCard = memo(function GroupCard({ group, ended = false }: Props) {
  const { game, viewer, held: actions } = usePage();
  const { key, market, label, volumeLabel, values, selected, heldValues } = group;
  const { left, right } = useLive((lines) => groupSides(group, lines));
  const push = useBuyLine();
  const colorOf = useTeamColors();
  const choice = (side: GroupSide | undefined) =>
    side && {
      name: side.label,
      price: side.price,
      // The route is built at the press, from the side as it was last drawn.
      buy: () => push(market, groupBuyRoute(group, side)),
    };
  // Either side can supply the labels of both, so one missing side does no harm; with neither,
  // both labels are undefined.
  const { yesLabel, noLabel } = left ?? right ?? {};
  const sides = { yes: choice(left), no: choice(right) };
  const line = { id: market.conditionId, yesLabel, noLabel, ...sides };
  // An ended line offers neither sale nor purchase, yet its values are still passed on.
  const held = ended ? undefined : heldOnLine(line, viewer.holdings, actions);
  const shown = (side: SideChoice | undefined) =>
    side && !ended ? buttonOf(side, colorOf(side.name)) : null;
  return (
    <LineGroupCard
      label={label}
      volumeLabel={volumeLabel}
      values={values}
      selected={selected}
      heldValues={heldValues}
      left={shown(sides.yes)}
      right={shown(sides.no)}
      held={held && { ...held, side: PLACES[held.side] }}
      saleWaits={viewer.saleWaits}
      onSelect={(value) => game?.pick(key, value)}
    />
  );
});
