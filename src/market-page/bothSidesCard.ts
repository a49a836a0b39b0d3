import { sameText } from '../lib/sameText';
import type { Holding } from '../markets/holding';
import type { MarketPageOutcome, MarketPageView, TradeSideName } from './pageView';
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

const isYesRow = ({ name }: MarketPageOutcome) => /^(?:yes|up)$/i.test(name);

export function bothSidesCard(
  { outcomes }: Pick<MarketPageView, 'outcomes'>,
  position: Holding | null,
  isAvailable: (outcome: string) => boolean,
): BothSidesCard | null {
  const yesRow = outcomes.find(isYesRow) ?? outcomes[0];
  if (!yesRow) return null;
  const noRow = outcomes.find(({ name }) => name !== yesRow.name);
  const side = (name: string, price: string): Side => {
    const available = isAvailable(name);
    return { name, price: available ? price : '—', available };
  };
  const noName = noRow?.name ?? (sameText(yesRow.name, 'up') ? 'Down' : 'No');
  const heldName = position && (position.outcome || yesRow.name);
  return {
    yesRow,
    yes: side(yesRow.name, yesRow.yesPrice),
    no: side(noName, noRow?.yesPrice ?? yesRow.noPrice),
    ...(heldName && {
      held: { side: sameText(heldName, yesRow.name) ? 'yes' : 'no', name: heldName },
    }),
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
