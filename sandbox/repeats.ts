import type { FastifyInstance } from 'fastify';
import { keyedFlight } from '../src/lib/singleFlight';
import { callerOf } from './access';
import { Refusal } from './refusal';
import type { Sandbox } from './sandbox';

const ANSWERS_KEPT = 500;

/**
 * A POST that arrives again under its key hears the first one's answer, and nothing is done twice.
 * A refusal isn't kept. Holds for the endpoints that are added afterwards.
 */
export function answerRepeats(app: FastifyInstance, sandbox: Sandbox): void {
  const flight = keyedFlight<string, unknown>();
  app.addHook('onRoute', (route) => {
    if (route.method !== 'POST') return;
    const { handler } = route;
    route.handler = async function (request, reply) {
      const key = request.headers['idempotency-key'];
      if (key === undefined) return handler.call(this, request, reply);
      const call = JSON.stringify([callerOf(request).userId, request.url, key]);
      const asked = JSON.stringify(request.body ?? null);
      return flight(call + asked, async () => {
        const known = sandbox.world.answers.find((one) => one.call === call);
        if (known && known.asked !== asked) throw new Refusal(422, 'IDEMPOTENCY_KEY_REUSED');
        if (known) return known.answer;
        const answer = await handler.call(this, request, reply);
        sandbox.world.answers = [
          ...sandbox.world.answers.slice(1 - ANSWERS_KEPT),
          { call, asked, answer },
        ];
        sandbox.changed();
        return answer;
      });
    };
  });
}
