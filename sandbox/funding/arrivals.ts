import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bodyOf, textOf } from '../access';
import { accountById } from '../accounts/accounts';
import { micros } from '../money/amounts';
import { finishDeposit, receiveDeposit } from '../money/deposits';
import { walletFor } from '../money/wallet';
import type { Micros } from '../money/world';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { centsOf } from './amounts';

const COINS_USD = 50;

/** What people pay in from elsewhere is there at once, unless a test decides when money moves. */
export function arrivalEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const isPlayed = () => sandbox.world.money.ending === 'in time';

  const arrive = (userId: string, amount: Micros) => {
    const wallet = walletFor(sandbox, userId);
    finishDeposit(sandbox, wallet, receiveDeposit(sandbox, wallet, amount), 'completed');
  };

  /** A card checkout of the sign-in service was finished. */
  app.post('/sandbox-sign-in/card-purchases', (request) => {
    const userId = ownerOf(sandbox, addressIn(request));
    const cents = centsOf(bodyOf(request).amount, 5, 10_000);
    if (isPlayed()) arrive(userId, micros(cents / 100));
    return {};
  });

  /** Somebody says that they have sent coins. */
  app.post('/sandbox-sign-in/transfers', (request) => {
    const address = addressIn(request);
    const { relayIntents } = sandbox.world.funding;
    const asked = relayIntents.find(({ depositAddress }) => depositAddress === address);
    const userId = asked?.userId ?? ownerOf(sandbox, address);
    if (!isPlayed()) return {};
    if (asked) asked.status = 'success';
    arrive(userId, asked?.amountOut ?? micros(COINS_USD));
    return {};
  });
}

const addressIn = (request: FastifyRequest): string => textOf(bodyOf(request).address) ?? '';

function ownerOf(sandbox: Sandbox, address: string): string {
  const wallet = Object.values(sandbox.world.money.wallets).find(
    ({ userId, system, tradingAddress }) => {
      const own = accountById(sandbox, userId)?.wallets;
      return address === own?.solana || address === (system === 'agg' ? tradingAddress : own?.evm);
    },
  );
  if (!wallet) throw new Refusal(404, 'ADDRESS_UNKNOWN');
  return wallet.userId;
}
