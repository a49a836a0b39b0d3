/*
 * Gathers trades for the feeds from two sources, in one shape. The traders' trades are picked out
 * of the markets' own activity and held for a minute per sandbox; those of wallets are read afresh
 * from their orders on each call. The joined list is not sorted by time.
 */
import { HOUR, MINUTE } from '../markets/calendar';
import { listingsAt } from '../markets/catalogue';
import { tradesOf } from '../markets/company';
import { chanceOf, complement } from '../markets/marketState';
import { TRADERS } from '../markets/traders';
import type { Market } from '../markets/types';
import { micros } from '../money/amounts';
import { operationsOf } from '../money/wallet';
import type { Micros, Order } from '../money/world';
import type { Sandbox } from '../sandbox';
import type { World } from '../world';

export type MadeTrade = {
  orderId: string;
  userId: string;
  conditionId: string;
  side: 'buy' | 'sell';
  outcome: string;
  venues: string[];
  shares: Micros;
  cost: Micros;
  atMs: number;
};

/** Feeds tell of trades worth telling; a market's own activity lists them all. */
const WORTH_TELLING_USD = 180;
const TOLD_FOR_MS = 72 * HOUR;
const EVERY_TRADE = 1000;

const traderIds = new Set(TRADERS.map(({ userId }) => userId));

export const allTrades = (sandbox: Sandbox): MadeTrade[] => [
  ...traderTrades(sandbox),
  ...Object.values(sandbox.world.money.wallets).flatMap((wallet) =>
    operationsOf(wallet, 'order').flatMap((order) => orderTrade(order) ?? []),
  ),
];

type Held = { world: World; minute: number; trades: MadeTrade[] };
/**
 * Keyed weakly, so that a sandbox no longer in use can be collected along with its trades.
 */
const held = new WeakMap<Sandbox, Held>();

/** Worked out once a minute: it takes a walk through days of every market. */
function traderTrades(sandbox: Sandbox): MadeTrade[] {
  const { world } = sandbox;
  const minute = Math.floor(sandbox.now() / MINUTE);
  const known = held.get(sandbox);
  // The world is compared by identity: a replaced world is worked out anew at once, a change
  // inside the same one not before the next minute.
  if (known?.world === world && known.minute === minute) return known.trades;
  const trades = tradesToTell(sandbox);
  held.set(sandbox, { world, minute, trades });
  return trades;
}

function tradesToTell(sandbox: Sandbox): MadeTrade[] {
  const since = sandbox.now() - TOLD_FOR_MS;
  // A ladder stands for its first two rungs, and with no rungs it gives nothing; a listing without
  // a ladder gives its own market. The order id is built from market and time, so it stays the
  // same when the list is worked out again.
  return listingsAt(sandbox.now())
    .filter(({ inLists, market }) => inLists && market.beginsAtMs === undefined)
    .flatMap(({ market, ladder }) => ladder?.rungs.slice(0, 2) ?? [market])
    .flatMap((market) =>
      tradesOf(sandbox, market, EVERY_TRADE)
        .filter(
          ({ userId, costUsd, atMs }) =>
            traderIds.has(userId) && costUsd >= WORTH_TELLING_USD && atMs >= since,
        )
        .map((trade) => ({
          ...trade,
          orderId: `trade-${market.conditionId.slice(2, 18)}-${trade.atMs}`,
          conditionId: market.conditionId,
          outcome: market.names[trade.outcomeIndex === 0 ? 0 : 1],
          venues: market.venues.slice(0, 1),
          cost: micros(trade.costUsd),
          shares: micros(trade.costUsd / priceAt(sandbox, market, trade.outcomeIndex, trade.atMs)),
        })),
    );
}

function priceAt(sandbox: Sandbox, market: Market, outcomeIndex: number, atMs: number): number {
  // Takes the chance at the time of the trade, so its shares don't drift as the market moves. At
  // 0.45, $180 makes 400 shares; the floor of 0.003 keeps the division from blowing up when the
  // chance is nearly nothing.
  const chance = chanceOf(sandbox, market, atMs);
  return Math.max(0.003, outcomeIndex === 0 ? chance : complement(chance));
}

/** What an order has traded, or null while nothing of it is filled. */
export function orderTrade({ id, userId, quote, outcome, fills, updatedAt }: Order) {
  // Empty fills are dropped first, so that their venues aren't named.
  const filled = fills.filter(({ shares }) => shares > 0);
  if (!quote || filled.length === 0) return null;
  return {
    orderId: id,
    userId,
    conditionId: quote.conditionId,
    side: quote.side,
    outcome,
    venues: [...new Set(filled.map(({ venue }) => venue))],
    shares: filled.reduce((sum, { shares }) => sum + shares, 0),
    cost: filled.reduce((sum, { subtotal }) => sum + subtotal, 0),
    atMs: updatedAt,
  };
}
