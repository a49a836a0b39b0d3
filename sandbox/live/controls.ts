/*
 * Lets a test steer the live socket and the market prices over HTTP. The socket's side is handed
 * in as one object, so the handlers act on open connections without holding them. Price and
 * decision requests change the market first and then call sayAll, so followers hear of it at once
 * and not at the next tick.
 */
import type { FastifyInstance } from 'fastify';
import { bodyOf, textOf } from '../access';
import { listingsAt, marketById } from '../markets/catalogue';
import { exampleOf, isMarketSort } from '../markets/examples';
import { decide, setPrice } from '../markets/marketState';
import { summaryOf } from '../markets/summary';
import type { Listing } from '../markets/types';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import type { ListedMarket } from './control';

type Conduct = { welcome: boolean; pong: boolean; silent: boolean };
type Live = {
  /**
   * Shared by reference with the socket code. Handlers must write into this object; putting a new
   * one in its place would leave the socket reading the old one.
   */
  conduct: Conduct;
  sayAll(): void;
  close(): void;
  sendText(text: string): void;
};

export function liveControls(app: FastifyInstance, sandbox: Sandbox, live: Live): void {
  const marketOf = (conditionId: unknown) => {
    const market = marketById(textOf(conditionId) ?? '', sandbox.now());
    if (!market) throw new Refusal(404, 'MARKET_NOT_FOUND');
    return market;
  };

  app.post('/sandbox/live/conduct', (request) => {
    const { welcome, pong, silent } = bodyOf(request);
    // Only real booleans count, so a key left out keeps its value: { pong: false } touches neither
    // welcome nor silent.
    if (typeof welcome === 'boolean') live.conduct.welcome = welcome;
    if (typeof pong === 'boolean') live.conduct.pong = pong;
    if (typeof silent === 'boolean') live.conduct.silent = silent;
    return live.conduct;
  });

  app.post('/sandbox/live/close', () => {
    live.close();
    return {};
  });

  app.post('/sandbox/live/send', (request) => {
    // Without a text it sends JSON broken off after a key, which a client can't parse.
    live.sendText(textOf(bodyOf(request).text) ?? '{"type":');
    return {};
  });

  app.post('/sandbox/live/price', (request) => {
    const { conditionId, chance } = bodyOf(request);
    // Both ends are excluded: 0.01 and 0.99 pass, 0 and 1 don't.
    if (typeof chance !== 'number' || !(chance > 0 && chance < 1)) {
      throw new Refusal(400, 'VALIDATION_FAILED');
    }
    setPrice(sandbox, marketOf(conditionId), chance);
    live.sayAll();
    return {};
  });

  app.post('/sandbox/live/decide', (request) => {
    const { conditionId, winningIndex } = bodyOf(request);
    if (winningIndex !== 0 && winningIndex !== 1) throw new Refusal(400, 'VALIDATION_FAILED');
    decide(sandbox, marketOf(conditionId), winningIndex, false);
    live.sayAll();
    return {};
  });

  app.post('/sandbox/live/markets', () =>
    listingsAt(sandbox.now()).map((listing) => listed(sandbox, listing)),
  );

  app.post('/sandbox/live/example', (request) => {
    const sort = textOf(bodyOf(request).sort) ?? '';
    // An unknown sort and a sort without a market end in the same 404.
    const listing = isMarketSort(sort) ? exampleOf(sandbox, sort) : null;
    if (!listing) throw new Refusal(404, 'MARKET_NOT_FOUND');
    return listed(sandbox, { ...listing, inLists: true });
  });
}

function listed(sandbox: Sandbox, listing: Listing): ListedMarket {
  // A dispute is reported only while the summary says closed, even if the market itself is marked
  // disputed.
  const summary = summaryOf(sandbox, listing);
  return {
    conditionId: summary.conditionId,
    slug: summary.slug,
    question: summary.question,
    kind: summary.kind,
    category: summary.category,
    status: summary.status,
    tradeable: summary.tradeable,
    disputed: listing.market.disputed === true && summary.status === 'closed',
    inLists: listing.inLists,
    closesAtMs: summary.closesAtMs,
    venues: summary.venues,
    outcomes: summary.outcomes.map(({ id, name }) => ({ id, name })),
  };
}
