/*
 * Works out what a row or a game's line offers to a viewer who may hold it. rowState and
 * heldOnLine take the same path: narrow the holdings to this market, look for exactly one position
 * of each side, and otherwise accept a single position. A pair leads to dialogs that ask which
 * side is meant, while a single position is sold directly. Holdings that fit neither case count as
 * unclear and get no sale. Nothing is stored here; selling, buying and asking are the caller's
 * functions.
 */
import { sameText } from '../../lib/sameText';
import { isFigure } from '../../lib/shape';
import type { Holding, ReasonText } from '../../markets/holding';
import { displayMoney } from '../../money/format';
import { sideIndexNamed, sideName, sideOf, type TradeSideName } from '../../money/marketSides';
import type { ActionDialogModel } from '../../ui/ActionDialog';
import type { MyPick } from '../hero/PickBubble';
import type { MarketResolution } from '../marketResolution';
import { type MarketPageOutcome, type MarketPageView, rowSideNames } from '../pageView';
import { pickBubble, picksBubble } from './positionViews';

export type HeldActions = {
  sell: (holding: Holding) => void;
  ask: (dialog: ActionDialogModel) => void;
  reasonText: ReasonText;
};

/**
 * A missing buy means that this side can't be bought now; askWhichSide then leaves out the
 * purchase question for both sides.
 */
export type SideChoice = { name: string; price: string; buy?: () => void };
type Pair = { yes: Holding; no: Holding };
type Asked = { onSell: () => void; onBuyMore?: () => void };

export type RowState = Partial<Asked> & {
  owned: boolean;
  buySide?: TradeSideName;
  yesPrice: string;
  noPrice: string;
  onBuy?: (side: TradeSideName) => void;
  bubble?: MyPick;
};

export type HeldLine = Asked & { side: TradeSideName | 'both'; bubble: MyPick };

export type HoldableLine = {
  id?: string;
  yesLabel?: string;
  noLabel?: string;
  title?: string;
  yes?: SideChoice;
  no?: SideChoice;
};

/** The side of a row's own market that is held, by what the venues list or else by its name. */
function sideHeld(
  { id, matches }: MarketPageOutcome,
  { outcome, agg }: Holding,
): TradeSideName | null {
  // A row without a market of its own is one outcome of the page's market, so holding it means
  // holding its yes side.
  if (!id) return 'yes';
  // A row's listing names its yes side, and the position was proven by it.
  const listed = matches?.matchStatus === 'verified' ? (matches.matchedMarkets ?? []) : [];
  // Each venue's share of the position votes: it counts only where the row lists the same venue
  // and market, and says yes if its outcome id is the first one listed, otherwise no.
  const sides = (agg?.venues ?? []).flatMap(({ venue, venueMarketId, venueMarketOutcomeId }) =>
    listed
      .filter((each) => each.venue === venue && each.venueMarketId === venueMarketId)
      .map(({ venueMarketOutcomeIds: [yes] }) => (yes === venueMarketOutcomeId ? 'yes' : 'no')),
  );
  // The votes must agree. If they conflict, or no listing matched, the position's outcome is
  // compared with the row's side names instead.
  const [side, ...others] = new Set(sides);
  if (side && others.length === 0) return side;
  return sideName(sideIndexNamed(outcome, matches?.sides ?? []));
}

export function canTradeOutcome(
  { outcomes }: Pick<MarketPageView, 'outcomes'>,
  { rowCanTrade }: MarketResolution,
  { outcomeId, id, name }: MarketPageOutcome,
): boolean {
  // Rows are matched by the most exact key they have: outcome id, then market id, then name. The
  // position found is the index into rowCanTrade, which runs parallel to the outcomes.
  const place = outcomes.findIndex((row) => {
    if (outcomeId) return row.outcomeId === outcomeId;
    return id ? row.id === id : row.name === name;
  });
  // A row that isn't found gives -1, which reads undefined here and so counts as not tradable.
  return rowCanTrade[place] === true;
}

type NamedRow = Pick<MarketPageOutcome, 'id' | 'name'>;

/** The name of the row that a position belongs to, in lower case. */
export function rowKeyFor(
  { outcomes }: { outcomes: readonly NamedRow[] },
  { conditionId, outcome }: Pick<Holding, 'conditionId' | 'outcome'>,
): string {
  // Without a matching row the position's own outcome serves as the name, and an empty text if it
  // has none.
  const row = outcomes.find(({ id }) => sameText(id, conditionId));
  return (row?.name ?? outcome ?? '').toLowerCase();
}

/** Rows that are markets of their own may share a name. */
export const isHeldOn = (row: NamedRow, holding: Holding): boolean =>
  row.id
    ? sameText(row.id, holding.conditionId)
    : rowKeyFor({ outcomes: [row] }, holding) === row.name.toLowerCase();

/** One position of each side, or null. */
function pairOf(
  holdings: readonly Holding[],
  sideIn: (holding: Holding) => TradeSideName | null,
): Pair | null {
  const yes = holdings.find((holding) => sideIn(holding) === 'yes');
  const no = holdings.find((holding) => sideIn(holding) === 'no');
  // The length check matters: two yes positions and one no would otherwise pass as a pair, and the
  // dialog would offer only the first yes.
  return yes && no && holdings.length === 2 ? { yes, no } : null;
}

/**
 * Builds the press handlers without opening anything; the dialog appears when a handler is called.
 * The sale and the purchase share one message, and both list yes before no.
 */
export function askWhichSide(
  held: Pair,
  yes: SideChoice,
  no: SideChoice,
  message: string,
  { sell, ask }: HeldActions,
): Asked {
  const cancel = { label: 'Cancel' };
  const sale = ({ name }: SideChoice, holding: Holding) => {
    const { currentValueUsd: usd } = holding;
    // The worth is added only when it is a figure: "Over 2.5 · $5.00" against a bare "Under 2.5"
    // for a position without a value.
    const worth = isFigure(usd) ? ` · ${displayMoney(usd)}` : '';
    return { label: name + worth, opensScreen: true, onPress: () => sell(holding) };
  };
  const purchase = ({ name, price, buy }: SideChoice) => ({
    label: price && price !== '—' ? `${name} ${price}` : name,
    opensScreen: true,
    onPress: buy,
  });
  const onSell = () =>
    ask({
      title: 'Sell which bet?',
      message,
      actions: [sale(yes, held.yes), sale(no, held.no), cancel],
    });
  if (!yes.buy || !no.buy) return { onSell };
  const actions = [purchase(yes), purchase(no), cancel];
  return { onSell, onBuyMore: () => ask({ title: 'Buy more of which?', message, actions }) };
}

type RowContext = HeldActions & {
  holdings: readonly Holding[];
  /** None where the row can't be bought. */
  buy?: (row: MarketPageOutcome, side: TradeSideName) => void;
  /** Nobody follows the row's price now, so that none may be shown. */
  priceUnavailable: boolean;
};

/** What a row offers to someone who may hold one of its sides, or both. */
export function rowState(row: MarketPageOutcome, context: RowContext): RowState {
  const { holdings, buy, priceUnavailable, reasonText, sell } = context;
  const { buySide } = row;
  const sideNames = rowSideNames(row);
  // The dash set here is the one that a purchase label checks for, so an unfollowed price leaves
  // just the side's name on the button.
  const [yesPrice, noPrice] = priceUnavailable ? ['—', '—'] : [row.yesPrice, row.noPrice];
  const onBuy = buy && ((side: TradeSideName) => buy(row, side));
  const plain = { owned: false, buySide, yesPrice, noPrice, onBuy };
  const held = holdings.filter((holding) => isHeldOn(row, holding));
  // Names come from the row's own sides first. Failing that, a row with its own market uses the
  // position's outcome if that is more than a plain side word, and Yes or No otherwise.
  const nameOf = (side: TradeSideName, { outcome }: Holding) =>
    sideNames?.[side] ??
    (row.id && outcome && !sideOf(outcome) ? outcome : { yes: 'Yes', no: 'No' }[side]);

  const pair = pairOf(held, (holding) => sideHeld(row, holding));
  if (pair) {
    // Without a buy function in the context, both choices lack one too, and the row offers only
    // the sale.
    const choice = (side: TradeSideName, price: string): SideChoice => ({
      name: nameOf(side, pair[side]),
      price,
      buy: onBuy && (() => onBuy(side)),
    });
    const [yes, no] = [choice('yes', yesPrice), choice('no', noPrice)];
    const message = `You hold ${yes.name} and ${no.name} on ${row.name}.`;
    return {
      ...plain,
      ...askWhichSide(pair, yes, no, message, context),
      owned: true,
      bubble: picksBubble([pair.yes, pair.no], reasonText),
    };
  }

  const [only, ...others] = held;
  // Two positions on the same side end here, as does no position at all: the row looks unheld,
  // since a single sell button couldn't tell which one is meant.
  if (!only || others.length > 0) return plain;
  // A side fixed by the row wins over the one read from the position. If neither is known, onBuy
  // is withheld below, because buying more could land on the wrong side.
  const side = buySide ?? sideHeld(row, only);
  const holdsNo = !buySide && side === 'no';
  return {
    owned: true,
    buySide: holdsNo ? 'no' : buySide,
    // The card buys more at its first price, which must be that of the held side.
    yesPrice: holdsNo ? noPrice : yesPrice,
    noPrice,
    onBuy: side ? onBuy : undefined,
    onSell: () => sell(only),
    bubble: pickBubble(only, reasonText),
  };
}

/** How the viewer holds a game's line; undefined where that is not clear. */
export function heldOnLine(
  line: HoldableLine,
  holdings: readonly Holding[],
  actions: HeldActions,
): HeldLine | undefined {
  const { id, yesLabel = 'Yes', noLabel = 'No', title, yes, no } = line;
  const { sell, reasonText } = actions;
  const held = holdings.filter(({ conditionId }) => sameText(conditionId, id));
  const sideIn = ({ outcome }: Holding) => {
    if (sameText(outcome, yesLabel)) return 'yes';
    return sameText(outcome, noLabel) ? 'no' : null;
  };

  // A pair without both choices falls through, and the check for others then returns undefined, so
  // no half-filled dialog can open.
  const pair = pairOf(held, sideIn);
  if (pair && yes && no) {
    const message = title
      ? `You hold both sides of ${title}.`
      : 'You hold both sides of this line.';
    return {
      side: 'both',
      bubble: picksBubble([pair.yes, pair.no], reasonText),
      ...askWhichSide(pair, yes, no, message, actions),
    };
  }
  const [only, ...others] = held;
  const side = only && sideIn(only);
  if (!side || others.length > 0) return undefined;
  return { side, onSell: () => sell(only), bubble: pickBubble(only, reasonText) };
}

/** The rows that the viewer holds come first. */
export function heldRowsFirst(
  outcomes: readonly MarketPageOutcome[],
  holdings: readonly Holding[],
): MarketPageOutcome[] {
  // Both filters keep the given order within their group, and the result is a new array, so the
  // page's own outcomes stay as they were.
  const isHeld = (row: MarketPageOutcome) => holdings.some((holding) => isHeldOn(row, holding));
  return [...outcomes.filter(isHeld), ...outcomes.filter((row) => !isHeld(row))];
}
