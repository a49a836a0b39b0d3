/*
 * Makes up the company a market keeps: its biggest holders and its recent trades. The figures are
 * drawn from a seed taken from the market's slug, so repeated calls agree, while prices follow the
 * market's current chance. tradesOf mixes drawn trades with fills made in the sandbox, and
 * activityOf dresses the result for a viewer.
 */
import { twoDecimals } from '../money/amounts';
import type { Sandbox } from '../sandbox';
import { HOUR, MINUTE } from './calendar';
import { chanceOf, complement, stateOf } from './marketState';
import { drawn, pick, seedOf, shuffled } from './random';
import { publicSummary, TRADERS, walletOf } from './traders';
import type { Market } from './types';

const STRANGERS = 9;

/** The biggest holders of each outcome: some have an account here, most are only a wallet. */
export function holdersOf(sandbox: Sandbox, market: Market, limit: number) {
  const now = sandbox.now();
  const seed = seedOf(market.slug);
  const chance = chanceOf(sandbox, market, now);
  const traders = shuffled(TRADERS, seed);
  const outcomes = market.names.map((outcomeName, index) => {
    const price = index === 0 ? chance : complement(chance);
    const side = seed + index * 101;
    // Each outcome takes its own three from the shuffled traders, so none of them holds both
    // sides. The wallets of strangers hang on slug, outcome and turn, and stay the same from call
    // to call.
    const people = [
      ...traders
        .slice(index * 3, index * 3 + 3)
        .map((trader) => ({ wallet: trader.wallet, trader })),
      ...Array.from({ length: STRANGERS }, (_, turn) => ({
        wallet: walletOf(`${market.slug}/${index}/${turn}`),
        trader: null,
      })),
    ];
    const holders = people.map(({ wallet, trader }, turn) => {
      // Cubing the draw makes large holdings rare. With a turnover of 210,000, a draw of 0.5 gives
      // 565 shares and a draw of 0.9 about 3,102.
      const shares = market.turnoverUsd * 0.02 * drawn(side, turn) ** 3 + 40;
      // The price paid lies near the current one and is kept between 0.02 and 0.98, so the
      // division for the percentage never meets zero. At a price of 0.60 a draw of 0.3 gives 0.54,
      // a gain of 11.11%.
      const paid = Math.min(0.98, Math.max(0.02, price + (drawn(side, turn + 50) - 0.55) * 0.24));
      const account = trader && publicSummary(sandbox, trader.userId);
      return {
        address: wallet,
        sharesUsd: twoDecimals(shares * price),
        unrealizedPnlUsd: twoDecimals(shares * (price - paid)),
        unrealizedPnlPct: twoDecimals((price / paid - 1) * 100),
        ...(account && { name: account.handle, avatarUrl: account.avatarUrl, murn: account }),
      };
    });
    return {
      outcomeName,
      holders: holders.sort((a, b) => b.sharesUsd - a.sharesUsd).slice(0, limit),
    };
  });
  return { outcomes, totalHolders: 24 + Math.floor(Math.sqrt(market.turnoverUsd) * 0.8) };
}

export type Trade = {
  userId: string;
  side: 'buy' | 'sell';
  outcomeIndex: number;
  costUsd: number;
  atMs: number;
};

/** The traders' fills, one in each stretch of time, and those made in the sandbox itself. */
export function tradesOf(sandbox: Sandbox, market: Market, limit: number): Trade[] {
  const now = sandbox.now();
  // Once trading has stopped, no trade may be dated after the close.
  const until = stateOf(sandbox, market).tradeable ? now : Math.min(now, market.closesAtMs);
  const seed = seedOf(market.slug);
  const gap = (7 + 90 * drawn(seed, 3)) * MINUTE;
  // The latest of three bounds wins: the market's beginning, room for `limit` stretches, and 72
  // hours. This keeps the loop short for a market that has long been open.
  const from = Math.max(
    market.beginsAtMs ?? market.opensAtMs,
    until - limit * gap,
    until - 72 * HOUR,
  );
  // filter returns a new array, so the pushes below leave the sandbox's own fills untouched.
  const trades: Trade[] = sandbox.world.markets.fills.filter(
    ({ conditionId }) => conditionId === market.conditionId,
  );
  // Stretches are counted from the epoch, so a turn draws the same trade on each call. Rounding up
  // skips a stretch that began before `from`: with a gap of 30 minutes and a start at 10:10, the
  // first begins at 10:30.
  for (let turn = Math.ceil(from / gap); turn * gap < until; turn++) {
    const draw = (part: number) => drawn(seed + part, turn);
    const atMs = Math.floor((turn + draw(1)) * gap);
    // The last stretch may still be running; its trade appears once its moment has come.
    if (atMs > until) continue;
    trades.push({
      userId: pick(TRADERS, draw(2)).userId,
      side: draw(3) < 0.72 ? 'buy' : 'sell',
      outcomeIndex: draw(4) < 0.58 ? 0 : 1,
      costUsd: twoDecimals(5 + 420 * draw(5) ** 4),
      atMs,
    });
  }
  return trades.sort((a, b) => b.atMs - a.atMs).slice(0, limit);
}

export function activityOf(sandbox: Sandbox, market: Market, limit: number, viewerId: string) {
  const items = tradesOf(sandbox, market, limit).map((trade) => {
    const { handle, displayName, avatarUrl } = publicSummary(sandbox, trade.userId);
    return {
      isViewer: trade.userId === viewerId,
      handle,
      displayName,
      avatarUrl,
      side: trade.side,
      outcome: market.names[trade.outcomeIndex === 0 ? 0 : 1],
      costUsd: trade.costUsd,
      at: new Date(trade.atMs).toISOString(),
    };
  });
  return { items };
}
