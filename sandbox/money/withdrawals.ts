/*
 * Takes a withdrawal from a priced preview to its end. The preview fixes amount, fee and
 * destination for a minute; sending turns it into an open operation, which reserves the amount but
 * leaves the cash untouched; finishWithdrawal takes the cash and closes the operation. Sending and
 * resolving both go through once with the caller's key, and what the app reads is built by
 * withdrawalRecord.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, textOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { amountOf, isoTime, micros, newHash } from './amounts';
import { chainById, validAddress } from './chains';
import { keyOf, once } from './keys';
import {
  availableCash,
  findOperation,
  notSent,
  operationBase,
  operationRecord,
  operationsOf,
  refuseWhileMoneyIsOpen,
  tradingWallet,
} from './wallet';
import type { OperationResult, Wallet, Withdrawal, WithdrawalPreview } from './world';

const PREVIEW_LIFE_MS = 60_000;
const PREVIEWS_KEPT = 50;
const LEAST = micros(1);

export function withdrawalEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/api/agg/withdrawals/preview', (request) => {
    const wallet = tradingWallet(sandbox, request);
    refuseWhileMoneyIsOpen(wallet);
    const preview = previewFor(sandbox, wallet, bodyOf(request));
    // slice(-49) keeps the newest 49, and the new one makes 50. A preview pushed out can't be sent
    // any more, but withdrawals made from it hold on to their terms.
    wallet.previews = [...wallet.previews.slice(1 - PREVIEWS_KEPT), preview];
    sandbox.changed();
    // The fee comes out of the amount and is not added to it: $10 with a fee of $0.50 debits 10
    // and delivers 9.50.
    return {
      previewId: preview.id,
      amountAtomic: String(preview.amount),
      pricingStatus: 'quoted',
      receiveAmountAtomic: String(preview.amount - preview.fee),
      feeAtomic: String(preview.fee),
      debitAtomic: String(preview.amount),
      maxDebitAtomic: String(preview.amount),
      expiresAt: isoTime(preview.expiresAt),
    };
  });

  app.post('/api/agg/withdrawals', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const key = keyOf(request);
    const previewId = textOf(bodyOf(request).previewId) ?? '';
    // The checks sit inside the callback, so they run only if once calls it. Placed before it,
    // they would refuse a repeated request because of the open withdrawal that the first one made.
    const withdrawal = once<Withdrawal>(sandbox, wallet, key, ['withdrawal', previewId], () => {
      refuseWhileMoneyIsOpen(wallet);
      const preview = wallet.previews.find((one) => one.id === previewId);
      // A preview is already over in the very millisecond of its expiresAt.
      if (!preview || preview.expiresAt <= sandbox.now()) {
        throw new Refusal(409, 'AGG_PREVIEW_EXPIRED');
      }
      // Finished withdrawals count too, so one preview serves for a single withdrawal, whatever
      // became of it.
      if (operationsOf(wallet, 'withdrawal').some((one) => one.previewId === previewId)) {
        throw new Refusal(409, 'AGG_MONEY_CONFLICT');
      }
      // Checked again because orders placed since the preview may have reserved some of the cash.
      if (preview.amount > availableCash(wallet)) throw new Refusal(409, 'AGG_INSUFFICIENT_FUNDS');
      return newWithdrawal(sandbox, wallet, key, previewId);
    });
    return { withdrawal: withdrawalRecord(withdrawal) };
  });

  // Settles what became of a request to send. It passes the same key and the same description to
  // once as sending does, so both speak of one request. A withdrawal made here is recorded as
  // terminal and not sent, with notSent spread last to replace the "created" state. An expired
  // preview doesn't matter, as no money will move.
  app.post('/api/agg/withdrawal-intents/resolve', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const key = keyOf(request);
    const previewId = textOf(bodyOf(request).previewId) ?? '';
    const withdrawal = once<Withdrawal>(sandbox, wallet, key, ['withdrawal', previewId], () => ({
      ...newWithdrawal(sandbox, wallet, key, previewId),
      ...notSent,
    }));
    return { withdrawal: withdrawalRecord(withdrawal) };
  });

  app.get('/api/agg/withdrawals', (request) => {
    const wallet = tradingWallet(sandbox, request);
    // The list leaves out legacy withdrawals, which the lookup by id still finds. Reversing before
    // the cut keeps the newest 100.
    const withdrawals = operationsOf(wallet, 'withdrawal').filter((one) => one.source === 'agg');
    return {
      userId: wallet.userId,
      withdrawals: withdrawals.map(withdrawalRecord).reverse().slice(0, 100),
    };
  });

  app.get<{ Params: { id: string } }>('/api/agg/withdrawals/:id', (request) => {
    const wallet = tradingWallet(sandbox, request);
    return { withdrawal: withdrawalRecord(findOperation(wallet, 'withdrawal', request.params.id)) };
  });
}

function previewFor(
  sandbox: Sandbox,
  wallet: Wallet,
  body: Record<string, unknown>,
): WithdrawalPreview {
  const chain = chainById(body.destinationChainId);
  const token = chain?.tokens.find((one) => one.symbol === body.tokenSymbol);
  if (!chain || !token) throw new Refusal(400, 'AGG_UNSUPPORTED_DESTINATION');
  const { destinationAddress: address } = body;
  if (!validAddress(chain, address)) throw new Refusal(400, 'AGG_INVALID_DESTINATION');
  const available = availableCash(wallet);
  // With max the whole available balance is the amount, and the fee is paid out of it.
  const amount = body.max === true ? available : amountOf(body.amountAtomic);
  const fee = micros(chain.feeUsd);
  if (amount > available) throw new Refusal(409, 'AGG_INSUFFICIENT_FUNDS');
  // At least a dollar, and more than the fee, so that something arrives. With max on an empty
  // wallet the amount is 0, which passes the check above and is refused here.
  if (amount < LEAST || amount <= fee) throw new Refusal(409, 'AGG_WITHDRAWAL_UNVIABLE');
  return {
    id: randomUUID(),
    expiresAt: sandbox.now() + PREVIEW_LIFE_MS,
    amount,
    fee,
    tokenSymbol: token.symbol,
    chainId: chain.chainId,
    chain: chain.key,
    address,
  };
}

/**
 * Only builds the record; neither the cash nor the wallet's list of operations is touched. The
 * terms are null when the preview is no longer kept.
 */
const newWithdrawal = (
  sandbox: Sandbox,
  wallet: Wallet,
  key: string,
  previewId: string,
): Withdrawal => ({
  kind: 'withdrawal',
  ...operationBase(sandbox, wallet, key),
  source: 'agg',
  previewId,
  terms: wallet.previews.find((one) => one.id === previewId) ?? null,
  received: 0,
  txHash: null,
});

/** Sends the money out. What does not arrive stays in the account, the fee with it. */
export function finishWithdrawal(
  sandbox: Sandbox,
  wallet: Wallet,
  withdrawal: Withdrawal,
  result: OperationResult,
): void {
  const { terms } = withdrawal;
  if (terms && (result === 'completed' || result === 'partial')) {
    const whole = terms.amount - terms.fee;
    // A partial result delivers half, rounded down, yet costs the full fee: of $10 with a fee of
    // $0.50, $4.75 arrives, $5.25 leaves the cash and $4.75 stays.
    withdrawal.received = result === 'completed' ? whole : Math.floor(whole / 2);
    withdrawal.txHash ??= newHash();
    wallet.cash -= withdrawal.received + terms.fee;
  }
  // Every result ends here, a failed one with the cash as it was. Turning terminal also lifts the
  // reservation.
  Object.assign(withdrawal, { state: 'terminal', result, updatedAt: sandbox.now() });
}

function withdrawalRecord(withdrawal: Withdrawal) {
  const { terms, txHash, received, result } = withdrawal;
  const token = chainById(terms?.chainId)?.tokens.find((one) => one.symbol === terms?.tokenSymbol);
  const decimals = token?.decimals ?? 6;
  // Scales millionths to the token's own digits. With 18 decimals this is 10^12, so $5 becomes 5 *
  // 10^18 plus 333,333,333,333; with 6 it is 1, and the added third is 0. BigInt is needed because
  // such values exceed what a number holds exactly, and fewer than 6 decimals would throw.
  const finest = 10n ** BigInt(decimals - 6);
  // Bridges pay out to the last digit of a token, which dollars don't show.
  const receivedRaw = String(BigInt(received) * finest + finest / 3n);
  // The completed amounts and proofs appear once something has been received. A test's extra
  // fields are spread last in the snapshot, so they can replace any field before them.
  return {
    ...operationRecord(withdrawal),
    request: {
      previewId: withdrawal.previewId,
      amountAtomic: String(terms?.amount ?? 0),
      tokenSymbol: terms?.tokenSymbol ?? 'USDC',
      tokenAddress: token?.address.startsWith('0x') ? token.address : undefined,
      decimals,
      destinationChainId: terms?.chainId ?? 137,
      destinationAddress: terms?.address ?? 'unknown',
    },
    snapshot: {
      status: result ?? 'pending',
      feeAtomic: String(terms?.fee ?? 0),
      ...(txHash && { legs: [{ txHash }] }),
      ...(received > 0 && {
        completedAmountAtomic: String(received),
        completedAmountRaw: receivedRaw,
        proofs:
          terms?.chainId === 137
            ? [
                {
                  chainId: 137,
                  chainNamespace: 'eip155:137',
                  txHash,
                  recipient: terms.address,
                  tokenAddress: token?.address,
                  amountRaw: receivedRaw,
                  blockRef: `60000000:${txHash}`,
                },
              ]
            : [],
      }),
      ...withdrawal.extra,
    },
  };
}
