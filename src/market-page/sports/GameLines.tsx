/*
 * Draws the lines of a game's chosen tab: those that trade as cards, then those that have ended as
 * results, then groups of lines that differ by a number. useTabLines joins the page's records with
 * the winners that the live books tell, and one `resolutionOf` decides how each line stands, so
 * lists and rows agree. Presses go through useLineTrades, which finds the market of the line again
 * and hands it to useBuyLine for a last check.
 */
import { memo, useCallback, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { sameText } from '../../lib/sameText';
import type { TradeSideName } from '../../money/marketSides';
import type { BoardMarket } from '../../server/records/markets';
import { discoveryStyles } from '../../ui/discoveryStyles';
import { Notice } from '../../ui/Notice';
import { BusyLine } from '../BusyLine';
import { GroupCard } from '../GroupCard';
import { MoreButton } from '../MoreButton';
import { usePage } from '../page';
import { useLive } from '../pageLive';
import { FIRST_ROWS } from '../pageView';
import { heldOnLine } from '../positions/heldSides';
import { ResolvedOutcomeRow } from '../ResolvedOutcomeRow';
import { type HeldMark, useBuyLine } from './LineCard';
import { boardQuestion, type LineGroup } from './lineGroups';
import {
  lineResolution,
  resultName,
  resultVolume,
  type SportsCardResolution,
  sportsResult,
} from './lineResolution';
import { SportLines } from './SportLines';
import type { SportLineRow } from './sportLineRow';
import { lineBuyRoute, tabLines } from './sportsCards';

/** The lines of the game's chosen tab. */
export const GameLines = memo(function GameLines() {
  const { conditionId, game } = usePage();
  // A page without a market id has no board to wait for, so this must come before the loading
  // notice.
  if (!conditionId) return <SportLines />;
  if (!game?.board) {
    return game?.unavailable ? (
      <Notice title="Lines are unavailable for this match right now." />
    ) : (
      <BusyLine text="Loading lines" />
    );
  }
  if (!game.tab) return <Notice title="No lines posted for this match yet." />;
  // The key mounts the list afresh when the tab's label changes, so state inside its cards does
  // not pass to another tab.
  return <TabLines key={game.tab.label} />;
});

/** What trades of the tab, and what is over; told by the books as soon as they know. */
function useTabLines() {
  const { view, resolution, viewer, game } = usePage();
  const markets = game?.tab?.markets;
  // Winners stand in the order of the tab's markets, because `resolutionOf` looks one up by the
  // market's place. It finds that place by identity: a copy of a market gets -1, and so no winner
  // from the books.
  const winners = useLive(({ decidedWinner }) =>
    markets?.map(({ conditionId }) => decidedWinner(conditionId)),
  );
  // The ids are put in lower case, so a lookup in this set has to use lower case too.
  const held = useMemo(
    () => new Set(viewer.holdings.map(({ conditionId }) => conditionId?.toLowerCase() ?? '')),
    [viewer.holdings],
  );
  const resolutionOf = useCallback(
    (market: BoardMarket) =>
      lineResolution(
        market,
        { view, resolution },
        () => winners?.[markets?.indexOf(market) ?? -1] ?? null,
      ),
    [view, resolution, winners, markets],
  );
  // A newly decided winner changes `resolutionOf`, which builds the cards and groups anew. Until
  // board and tab are there, both lists are empty.
  const lines = useMemo(() => {
    if (!game?.board || !game.tab) return { cards: [], groups: [] };
    const { board, tab, picks, ownProp } = game;
    const context = { board, tab, picks, held, gameKey: view.gameKey };
    return tabLines(context, ownProp, resolutionOf);
  }, [game, view.gameKey, held, resolutionOf]);
  return { ...lines, resolutionOf };
}

/** What can be done with a line, unless it has ended since its button was drawn. */
function useLineTrades() {
  const { game, viewer, held: actions } = usePage();
  const push = useBuyLine();
  const buy = (line: SportLineRow, side: TradeSideName) => {
    // The market is looked up at the press; if the tab no longer has it, nothing is bought.
    const market = game?.tab?.markets.find(({ conditionId }) => sameText(conditionId, line.id));
    if (market) push(market, lineBuyRoute(market, line, side));
  };
  const held = (line: SportLineRow): HeldMark | undefined => {
    const { yesLabel = 'Yes', noLabel = 'No', yesPrice, noPrice } = line;
    const yes = { name: yesLabel, price: yesPrice, buy: () => buy(line, 'yes') };
    const no = { name: noLabel, price: noPrice, buy: () => buy(line, 'no') };
    // Each side goes in with its name, price and purchase already bound to this line. Whether a
    // sale waits is known to the viewer's record and is added to the mark afterwards.
    const mark = heldOnLine({ ...line, yes, no }, viewer.holdings, actions);
    return mark && { ...mark, saleWaits: viewer.saleWaits };
  };
  return { buy, held };
}

function TabLines() {
  const { game } = usePage();
  const { buy, held } = useLineTrades();
  const { cards, groups, resolutionOf } = useTabLines();
  if (!game?.tab) return null;
  const { unfolded, toggleUnfolded, ownProp, tab } = game;
  // Cards take the first places and groups fill what is left. If FIRST_ROWS were 4, then 3 cards
  // and 5 groups would show 3 cards and 1 group, with 4 further. The count does not depend on
  // unfolding, so the button stays to fold the list again.
  const further = cards.length + groups.length - FIRST_ROWS;
  // An undefined end makes slice take the whole list. A card whose market is not in the tab is
  // dropped.
  const entries = cards.slice(0, unfolded ? undefined : FIRST_ROWS).flatMap((card) => {
    const market = tab.markets.find(({ conditionId }) => sameText(conditionId, card.id));
    return market ? [{ card, market, state: resolutionOf(market) }] : [];
  });
  const traded = entries.filter(({ state }) => state.canTrade);
  const ended = entries.filter(({ state }) => !state.canTrade);
  // Compared by identity with the first line that still trades, so a prop that has ended brings no
  // label.
  const isPropFirst = ownProp !== undefined && traded[0]?.market === ownProp;
  return (
    <View style={styles.list}>
      {traded.length > 0 ? (
        <SportLines
          lines={traded.map(({ card }) => card)}
          sortLabel={isPropFirst ? 'Selected prop first' : undefined}
          onBuy={buy}
          held={held}
        />
      ) : null}
      {ended.map(({ card, market, state }) => (
        <EndedLine
          key={market.conditionId}
          name={card.settledTitle || card.marketTitle || card.title}
          volume={card.volume}
          state={state}
        />
      ))}
      {groups
        .slice(0, unfolded ? undefined : Math.max(0, FIRST_ROWS - cards.length))
        .map((group) => (
          <Group key={group.key} group={group} state={resolutionOf(group.market)} />
        ))}
      {further > 0 ? (
        <MoreButton further={further} expanded={unfolded} onPress={toggleUnfolded} />
      ) : null}
    </View>
  );
}

/**
 * When the shown line has ended, the card stays above its result as long as the group has other
 * values, since its picker is the way to them. With a single value only the result is drawn.
 */
function Group({ group, state }: { group: LineGroup; state: SportsCardResolution }) {
  const { game } = usePage();
  if (state.canTrade) return <GroupCard group={group} />;
  return (
    <>
      {group.values.length > 1 ? <GroupCard group={group} ended /> : null}
      <EndedLine
        name={boardQuestion(group.market, game?.board?.title ?? '')}
        volume={group.volumeLabel}
        state={state}
      />
    </>
  );
}

type EndedProps = { name: string; volume: string | null; state: SportsCardResolution };

const EndedLine = ({ name, volume, state }: EndedProps) => (
  <View style={[discoveryStyles.card, styles.ended]}>
    <ResolvedOutcomeRow
      outcome={{ name, volume: resultVolume(volume, state) }}
      result={sportsResult(state)}
      resultLabel={resultName(state)}
    />
  </View>
);

const styles = StyleSheet.create({
  list: { gap: 12 },
  ended: { padding: 7 },
});
