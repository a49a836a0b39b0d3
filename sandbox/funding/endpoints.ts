import type { FastifyInstance } from 'fastify';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { arrivalEndpoints } from './arrivals';
import { coinbaseEndpoints } from './coinbase';
import { fundingControl } from './control';
import { deletionEndpoints } from './deletion';
import { relayEndpoints } from './relay';
import { stripeEndpoints } from './stripe';

export function fundingScreenEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  fundingControl(app, sandbox);
  arrivalEndpoints(app, sandbox);
  relayEndpoints(app, sandbox);
  coinbaseEndpoints(app, sandbox);
  stripeEndpoints(app, sandbox);
  deletionEndpoints(app, sandbox);

  // The older money system holds balances and pays them out; it no longer trades.
  const retired = () => {
    throw new Refusal(410, 'LEGACY_TRADING_RETIRED');
  };
  app.post('/api/orders', retired);
  app.get('/api/users/:userId/portfolio', retired);
  app.get('/api/users/:userId/positions/:conditionId/sell-preview', retired);
}
