import type { FastifyInstance } from 'fastify';
import { bodyOf, routeOf } from '../access';
import { accountById } from '../accounts/accounts';
import { micros } from '../money/amounts';
import { receiveDeposit } from '../money/deposits';
import { walletFor } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { centsOf } from './amounts';
import { advanceRelay } from './relay';

const COINS_USD = 50;
const MOMENT_MS = 1000;

/** When somebody last read their address, their newest deposits and what became of a conversion. */
type Reads = { address: number; deposits: number; relay: number };

/** Money from elsewhere comes by itself, unless a test decides when money moves. */
export function arrivalEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const isPlayed = () => sandbox.world.money.ending === 'in time';
  const readsOf = new Map<string, Reads>();

  app.addHook('onResponse', async (request) => {
    if (!request.account) return;
    const { userId } = request.account;
    const route = routeOf(request);
    const now = sandbox.now();
    if (route.endsWith('/deposit-addresses')) {
      readsOf.set(userId, { deposits: 0, relay: 0, ...readsOf.get(userId), address: now });
    }
    const reads = readsOf.get(userId);
    if (!reads) return;
    if (route.endsWith('/relay-intents')) reads.relay = now;
    // The wallet's history reads more than ten.
    if (request.url.endsWith('/deposits?limit=10')) reads.deposits = now;
  });

  // No app tells a server that coins were sent. But it reads the deposits once along with the
  // address, to know the old ones, and again as soon as its user waits for a new one.
  sandbox.every(MOMENT_MS, () => {
    for (const [userId, { address, deposits, relay }] of readsOf) {
      if (deposits - address < MOMENT_MS || sandbox.now() - deposits < MOMENT_MS) continue;
      readsOf.delete(userId);
      if (isPlayed()) sendCoins(sandbox, userId, relay > address - MOMENT_MS);
    }
  });

  /** A card checkout of the sign-in service was finished. */
  app.post('/sandbox-sign-in/card-purchases', (request) => {
    const { address, amount } = bodyOf(request);
    const cents = centsOf(amount, 5, 10_000);
    const wallet = Object.values(sandbox.world.money.wallets).find(
      ({ userId, system, tradingAddress }) =>
        address === (system === 'agg' ? tradingAddress : accountById(sandbox, userId)?.wallets.evm),
    );
    if (!wallet) throw new Refusal(404, 'ADDRESS_UNKNOWN');
    if (isPlayed()) receiveDeposit(sandbox, wallet, micros(cents / 100));
    return {};
  });
}

function sendCoins(sandbox: Sandbox, userId: string, isConverted: boolean) {
  const asked = sandbox.world.funding.relayIntents.findLast((one) => one.userId === userId);
  if (isConverted && asked) advanceRelay(sandbox, asked, 'success');
  else receiveDeposit(sandbox, walletFor(sandbox, userId), micros(COINS_USD));
}
