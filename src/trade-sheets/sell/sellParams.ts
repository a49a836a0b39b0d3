import { isQuotableSellVenue, type SellLeg, sharesOfLegs } from '../../markets/sellLegs';
import { buyOrderParam } from '../../trading/matchStart';
import { parseSellLegs } from '../../trading/sellLegs';
import { executableSellShares } from '../../trading/sellShares';

export type SellParam =
  | 'market'
  | 'outcome'
  | 'outcomeIndex'
  | 'title'
  | 'shares'
  | 'venueMarketOutcomeId'
  | 'venue'
  | 'legs'
  | 'positionExit'
  | 'buyOrderId'
  | 'amountUsd'
  | 'gameStartMs';

/** The parameters of "/trade/sell". */
export type TradeSellParams = { [Param in SellParam]?: string };

export type SellTarget = {
  conditionId: string;
  outcome: string;
  /** Only a hint, until the market's record has told the same. */
  outcomeIndex: 0 | 1 | null;
  title: string;
  shares: string | null;
  /** The venue's own id of what is held. */
  heldOutcomeId: string | null;
  startVenue: string;
  /** The holding's parts, when several venues hold it. */
  legs: SellLeg[];
  /** Everything that the legs hold and can be sold at once. */
  legShares: string | null;
  exit: boolean;
  /** It can only be sold where it is held. */
  fixed: boolean;
  buyOrderId: string | null;
  amountUsd: string | null;
  gameStartMs: number | null;
};

/** Shares that one sale over all legs may name: the coarsest venue sets the steps. */
export function sellableTogether(
  legs: readonly SellLeg[],
  shares: number | string,
): number | string {
  const isCoarse = legs.some(({ venue }) => venue === 'polymarket');
  return (isCoarse && executableSellShares(shares, 'polymarket')) || shares;
}

export function readSellParams(params: TradeSellParams): SellTarget {
  const exit = params.positionExit === '1';
  const heldOutcomeId = params.venueMarketOutcomeId ?? null;
  const legs = exit ? [] : parseSellLegs(params.legs, heldOutcomeId);
  const { venue, outcomeIndex, gameStartMs } = params;
  const isExitVenue = exit && venue === 'pred';
  return {
    conditionId: params.market ?? '',
    outcome: params.outcome ?? '',
    outcomeIndex: outcomeIndex === '0' ? 0 : outcomeIndex === '1' ? 1 : null,
    title: params.title ?? 'Market',
    shares: params.shares ?? null,
    heldOutcomeId,
    startVenue: venue && (isExitVenue || isQuotableSellVenue(venue)) ? venue : 'all',
    legs,
    legShares: legs.length > 0 ? String(sellableTogether(legs, sharesOfLegs(legs))) : null,
    exit,
    fixed: exit || (heldOutcomeId !== null && legs.length === 0),
    buyOrderId: buyOrderParam(params.buyOrderId),
    amountUsd: params.amountUsd ?? null,
    gameStartMs: gameStartMs && /^\d{1,15}$/.test(gameStartMs) ? Number(gameStartMs) : null,
  };
}
