/*
 * Turns a wallet's positions, kept one for each venue, into one record for each outcome, and adds
 * up realized gains from a given time on. Filled buy orders decide which outcomes are listed and
 * in what order, while the positions give the numbers. A won position that still holds shares
 * counts as realized gain in both results, through unclaimedGain.
 */
import { type TradedOutcome, tradedOutcome } from '../markets/trading';
import type { Sandbox } from '../sandbox';
import { venueMarketId, venueOutcomeId } from '../venueOutcome';
import { usd } from './amounts';
import { isOpen, operationsOf } from './wallet';
import type { Position, Wallet } from './world';

export const positionId = ({ conditionId, outcomeIndex }: Position | PositionKey) =>
  `${conditionId}:${outcomeIndex}`;

/** Won, and not cashed in yet: earned all the same. */
const unclaimedGain = ({ result, shares, cost }: Position) =>
  result === 'won' ? shares - cost : 0;

export function realizedSince(wallet: Wallet, start: number): number {
  const gains = wallet.gains.filter(({ at }) => at >= start).map(({ amount }) => amount);
  // A position without a result has no resultAt and counts as time 0; even if it gets through,
  // unclaimedGain gives 0 for it. Lost positions add 0 as well, since their cost is not taken off
  // here.
  const wins = wallet.positions.filter(({ resultAt }) => (resultAt ?? 0) >= start);
  return usd([...gains, ...wins.map(unclaimedGain)].reduce((sum, amount) => sum + amount, 0));
}

type PositionKey = { conditionId: string; outcomeIndex: number };

/**
 * Positions as the app reads them: one an outcome, over all venues that hold a part of it. What was
 * bought last comes first.
 */
export function positionRecords(sandbox: Sandbox, wallet: Wallet) {
  const bought = operationsOf(wallet, 'order').flatMap(({ quote, fills }) =>
    quote?.side === 'buy' && fills.some(({ shares }) => shares > 0) ? positionId(quote) : [],
  );
  // The set keeps the first of equal ids, so each outcome stands where its latest buy puts it:
  // buys of A, B, A are listed as A, B.
  return [...new Set(bought.reverse())].flatMap((id) => {
    const parts = wallet.positions.filter((position) => positionId(position) === id);
    const [first] = parts;
    return first ? [positionRecord(sandbox, wallet, first, parts)] : [];
  });
}

export type PositionRecord = ReturnType<typeof positionRecord>;

function positionRecord(sandbox: Sandbox, wallet: Wallet, first: Position, parts: Position[]) {
  const sum = (amount: (part: Position) => number) =>
    usd(parts.reduce((total, part) => total + amount(part), 0));
  const shares = sum((part) => part.shares);
  // The result of a part that still holds shares goes before that of a part already emptied.
  const held = parts.filter((part) => part.shares > 0);
  const result = held[0]?.result ?? first.result;
  const outcome = tradedOutcome(sandbox, first.conditionId, first.outcomeIndex);
  // After the result a share is worth 1 or 0, whatever the book says.
  const price = result ? Number(result === 'won') : markOf(outcome);
  const active = shares > 0 && result !== 'lost';
  // While shares are held, the average is over the cost still in them; once closed, over all that
  // was ever bought. The 1 avoids dividing by zero when nothing was bought.
  const averageEntryPrice = active
    ? sum((part) => part.cost) / shares
    : sum((part) => part.boughtCost) / (sum((part) => part.boughtShares) || 1);
  const valueUsd = price === null ? null : shares * price;
  // A settled position has nothing unrealized, because its win is in the realized part. Ten shares
  // that cost 4 dollars and won give 6 realized and 0 here; counting both would give 12. Null
  // means that an open position has no price.
  const unrealizedPnlUsd =
    !active || result ? 0 : valueUsd === null ? null : valueUsd - shares * averageEntryPrice;
  const realizedPnlUsd = sum((part) => part.realized + unclaimedGain(part));
  // One open claim on any venue's part makes the whole record pending and no longer eligible.
  const claiming = operationsOf(wallet, 'redemption')
    .filter(isOpen)
    .some((claim) => parts.some((part) => claim.outcomeIds.includes(venueOutcomeId(part))));
  const payable = result === 'won' && shares > 0;
  return {
    id: positionId(first),
    targetMarketId: first.conditionId,
    status: active ? 'active' : 'closed',
    redeemStatus: claiming
      ? 'pending'
      : payable
        ? 'eligible'
        : first.claimed
          ? 'redeemed'
          : 'ineligible',
    winner: result === null ? null : result === 'won',
    payoutEligible: payable && !claiming,
    ...(result !== null && { settled: true }),
    question: first.question,
    outcome: first.outcome,
    image: outcome?.imageUrl ?? first.imageUrl,
    shares,
    averageEntryPrice,
    currentPrice: price,
    valueUsd,
    unrealizedPnlUsd,
    realizedPnlUsd,
    totalPnlUsd: unrealizedPnlUsd === null ? null : realizedPnlUsd + unrealizedPnlUsd,
    pnlReason: unrealizedPnlUsd === null ? 'POSITION_PRICES_UNAVAILABLE' : null,
    pnlBasis: 'trade_principal',
    priceSource: result === null ? 'orderbook' : 'settled',
    bookQuality: price === null ? 'empty' : 'healthy',
    venues: parts.map((part) => ({
      venue: part.venue,
      venueMarketId: venueMarketId(part.venue, part.conditionId),
      venueMarketOutcomeId: venueOutcomeId(part),
      size: usd(part.shares),
    })),
  };
}

/** What a share is worth now: the middle of the book, or the side that is left of it. */
function markOf(outcome: TradedOutcome | null): number | null {
  if (!outcome) return null;
  const { bid, ask } = outcome;
  // Compared with null, so that a bid of 0 still counts as a price. A bid of 0.40 and an ask of
  // 0.44 give 0.42.
  return bid !== null && ask !== null ? (bid + ask) / 2 : (bid ?? ask);
}
