import { sameText } from '../../lib/sameText';
import { type LiveQuote, sideQuotes } from '../../live/quotes';
import { buyLabel, centsText, chanceText } from '../../markets/chanceText';
import type { MarketPageOutcome, MarketPageView } from '../pageView';

export type BookAsk = { name: string; ask?: number | null };

/** What the live topics say of a market at this moment; nothing that has lapsed. */
export type LiveLines = {
  quotes: (conditionId: string) => readonly LiveQuote[] | undefined;
  freshBookQuotes: (conditionId: string) => readonly BookAsk[] | undefined;
  /** The side that the market's book treats as the winner. */
  decidedWinner: (conditionId: string) => string | null;
};

type Asks = { yes?: number | null; no?: number | null };

/** The one entry of that name; two that share it can't be told apart. */
function onlyNamed<Entry extends { name: string }>(
  entries: readonly Entry[] | undefined,
  name: string,
): Entry | undefined {
  const named = entries?.filter((entry) => sameText(entry.name, name)) ?? [];
  return named.length === 1 ? named[0] : undefined;
}

/** Null when nobody sells that side, undefined when no fresh book tells. */
export const bookAsk = (
  live: Pick<LiveLines, 'freshBookQuotes'>,
  conditionId: string,
  outcome: string,
): number | null | undefined => onlyNamed(live.freshBookQuotes(conditionId), outcome)?.ask;

function livePriceOf(
  row: MarketPageOutcome,
  { key, outcomes }: MarketPageView,
  live: LiveLines,
): { chance?: number; asks: Asks } {
  const { id, name, matches } = row;
  if (id) {
    const { yes, no } = sideQuotes(live.freshBookQuotes(id), matches?.sides);
    return {
      chance: sideQuotes(live.quotes(id), matches?.sides).yes?.price,
      asks: { yes: yes?.ask, no: no?.ask },
    };
  }
  if (name === '—' || onlyNamed(outcomes, name) !== row) return { asks: {} };
  return {
    chance: onlyNamed(live.quotes(key), name)?.price,
    asks: { yes: bookAsk(live, key, name) },
  };
}

/** The view with prices of this moment; the same view while there are none. */
export function withLivePrices(view: MarketPageView, live: LiveLines): MarketPageView {
  const chances = new Map<string, number>();
  let isLive = false;
  const outcomes = view.outcomes.map((row) => {
    if (!row.seriesId) return row;
    const { chance, asks } = livePriceOf(row, view, live);
    if (chance === undefined && asks.yes === undefined && asks.no === undefined) return row;
    isLive = true;
    let { percent, yesPrice, noPrice } = row;
    if (chance !== undefined) {
      chances.set(row.seriesId, chance);
      const cents = Math.round(chance * 100);
      percent = chanceText(chance, row.buySide ? 1 : 0);
      yesPrice = centsText(chance, cents);
      noPrice = centsText(1 - chance, 100 - cents);
    }
    return {
      ...row,
      percent,
      yesPrice: buyLabel(asks.yes, yesPrice),
      noPrice: row.buySide ? row.noPrice : buyLabel(asks.no, noPrice),
    };
  });
  if (!isLive) return view;
  const statements = view.statements.map((statement) => {
    const chance = chances.get(statement.id ?? '');
    if (chance === undefined) return statement;
    return { ...statement, percent: chanceText(chance, view.kind === 'binary' ? 1 : 0) };
  });
  return { ...view, statements, outcomes };
}
