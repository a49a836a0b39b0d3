import type { FastifyInstance } from 'fastify';
import { bodyOf, textOf } from '../access';
import { namedAccount } from '../control/endpoints';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';

export function fundingControl(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/sandbox/stripe', (request) => {
    const { stripe } = sandbox.world.funding;
    const { enabled, testMode } = bodyOf(request);
    if (typeof enabled === 'boolean') stripe.enabled = enabled;
    if (typeof testMode === 'boolean') stripe.testMode = testMode;
    sandbox.changed();
    return stripe;
  });

  app.post('/sandbox/stripe/report', (request) => {
    const { userId } = namedAccount(sandbox, request);
    const own = sandbox.world.funding.stripeSessions.filter((one) => one.userId === userId);
    const newest = own.at(-1);
    if (!newest) throw new Refusal(404, 'NOT_FOUND');
    newest.status = textOf(bodyOf(request).status) ?? null;
    sandbox.changed();
    return {};
  });
}
