/*
 * Puts the groups of money routes on one app and gives them all the same sandbox, so that what one
 * group changes is there for the others to read.
 */
import type { FastifyInstance } from 'fastify';
import type { Sandbox } from '../sandbox';
import { claimEndpoints } from './claims';
import { moneyControl } from './control';
import { depositEndpoints } from './deposits';
import { fundingEndpoints } from './funding';
import { insightsEndpoints } from './insights';
import { legacyMoneyEndpoints } from './legacy';
import { orderEndpoints } from './orders';
import { quoteEndpoints } from './quotes';
import { stagingEndpoints } from './staging';
import { withdrawalEndpoints } from './withdrawals';

/**
 * Call this once for an app: Fastify rejects a method and path that are declared twice.
 */
export function moneyEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  moneyControl(app, sandbox);
  stagingEndpoints(app, sandbox);
  fundingEndpoints(app, sandbox);
  quoteEndpoints(app, sandbox);
  orderEndpoints(app, sandbox);
  claimEndpoints(app, sandbox);
  withdrawalEndpoints(app, sandbox);
  depositEndpoints(app, sandbox);
  insightsEndpoints(app, sandbox);
  legacyMoneyEndpoints(app, sandbox);
}
