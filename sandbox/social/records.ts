/*
 * Works out profit, volume, wins and losses for a window of days. The built-in traders get results
 * drawn from their handle and the day, so nothing is stored for them; other accounts are measured
 * from their wallet's orders and positions. Both ways give the same TradingRecord, so callers need
 * not know which kind of user they ask about.
 */
import { DAY } from '../markets/calendar';
import { drawn, seedOf } from '../markets/random';
import { TRADERS, type Trader } from '../markets/traders';
import { twoDecimals } from '../money/amounts';
import { realizedSince } from '../money/positions';
import { tradedUsd } from '../money/rank';
import { operationsOf, walletFor } from '../money/wallet';
import type { Sandbox } from '../sandbox';
import { invalid } from './input';

/**
 * The 240 days of lifetime apply to the traders only; for an account, lifetime reaches back to
 * time 0.
 */
const WINDOW_DAYS = { '7d': 7, '30d': 30, lifetime: 240 };
export type Window = keyof typeof WINDOW_DAYS;

export function windowOf(text: string | undefined, usual: Window): Window {
  const chosen = text ?? usual;
  if (chosen === '7d' || chosen === '30d' || chosen === 'lifetime') return chosen;
  throw invalid();
}

export type TradingRecord = {
  pnlUsd: number;
  volumeUsd: number;
  wins: number;
  losses: number;
  trades: number;
  markets: number;
};

export function recordOf(sandbox: Sandbox, userId: string, window: Window): TradingRecord {
  const trader = TRADERS.find((each) => each.userId === userId);
  return trader
    ? traderRecord(trader, sandbox.now(), WINDOW_DAYS[window])
    : accountRecord(sandbox, userId, window);
}

/** The traders' results follow from the day alone, and longer windows hold the shorter ones. */
function traderRecord({ handle, tier }: Trader, now: number, days: number): TradingRecord {
  const seed = seedOf(handle);
  // The first word of the tier gives the rank: a tier that starts with Casual is 0, with Veteran
  // 2. Higher ranks stake more and win more often.
  const rank = ['Casual', 'Seasoned', 'Veteran', 'Elite', 'Master', 'Oracle'].indexOf(
    tier.split(' ')[0] ?? '',
  );
  const today = Math.floor(now / DAY);
  const record = { pnlUsd: 0, volumeUsd: 0, wins: 0, losses: 0, trades: 0, markets: 0 };
  for (let day = today - days + 1; day <= today; day++) {
    const closed = Math.floor(drawn(seed, day) * 4);
    // Turns start at 1 because turn 0 would reuse the draw that set the number of closed positions
    // for both stake and outcome.
    for (let turn = 1; turn <= closed; turn++) {
      // At rank 2 a draw of 0.5 gives 60 * 2.89 = 173.40. A win, at a threshold of 0.566, adds
      // 164.73, and a loss takes the full 173.40.
      const stake = (15 + 90 * drawn(seed + turn, day)) * 1.7 ** rank;
      const won = drawn(seed - turn, day) < 0.53 + rank * 0.018;
      record.pnlUsd += won ? stake * 0.95 : -stake;
      record.volumeUsd += stake * 2;
      record[won ? 'wins' : 'losses'] += 1;
    }
    // Each closed position counts as two trades, in line with the doubled stake in the volume.
    record.trades += closed * 2;
    record.markets += closed;
  }
  return {
    ...record,
    pnlUsd: twoDecimals(record.pnlUsd),
    volumeUsd: twoDecimals(record.volumeUsd),
  };
}

function accountRecord(sandbox: Sandbox, userId: string, window: Window): TradingRecord {
  const wallet = walletFor(sandbox, userId);
  const today = Math.floor(sandbox.now() / DAY);
  // Windows start at a day boundary and include today: on day 100, 7d begins with day 94.
  const since = window === 'lifetime' ? 0 : (today - WINDOW_DAYS[window] + 1) * DAY;
  // Orders count by the time they were created, and only if some shares were filled.
  const orders = operationsOf(wallet, 'order').filter(
    ({ fills, createdAt }) => createdAt >= since && fills.some(({ shares }) => shares > 0),
  );
  // Positions count by the time of their result, so a win can fall in a window that does not hold
  // the order behind it.
  const closed = wallet.positions.filter(({ resultAt }) => resultAt !== null && resultAt >= since);
  // Any result other than won ends up among the losses, which are the remainder.
  const wins = closed.filter(({ result }) => result === 'won').length;
  return {
    pnlUsd: twoDecimals(realizedSince(wallet, since)),
    volumeUsd: tradedUsd(orders),
    wins,
    losses: closed.length - wins,
    trades: orders.length,
    markets: new Set(orders.map(({ quote }) => quote?.conditionId)).size,
  };
}

/**
 * Rounded to one decimal: 2 wins and 1 loss give 66.7. With nothing closed the rate is null, which
 * keeps it apart from a true 0.
 */
export const winRate = ({ wins, losses }: Pick<TradingRecord, 'wins' | 'losses'>): number | null =>
  wins + losses === 0 ? null : Math.round((wins / (wins + losses)) * 1000) / 10;
