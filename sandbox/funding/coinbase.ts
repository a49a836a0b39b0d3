import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { hasEnded } from '../money/ending';
import { callerWallet } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { centsOf, dollars } from './amounts';
import type { CoinbaseSession } from './world';

const LIMITS = { least: 5, most: 500 };
const PAID_AFTER_MS = 20_000;
const DONE_AFTER_MS = 40_000;

export function coinbaseEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const statusOf = ({ createdAtMs }: CoinbaseSession): string => {
    if (hasEnded(sandbox, createdAtMs, DONE_AFTER_MS)) return 'ONRAMP_ORDER_STATUS_COMPLETED';
    if (hasEnded(sandbox, createdAtMs, PAID_AFTER_MS)) return 'ONRAMP_ORDER_STATUS_PROCESSING';
    return 'ONRAMP_ORDER_STATUS_PENDING_PAYMENT';
  };
  const record = (session: CoinbaseSession) => ({
    sessionId: session.id,
    orderId: session.orderId,
    status: statusOf(session),
    testMode: true,
    asset: 'USDC',
    network: 'polygon',
    destinationAddress: session.destinationAddress,
    fiatAmount: dollars(session.amountCents),
    purchaseAmount: dollars(Math.floor(session.amountCents * 0.975)),
    // The provider's own page can't be had here.
    paymentLinkUrl: null,
    recoveryReason: null,
  });
  const sessionsOf = (userId: string) =>
    sandbox.world.funding.coinbaseSessions.filter((session) => session.userId === userId);
  const openOne = (userId: string) =>
    sessionsOf(userId).find((one) => statusOf(one) !== 'ONRAMP_ORDER_STATUS_COMPLETED');

  app.get('/api/users/:userId/fiat/coinbase/config', () => ({
    testMode: true,
    minAmount: dollars(LIMITS.least * 100),
    maxAmount: dollars(LIMITS.most * 100),
  }));

  app.get('/api/users/:userId/fiat/coinbase/pending', (request) => {
    const open = openOne(callerOf(request).userId);
    return { session: open ? record(open) : null };
  });

  app.post('/api/users/:userId/fiat/coinbase/sessions', (request) => {
    const { userId, wallets } = callerOf(request);
    const body = bodyOf(request);
    const requestId = textOf(body.requestId);
    if (!requestId) throw new Refusal(400, 'VALIDATION_FAILED');
    const made = sessionsOf(userId).find((session) => session.requestId === requestId);
    if (made) return record(made);
    const amountCents = centsOf(body.fiatAmount, LIMITS.least, LIMITS.most);
    if (openOne(userId)) throw new Refusal(409, 'PAYMENT_PENDING');
    const wallet = callerWallet(sandbox, request);
    const session: CoinbaseSession = {
      id: randomUUID(),
      orderId: randomUUID(),
      userId,
      requestId,
      destinationAddress: wallet.system === 'agg' ? wallet.tradingAddress : wallets.evm,
      amountCents,
      createdAtMs: sandbox.now(),
    };
    sandbox.world.funding.coinbaseSessions.push(session);
    sandbox.changed();
    return record(session);
  });

  app.get<{ Params: { sessionId: string } }>(
    '/api/users/:userId/fiat/coinbase/sessions/:sessionId',
    (request) => {
      const own = sessionsOf(callerOf(request).userId);
      const session = own.find(({ id }) => id === request.params.sessionId);
      if (!session) throw new Refusal(404, 'NOT_FOUND');
      return record(session);
    },
  );
}
