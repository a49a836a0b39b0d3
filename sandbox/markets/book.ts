import type { Sandbox } from '../sandbox';
import { chanceOf, complement, stateOf } from './marketState';
import type { Market } from './types';

export type Quote = {
  name: string;
  bid: number | null;
  ask: number | null;
  mid: number | null;
  lastTrade: number | null;
};

/** Less than half a cent, so that a price of 52¢ is offered at 52¢. */
const HALF_SPREAD = 0.004;
const won = { bid: 0.995, ask: null, mid: null, lastTrade: 0.999 };
const lost = { bid: null, ask: 0.005, mid: null, lastTrade: 0.001 };

/** Both sides of a market as they are offered now; a decided one has buyers or sellers only. */
export function bookOf(sandbox: Sandbox, market: Market): [Quote, Quote] {
  const [first, second] = market.names;
  const { decided } = stateOf(sandbox, market);
  if (decided !== null) {
    return [
      { name: first, ...(decided === 0 ? won : lost) },
      { name: second, ...(decided === 1 ? won : lost) },
    ];
  }
  const chance = chanceOf(sandbox, market, sandbox.now());
  return [quote(first, chance), quote(second, complement(chance))];
}

function quote(name: string, mid: number): Quote {
  const half = Math.min(HALF_SPREAD, mid / 2, (1 - mid) / 2);
  return { name, bid: tick(mid - half), ask: tick(mid + half), mid, lastTrade: mid };
}

const tick = (price: number): number => Math.round(price * 10_000) / 10_000;
