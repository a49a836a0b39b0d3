import { sameText } from '../../lib/sameText';
import { isNoSide } from '../../live/quotes';
import { type Holding, isFigure, type ReasonText } from '../../markets/holding';
import { displayMoney } from '../../money/format';
import type { ActionDialogModel } from '../../ui/ActionDialog';
import type { MyPick } from '../hero/PickBubble';
import type { MarketResolution } from '../marketResolution';
import type { MarketPageOutcome, MarketPageView, TradeSideName } from '../pageView';
import { pickBubble, picksBubble } from './positionViews';

export type HeldActions = {
  sell: (holding: Holding) => void;
  ask: (dialog: ActionDialogModel) => void;
  reasonText: ReasonText;
};

export type SideChoice = { name: string; price: string; buy?: () => void };
type Pair = { yes: Holding; no: Holding };
type Asked = { onSell: () => void; onBuyMore?: () => void };

export type RowState = Partial<Asked> & {
  owned: boolean;
  buySide?: TradeSideName;
  /** The side of the row that is held, where the row's name isn't its own. */
  heldName?: string;
  yesPrice: string;
  noPrice: string;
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

const isNoLike = ({ outcome }: Holding) => isNoSide({ name: outcome ?? '' });

export function canTradeOutcome(
  { outcomes }: Pick<MarketPageView, 'outcomes'>,
  { rowCanTrade }: MarketResolution,
  { outcomeId, id, name }: MarketPageOutcome,
): boolean {
  const place = outcomes.findIndex((row) => {
    if (outcomeId) return row.outcomeId === outcomeId;
    return id ? row.id === id : row.name === name;
  });
  return rowCanTrade[place] === true;
}

/** Rows that are markets of their own may share a name. */
export const isHeldOn = (
  { id, name }: Pick<MarketPageOutcome, 'id' | 'name'>,
  { conditionId, outcome }: Holding,
): boolean => (id ? sameText(id, conditionId) : sameText(name, outcome));

/** One position of each side, or null. */
function pairOf(
  holdings: readonly Holding[],
  sideOf: (holding: Holding) => TradeSideName | null,
): Pair | null {
  const yes = holdings.find((holding) => sideOf(holding) === 'yes');
  const no = holdings.find((holding) => sideOf(holding) === 'no');
  return yes && no && holdings.length === 2 ? { yes, no } : null;
}

function askWhichSide(
  held: Pair,
  yes: SideChoice,
  no: SideChoice,
  message: string,
  { sell, ask }: HeldActions,
): Asked {
  const cancel = { label: 'Cancel' };
  const sale = ({ name }: SideChoice, holding: Holding) => {
    const { currentValueUsd: usd } = holding;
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
  buy: (row: MarketPageOutcome, side: TradeSideName) => void;
  /** Nobody follows the row's price now, so that none may be shown. */
  priceUnavailable: boolean;
};

/** What a row offers to someone who may hold one of its sides, or both. */
export function rowState(row: MarketPageOutcome, context: RowContext): RowState {
  const { holdings, buy, priceUnavailable, reasonText, sell } = context;
  const { buySide, sideNames = { yes: 'Yes', no: 'No' } } = row;
  const [yesPrice, noPrice] = priceUnavailable ? ['—', '—'] : [row.yesPrice, row.noPrice];
  const plain = { owned: false, buySide, yesPrice, noPrice };
  const held = holdings.filter((holding) => isHeldOn(row, holding));

  const pair = pairOf(held, (holding) => (isNoLike(holding) ? 'no' : 'yes'));
  if (pair) {
    const choice = (side: TradeSideName, price: string): SideChoice => ({
      name: sideNames[side],
      price,
      buy: () => buy(row, side),
    });
    const message = `You hold ${sideNames.yes} and ${sideNames.no} on ${row.name}.`;
    return {
      ...plain,
      ...askWhichSide(pair, choice('yes', yesPrice), choice('no', noPrice), message, context),
      owned: true,
      bubble: picksBubble([pair.yes, pair.no], reasonText),
    };
  }

  const [only, ...others] = held;
  if (!only || others.length > 0) return plain;
  const holdsNo = !buySide && isNoLike(only);
  return {
    owned: true,
    buySide: holdsNo ? 'no' : buySide,
    heldName: buySide ? undefined : sideNames[holdsNo ? 'no' : 'yes'],
    // The card buys more at its first price, which must be that of the held side.
    yesPrice: holdsNo ? noPrice : yesPrice,
    noPrice,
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
  const sideOf = ({ outcome }: Holding) => {
    if (sameText(outcome, yesLabel)) return 'yes';
    return sameText(outcome, noLabel) ? 'no' : null;
  };

  const pair = pairOf(held, sideOf);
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
  const side = only && sideOf(only);
  if (!side || others.length > 0) return undefined;
  return { side, onSell: () => sell(only), bubble: pickBubble(only, reasonText) };
}

/** The rows that the viewer holds come first. */
export function heldRowsFirst(
  outcomes: readonly MarketPageOutcome[],
  holdings: readonly Holding[],
): MarketPageOutcome[] {
  const isHeld = (row: MarketPageOutcome) => holdings.some((holding) => isHeldOn(row, holding));
  return [...outcomes.filter(isHeld), ...outcomes.filter((row) => !isHeld(row))];
}
