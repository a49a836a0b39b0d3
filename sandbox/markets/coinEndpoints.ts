/*
 * Serves a coin's spot price, its price history and the details of one up-or-down round. Each
 * handler takes the coin from the path through coinOf, which turns an unknown symbol into a 404,
 * and leaves the figures to coinUsd, coinHistory and bucketOf.
 */
import type { FastifyInstance } from 'fastify';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { bucketOf } from './buckets';
import { DAY } from './calendar';
import { type Coin, coinUsd, isCoin } from './coins';
import { coinHistory, isRange } from './histories';
import { roundOfId } from './rounds';

type BySymbol = { Params: { symbol: string } };

export function coinEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const coinOf = ({ symbol }: BySymbol['Params']): Coin => {
    const coin = symbol.toUpperCase();
    if (!isCoin(coin)) throw new Refusal(404, 'COIN_NOT_FOUND');
    return coin;
  };

  app.get<BySymbol>('/api/markets/crypto/:symbol/spot', ({ params }) => {
    const symbol = coinOf(params);
    const now = sandbox.now();
    const usd = coinUsd(symbol, now);
    // Rounding at ten thousand and dividing by 100 leaves a percentage with two decimals: 110
    // after 108 is a ratio of 0.018519, which rounds to 185 and gives 1.85.
    const changePct = Math.round((usd / coinUsd(symbol, now - DAY) - 1) * 10_000) / 100;
    const exchange = { period: '24h', source: 'coinbase', provider: 'coinbase-exchange' };
    return { symbol, usd, changePct, exchangeChange24h: { ...exchange, pct: changePct } };
  });

  app.get<BySymbol & { Querystring: { range?: string } }>(
    '/api/markets/crypto/:symbol/history',
    ({ params, query }) => {
      const range = query.range ?? '1M';
      // LIVE passes isRange but is refused here, while a market's own history accepts it.
      if (!isRange(range) || range === 'LIVE') throw new Refusal(400, 'VALIDATION_FAILED');
      return coinHistory(sandbox, coinOf(params), range);
    },
  );

  app.get<BySymbol & { Querystring: { startMs?: string; variant?: string; conditionId?: string } }>(
    '/api/markets/crypto/:symbol/bucket',
    ({ params, query }) => {
      const { conditionId = '', variant, startMs } = query;
      const round = roundOfId(conditionId, sandbox.now());
      if (!round) throw new Refusal(404, 'MARKET_NOT_FOUND');
      // The id alone picks the round; the other parameters must agree with it. A missing startMs
      // becomes NaN, which equals nothing, so it is refused as well.
      if (
        round.coin !== coinOf(params) ||
        round.length !== variant ||
        round.startMs !== Number(startMs)
      ) {
        throw new Refusal(400, 'VALIDATION_FAILED');
      }
      return bucketOf(sandbox, round, conditionId);
    },
  );
}
