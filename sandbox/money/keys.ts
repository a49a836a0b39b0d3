import type { FastifyRequest } from 'fastify';
import { own } from '../../src/lib/record';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import type { MoneyOperation, Wallet } from './world';

/**
 * Runs an operation at most once for a user and key. The key is looked up before anything else is
 * judged, so that a repeated request hears what became of the first one. A refusal leaves no trace.
 */
export function once<Made extends MoneyOperation>(
  sandbox: Sandbox,
  wallet: Wallet,
  key: string,
  asked: [kind: Made['kind'], ...details: unknown[]],
  run: () => Made,
): Made {
  const text = JSON.stringify(asked);
  // A key may be any text: the prefix keeps "__proto__" from being one of the table's own.
  const entry = `key:${key}`;
  const used = own(wallet.keys, entry);
  if (used) {
    const made = wallet.operations.find(
      (one): one is Made => one.id === used.id && one.kind === asked[0],
    );
    if (used.asked !== text || !made) throw new Refusal(409, 'AGG_MONEY_CONFLICT');
    return made;
  }
  const made = run();
  wallet.keys[entry] = { asked: text, id: made.id };
  wallet.operations.push(made);
  sandbox.changed();
  return made;
}

export function keyOf(request: FastifyRequest): string {
  const key = request.headers['idempotency-key'];
  if (typeof key !== 'string' || key === '' || key.length > 256)
    throw new Refusal(400, 'VALIDATION_FAILED');
  return key;
}
