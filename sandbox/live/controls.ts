import type { FastifyInstance } from 'fastify';
import { bodyOf, textOf } from '../access';
import { listingsAt, marketById } from '../markets/catalogue';
import { summaryOf } from '../markets/summary';
import { decide, pushPrice } from '../markets/world';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';

type Conduct = { welcome: boolean; pong: boolean; silent: boolean };
type Live = {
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
    live.sendText(textOf(bodyOf(request).text) ?? '{"type":');
    return {};
  });

  app.post('/sandbox/live/price', (request) => {
    const { conditionId, chance } = bodyOf(request);
    if (typeof chance !== 'number' || !(chance > 0 && chance < 1)) {
      throw new Refusal(400, 'VALIDATION_FAILED');
    }
    pushPrice(sandbox, marketOf(conditionId), chance);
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
    listingsAt(sandbox.now()).map((listing) => {
      const { conditionId, slug, question, kind, category, status, tradeable, outcomes } =
        summaryOf(sandbox, listing);
      const disputed = listing.market.disputed === true && status === 'closed';
      const { inLists } = listing;
      const ids = outcomes.map(({ id, name }) => ({ id, name }));
      return {
        conditionId,
        slug,
        question,
        kind,
        category,
        status,
        tradeable,
        disputed,
        inLists,
        outcomes: ids,
      };
    }),
  );
}
