/*
 * Lists the outcomes of a market, and decides row by row between a card that can be traded and a
 * plain row with the result. The place of a row in the view's outcomes ties everything together:
 * the resolution's arrays and the live view are both read by it. A traded row gathers its live
 * figures, holdings, holders and note, and passes them to OutcomeCard. Which cards are open is
 * remembered in a set owned by the list, as rows far from the screen may be taken down.
 */
import { memo, useState } from 'react';
import { type Animated, StyleSheet, View } from 'react-native';
import type { TradeSideName } from '../money/marketSides';
import { discoveryStyles } from '../ui/discoveryStyles';
import { NearRows } from '../ui/NearRows';
import { holdersFor, withNotes } from './holders/holderRows';
import { useHolders } from './holders/holders';
import { MoreButton } from './MoreButton';
import { resultLabel } from './marketResolution';
import { useNotes } from './notes/notes';
import { OutcomeCard } from './OutcomeCard';
import { openTrade } from './openTrade';
import { usePage } from './page';
import { useLiveView } from './pageLive';
import { FIRST_ROWS, type MarketPageOutcome, rowSideNames } from './pageView';
import { canTradeOutcome, rowState } from './positions/heldSides';
import { ResolvedOutcomeRow } from './ResolvedOutcomeRow';
import { levelNote } from './round/cryptoMarket';
import { useSpot } from './round/useSpot';
import { canBuyOn } from './rowPurchase';
import { rowBuyRoute } from './tradeRoutes';

const GAP = 12;

/** The outcomes of a market, one card each. */
export const OutcomeList = memo(function OutcomeList({ scrollY }: { scrollY: Animated.Value }) {
  const { view, resolution, expanded, toggleExpanded } = usePage();
  const { outcomes } = view;
  // Zero or less when all outcomes fit in the first rows; there is then no button for more.
  const further = outcomes.length - FIRST_ROWS;
  // An end of undefined keeps the whole list. The cut is made from the start, so place is still
  // the index in the full list. The key falls back to name and place, which keeps rows of equal
  // name apart.
  const rows = outcomes
    .slice(0, expanded ? undefined : FIRST_ROWS)
    .map((row, place) => ({ row, place, key: row.seriesId ?? `${row.name}-${place}` }));
  // Made once and then changed in place: adding or removing a card doesn't draw the list again.
  const [opened] = useState(() => new Set<string>());
  return (
    <View style={styles.list}>
      <NearRows
        items={rows}
        keyOf={({ key }) => key}
        renderRow={({ row, place, key }) =>
          resolution.rowCanTrade[place] ? (
            <TradedRow place={place} rowKey={key} opened={opened} />
          ) : (
            <View style={[discoveryStyles.card, styles.ended]}>
              <ResolvedOutcomeRow
                outcome={row}
                result={resolution.results[place] ?? null}
                resultLabel={resultLabel(view, resolution, place)}
              />
            </View>
          )
        }
        gap={GAP}
        scrollY={scrollY}
      />
      {further > 0 ? (
        <MoreButton further={further} expanded={expanded} onPress={toggleExpanded} />
      ) : null}
    </View>
  );
});

/** Buys a side of a row, unless that has ended since the button was drawn. */
function useBuyRow() {
  const { view, resolution } = usePage();
  return (row: MarketPageOutcome, side: TradeSideName) => {
    // Either check may fail, giving no route, and the press then does nothing.
    const route = canTradeOutcome(view, resolution, row) && rowBuyRoute(view, row, side);
    if (route) openTrade(route);
  };
}

type TradedRowProps = {
  place: number;
  rowKey: string;
  /** The cards whose holders are open: they stay so while they are too far away to be drawn. */
  opened: Set<string>;
};

const TradedRow = memo(function TradedRow({ place, rowKey, opened }: TradedRowProps) {
  const { view, viewer, held, conditionId, followedIds } = usePage();
  // Undefined when the live list has no row at this place. The hooks below must still run in the
  // same order, so they accept a missing row and the return comes after them.
  const row = useLiveView(({ outcomes }) => outcomes[place]);
  const buy = useBuyRow();
  const holders = useRowHolders(row);
  const { statusOf, request } = useHolders();
  const note = useLevelNote(row?.name ?? '');
  if (!row) return null;

  const { id, name, seriesId, percent, thumb, thumbUri, matches } = row;
  // Only once some ids are followed can a row count as missing from them. The id is put in lower
  // case for the comparison: with '0xab' followed, '0xAB' is found and keeps its price.
  const priceUnavailable =
    followedIds.length > 0 && id !== undefined && !followedIds.includes(id.toLowerCase());
  // Without a buy function rowState has nothing to offer for buying; the card's unbuyable is read
  // from the onBuy that comes back.
  const { owned, ...state } = rowState(row, {
    ...held,
    holdings: viewer.holdings,
    buy: canBuyOn(view, row) ? buy : undefined,
    priceUnavailable,
  });
  // The chart line of this row, matched by series id, or by label where the row has none. Its
  // colour goes to the card's mark.
  const drawn = view.statements.find((statement) =>
    seriesId ? statement.id === seriesId : statement.label === name,
  );
  // Bought or sold, it is a card of its own, with its holders closed.
  const card = `${rowKey} ${owned}`;
  return (
    <View style={[discoveryStyles.card, styles.card, owned && styles.ownedCard]}>
      <OutcomeCard
        key={card}
        name={name}
        category={view.category}
        matches={matches}
        volume={priceUnavailable ? 'Live price unavailable' : note}
        percent={priceUnavailable ? '—' : percent}
        thumb={thumb}
        thumbUri={thumbUri}
        chartColor={drawn?.color}
        chartNoOne={drawn?.neutral}
        sideNames={rowSideNames(row)}
        owned={owned}
        {...state}
        unbuyable={!state.onBuy}
        saleWaits={viewer.saleWaits}
        holders={holders}
        holdersStatus={conditionId ? statusOf(id) : undefined}
        defaultExpanded={opened.has(card)}
        onExpand={() => {
          // Remembered under the card's key, so a card drawn anew starts open through
          // defaultExpanded.
          opened.add(card);
          request(id);
        }}
        onCollapse={() => opened.delete(card)}
      />
    </View>
  );
});

function useRowHolders(row: MarketPageOutcome | undefined) {
  const { viewer, held, openPost } = usePage();
  const { byOutcome } = useHolders();
  const { list } = useNotes();
  // An empty result becomes undefined too, so the card then goes by the holders' status alone.
  if (!row) return undefined;
  const rows = holdersFor(row.name, byOutcome, viewer, held.reasonText, row.id);
  return rows.length > 0 ? withNotes(rows, list ?? [], openPost) : undefined;
}

/** On a ladder of a coin's prices, how far the rung is from the price of this moment. */
function useLevelNote(rung: string): string | undefined {
  const { view } = usePage();
  // Any category containing "crypto" in either case counts, but only for markets of kind 'multi'.
  // Other rows get no note.
  const isPriceLadder = view.kind === 'multi' && /crypto/i.test(view.category);
  return useSpot((spot) => (spot && isPriceLadder ? levelNote(rung, spot.usd) : undefined));
}

const styles = StyleSheet.create({
  list: { gap: GAP },
  card: { padding: 12 },
  ended: { padding: 7 },
  // Room for the bubble over the card.
  ownedCard: { marginTop: 8 },
});
