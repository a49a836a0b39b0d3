/*
 * Plays a card purchase of USDC from sign-up to payout. A client opens a flow with an email,
 * authorizes it with a customer id, creates a session from that flow and checks the session out; a
 * step is refused when the one before it is missing. Flows and sessions live in
 * sandbox.world.funding, and the handlers that alter them call sandbox.changed(). The payout has
 * no endpoint: a repeating task goes through the sessions and credits those whose checkout is long
 * enough ago.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { micros } from '../money/amounts';
import { receiveDeposit } from '../money/deposits';
import { hasEnded } from '../money/ending';
import { callerWallet, walletFor } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { centsOf, dollars } from './amounts';
import type { LinkFlow, StripeSession } from './world';

const FLOW_LIFE_MS = 3_600_000;
/**
 * Ten minutes from the session's creation, checked only until its first checkout.
 */
const QUOTE_LIFE_MS = 600_000;
const DELIVERED_AFTER_MS = 5_000;
const FEE_SHARE = 0.039;
const NETWORK_FEE_CENTS = 5;

type OfFlow = { Params: { flowId: string } };

export function stripeEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const invalid = () => new Refusal(400, 'VALIDATION_FAILED');
  // The owner is part of the search, so somebody else's flow gives the same 404 as an unknown id.
  // Age is checked at each lookup: after an hour a flow can't be authorized, read or used for a
  // new session.
  const flowOf = (userId: string, flowId: unknown): LinkFlow => {
    const flow = sandbox.world.funding.linkFlows.find(
      (one) => one.id === flowId && one.userId === userId,
    );
    if (!flow) throw new Refusal(404, 'FLOW_NOT_FOUND');
    if (sandbox.now() - flow.createdAtMs > FLOW_LIFE_MS) throw new Refusal(409, 'FLOW_EXPIRED');
    return flow;
  };
  // Takes the same delay as deliver, so a session stops being pending when its payout falls due.
  const isOver = (checkoutAtMs: number) => hasEnded(sandbox, checkoutAtMs, DELIVERED_AFTER_MS);
  const sessionsOf = (userId: string) =>
    sandbox.world.funding.stripeSessions.filter((session) => session.userId === userId);

  sandbox.every(1000, () => {
    for (const session of sandbox.world.funding.stripeSessions) deliver(sandbox, session);
  });

  app.get('/api/users/:userId/fiat/stripe/config', () => {
    const { enabled, testMode } = sandbox.world.funding.stripe;
    return {
      enabled,
      publishableKey: testMode ? 'pk_test_sandbox' : 'pk_live_sandbox',
      testMode,
      chainId: testMode ? 8453 : 137,
      network: networkOf(testMode),
      asset: 'USDC',
    };
  });

  app.get('/api/users/:userId/fiat/stripe/sessions/pending', (request) => {
    const own = sessionsOf(callerOf(request).userId);
    // Sessions are pushed as they are made, so findLast gives the newest. A status set by a test
    // keeps a session pending whatever the time; without one, it must be checked out and not yet
    // over.
    const pending = own.findLast(
      ({ status, checkoutAtMs }) => status || (checkoutAtMs !== null && !isOver(checkoutAtMs)),
    );
    if (!pending) return { session: null, status: null, customerId: null };
    const { customerId, status } = pending;
    return {
      session: sessionRecord(pending),
      status: status ?? 'fulfillment_processing',
      customerId,
    };
  });

  app.post('/api/users/:userId/fiat/stripe/flows', (request) => {
    const email = textOf(bodyOf(request).email)?.trim() ?? '';
    if (!/^\S+@\S+\.\S+$/.test(email)) throw invalid();
    const flow: LinkFlow = {
      id: randomUUID(),
      userId: callerOf(request).userId,
      email,
      customerId: null,
      createdAtMs: sandbox.now(),
    };
    sandbox.world.funding.linkFlows.push(flow);
    sandbox.changed();
    return { flowId: flow.id, authIntentId: `lai_${flow.id.replaceAll('-', '')}` };
  });

  app.post<OfFlow>('/api/users/:userId/fiat/stripe/flows/:flowId/authorize', (request) => {
    const flow = flowOf(callerOf(request).userId, request.params.flowId);
    const customerId = textOf(bodyOf(request).customerId);
    if (!customerId) throw invalid();
    // The first customer id sticks to the flow. Sending the same one again is fine, another is
    // refused.
    if (flow.customerId && flow.customerId !== customerId) throw new Refusal(403, 'FORBIDDEN');
    flow.customerId = customerId;
    sandbox.changed();
    return customerRecord(customerId);
  });

  app.get<OfFlow>('/api/users/:userId/fiat/stripe/flows/:flowId/customer', (request) => {
    const { customerId } = flowOf(callerOf(request).userId, request.params.flowId);
    if (!customerId) throw new Refusal(404, 'FLOW_NOT_FOUND');
    return customerRecord(customerId);
  });

  app.post('/api/users/:userId/fiat/stripe/sessions', (request) => {
    const { userId, wallets } = callerOf(request);
    const { flowId, paymentToken, requestId, fiatAmount } = bodyOf(request);
    if (typeof requestId !== 'string' || !textOf(paymentToken)) throw invalid();
    // A repeated requestId gets the session it made before, whatever else the body says. This
    // comes ahead of flowOf, so a retry still works after the flow has expired.
    const made = sessionsOf(userId).find((session) => session.requestId === requestId);
    if (made) return sessionRecord(made);
    const { id, customerId } = flowOf(userId, flowId);
    if (!customerId) throw new Refusal(404, 'FLOW_NOT_FOUND');
    const wallet = callerWallet(sandbox, request);
    const { testMode } = sandbox.world.funding.stripe;
    // testMode is copied from the settings, so switching them later changes neither the network
    // nor the payout of this session.
    const session: StripeSession = {
      id: randomUUID(),
      onrampSessionId: `cos_${randomUUID().replaceAll('-', '')}`,
      userId,
      flowId: id,
      requestId,
      customerId,
      destinationAddress: wallet.system === 'agg' ? wallet.tradingAddress : wallets.evm,
      testMode,
      amountCents: centsOf(fiatAmount, 5, testMode ? 100 : 10_000),
      createdAtMs: sandbox.now(),
      checkoutAtMs: null,
      delivered: false,
    };
    sandbox.world.funding.stripeSessions.push(session);
    sandbox.changed();
    return sessionRecord(session);
  });

  app.post<{ Params: { sessionId: string } }>(
    '/api/users/:userId/fiat/stripe/sessions/:sessionId/checkout',
    (request) => {
      const own = sessionsOf(callerOf(request).userId);
      const session = own.find(({ id }) => id === request.params.sessionId);
      if (!session) throw new Refusal(404, 'NOT_FOUND');
      const waited = sandbox.now() - session.createdAtMs;
      // Only a session without a checkout can expire: a first checkout after 601 s is refused,
      // while one checked out after 300 s may be asked for again at 900 s.
      if (session.checkoutAtMs === null && waited > QUOTE_LIFE_MS) {
        throw new Refusal(409, 'QUOTE_EXPIRED');
      }
      // Keeps the time of the first checkout, so repeated calls don't put off the payout.
      session.checkoutAtMs ??= sandbox.now();
      sandbox.changed();
      return { clientSecret: `${session.onrampSessionId}_secret_sandbox` };
    },
  );
}

function deliver(sandbox: Sandbox, session: StripeSession) {
  const { checkoutAtMs, amountCents, userId, testMode, delivered } = session;
  // Sessions in test mode stop here on every tick and never reach a wallet.
  if (delivered || testMode || checkoutAtMs === null) return;
  if (!hasEnded(sandbox, checkoutAtMs, DELIVERED_AFTER_MS)) return;
  // Marked before the deposit, so later ticks pass it by and the money is credited once.
  session.delivered = true;
  // The whole purchase is credited, because the fees are charged on top: 2500 cents arrive as 25
  // dollars.
  receiveDeposit(sandbox, walletFor(sandbox, userId), micros(amountCents / 100));
}

const networkOf = (testMode: boolean) => (testMode ? 'base' : 'polygon');

/** The sandbox's customers have all passed every check. */
const customerRecord = (customerId: string) => ({
  customerId,
  kycTiers: [{ tier: 'l2', status: 'verified' }],
  kycStatus: 'verified',
  idDocStatus: 'verified',
  providedFields: ['dob', 'id_number'],
});

function sessionRecord(session: StripeSession) {
  const { amountCents } = session;
  // Rounded up to a whole cent. For 2500 cents the share is 97.5, so the fee is 98 and the total
  // 2500 + 98 + 5 = 2603 cents.
  const feeCents = Math.ceil(amountCents * FEE_SHARE);
  return {
    sessionId: session.id,
    onrampSessionId: session.onrampSessionId,
    destinationAddress: session.destinationAddress,
    network: networkOf(session.testMode),
    testMode: session.testMode,
    quote: {
      currency: 'usd',
      asset: 'USDC',
      sourceAmount: dollars(amountCents),
      transactionFee: dollars(feeCents),
      networkFee: dollars(NETWORK_FEE_CENTS),
      sourceTotalAmount: dollars(amountCents + feeCents + NETWORK_FEE_CENTS),
      destinationAmount: dollars(amountCents),
    },
  };
}
