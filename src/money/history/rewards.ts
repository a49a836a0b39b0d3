/*
 * Builds history rows for rewards money coming in as cashback and going out as a cash-out. A
 * statement entry is checked here and gives null when it is something else; a claim is handed to
 * validateRewardPublicClaim after its owner has been compared.
 */
import { isRecord } from '../../lib/record';
import { validateRewardPublicClaim } from '../rewardClaim';
import { explorer } from './chains';
import { instant, optionalOwner, owner, recordOf, shortText, valid } from './checks';
import { amount, detail, type HistoryDetail, headline, type WalletHistoryItem } from './item';

/**
 * Accepts a minus, so that a debit passes as well formed and is then skipped instead of throwing.
 */
const SIGNED_ATOMIC = /^-?(?:0|[1-9]\d{0,77})$/;
const CASHBACK_KEYS = ['reward:cashback:', 'earned-fee:'];

/** A credit of the rewards statement; null for one that is no cashback. */
export function cashback(value: unknown, userId: string): WalletHistoryItem | null {
  const entry = recordOf(value);
  optionalOwner(entry, userId);
  const key = shortText(entry.idempotencyKey);
  const refId = shortText(entry.refId);
  const refType = shortText(entry.refType);
  const { amountAtomic } = entry;
  valid(typeof amountAtomic === 'string' && SIGNED_ATOMIC.test(amountAtomic));
  const at = instant(entry.at);
  // All fields are checked before this, so a malformed entry throws even if it is no cashback.
  // BigInt keeps up to 78 digits exact, which a number could not.
  if (BigInt(amountAtomic) <= 0n || refType !== 'reward') return null;
  if (!CASHBACK_KEYS.some((prefix) => key.startsWith(prefix))) return null;

  const earned = amount(amountAtomic, 'USDC');
  const details: HistoryDetail[] = [];
  detail(details, 'Amount earned', earned);
  detail(details, 'Reward ID', refId, true);
  detail(details, 'Destination', 'Rewards balance');
  return {
    id: `cashback:${key}`,
    title: 'Cashback earned',
    amount: headline(earned, '+'),
    at,
    status: 'Earned',
    tone: 'success',
    pending: false,
    details,
  };
}

/**
 * 'open' stands for any status other than the two named here.
 */
const PAYOUT_STATES = {
  paid: { status: 'Paid', tone: 'success', pending: false },
  not_sent: { status: 'Not sent', tone: 'neutral', pending: false },
  open: { status: 'Pending', tone: 'pending', pending: true },
} as const;

export function payout(value: unknown, userId: string): WalletHistoryItem {
  // Compared before the claim is validated, so a foreign claim throws HistoryOwnerError. A value
  // that is no record gives undefined, which matches no user id.
  owner(isRecord(value) ? value.userId : undefined, userId);
  const claim = validateRewardPublicClaim(value, userId);
  const { status, signature } = claim;
  const received = amount(claim.receiveAtomic, 'USDC');
  const details: HistoryDetail[] = [];
  detail(details, status === 'paid' ? 'Received amount' : 'Requested amount', received);
  // A fixed text, because the validation above turns down a claim with a fee such as '1'.
  detail(details, 'Fee', '0.00 USDC');
  detail(details, 'Network', 'Solana');
  detail(details, 'To', claim.recipient, true);
  detail(details, 'Cash-out ID', claim.claimId, true);
  // Without a signature this detail is left out, and explorer() below gives no link.
  detail(details, 'Transaction ID', signature, true);
  const explorerUrl = explorer('solana', signature);
  return {
    id: `cash-out:${claim.claimId}`,
    title: 'Rewards cash-out',
    amount: headline(received, '−'),
    at: instant(claim.createdAt),
    ...PAYOUT_STATES[status === 'paid' || status === 'not_sent' ? status : 'open'],
    details,
    ...(explorerUrl && { explorerUrl }),
  };
}
