import { sameText } from '../lib/sameText';
import type { Holding } from '../markets/holding';
import { sideIndexNamed, sideName, type TradeSideName } from '../money/marketSides';
import type { MarketPageOutcome, MarketPageView } from './pageView';
import { type BuyRoute, buyQuoteDestination } from './tradeRoutes';

type Side = { name: string; price: string; available: boolean };

/** A coin's market, whose two sides are bought on one card. */
export type BothSidesCard = {
  yesRow: MarketPageOutcome;
  yes: Side;
  no: Side;
  /** The side that the viewer holds, under the name that the position gives it. */
  held?: { side: TradeSideName; name: string };
};

export function bothSidesCard(
  { outcomes }: Pick<MarketPageView, 'outcomes'>,
  position: Holding | null,
  isAvailable: (outcome: string) => boolean,
): BothSidesCard | null {
  const [only] = outcomes.length === 1 ? outcomes : [];
  const yesRow = only ?? outcomes.find(({ buySide }) => buySide === 'yes');
  const noRow = outcomes.find(({ buySide }) => buySide === 'no');
  if (!yesRow || !(only || noRow)) return null;
  const noName = noRow?.name ?? (sameText(yesRow.name, 'up') ? 'Down' : 'No');
  const side = (name: string, price: string): Side => {
    const available = isAvailable(name);
    return { name, price: available ? price : '—', available };
  };
  const heldName = position && (position.outcome || yesRow.name);
  const heldSide = sideName(sideIndexNamed(heldName, [yesRow.name, noName]));
  return {
    yesRow,
    yes: side(yesRow.name, yesRow.yesPrice),
    no: side(noName, noRow?.yesPrice ?? yesRow.noPrice),
    ...(heldName && { held: { side: heldSide ?? 'no', name: heldName } }),
  };
}

/** The market is bought by its first row whatever the side: `side` alone tells which. */
export function sideBuyRoute(
  view: MarketPageView,
  { yesRow, yes, no }: BothSidesCard,
  side: TradeSideName,
): BuyRoute {
  const { pathname, params } = buyQuoteDestination(view, yesRow, side);
  return { pathname, params: { ...params, yesLabel: yes.name, noLabel: no.name } };
}
