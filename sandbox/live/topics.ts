/*
 * Works out what a topic such as px:BTC has to say, afresh on each call, from the clock and the
 * state of the markets. Readings come from readTopic, while single trades are made up by tradeOn,
 * since a trade is an event and has no current value.
 */
import { bookOf } from '../markets/book';
import { marketById } from '../markets/catalogue';
import { coinUsd, isCoin } from '../markets/coins';
import { chanceOf, complement, stateOf } from '../markets/marketState';
import type { Sandbox } from '../sandbox';

type Payload = Record<string, unknown>;
/**
 * 'nothing yet' is for a valid topic that may speak later; unavailable carries the code the client
 * is told.
 */
type Reading = { data: Payload } | { unavailable: string } | 'nothing yet';

/** What a topic says at this moment, without its time. */
export function readTopic(sandbox: Sandbox, topic: string): Reading {
  const [, kind, subject = ''] = /^([a-z]+):(.+)$/.exec(topic) ?? [];
  if (kind === 'px' || kind === 'spot') {
    if (!isCoin(subject)) return { unavailable: 'unknown_coin' };
    return { data: { symbol: subject, priceUsd: coinUsd(subject, sandbox.now()) } };
  }
  const market = marketById(subject, sandbox.now());
  // Checked before the kind, so an unknown kind with an unknown market reports the market.
  if (!market) return { unavailable: 'unknown_market' };
  const { conditionId } = market;
  switch (kind) {
    case 'book':
      return { data: { conditionId, outcomes: bookOf(sandbox, market) } };
    case 'market': {
      const chance = chanceOf(sandbox, market, sandbox.now());
      const [first, second] = market.names;
      const outcomes = [
        { name: first, price: chance },
        { name: second, price: complement(chance) },
      ];
      return { data: { conditionId, outcomes } };
    }
    case 'oracle': {
      // Waits for winner, whereas the book and the trades go by decided.
      const { winner } = stateOf(sandbox, market);
      return winner === null
        ? 'nothing yet'
        : { data: { conditionId, outcome: market.names[winner] } };
    }
    // Valid to follow, but its frames are published as trades happen.
    case 'trades':
      return 'nothing yet';
    default:
      return { unavailable: 'unknown_topic' };
  }
}

/** A trade somebody at a venue might just have made. */
export function tradeOn(sandbox: Sandbox, topic: string): Payload | null {
  const market = marketById(topic.replace(/^trades:/, ''), sandbox.now());
  if (!market || stateOf(sandbox, market).decided !== null) return null;
  const outcomeIndex = sandbox.random() < 0.5 ? 0 : 1;
  return {
    conditionId: market.conditionId,
    probability: chanceOf(sandbox, market, sandbox.now()),
    outcome: market.names[outcomeIndex],
    outcomeIndex,
  };
}
