import type {
  PendingWithdrawal,
  WithdrawalEntry,
  WithdrawalPreview,
  WithdrawalPreviewRequest,
} from '../money/withdrawals';
import type { BalanceRecord } from '../wallet/balance';
import type { WithdrawNetwork, WithdrawToken } from './networks';

export type WithdrawPhase = 'form' | 'address' | 'review' | 'status';

export type QuoteFigures = { previewId: string; debit: string | null; receive: string };

/** The quote that a review stands on, and what the user has seen of it. */
export type QuoteReview = {
  /** Tells the reviews apart: an answer for an earlier one is dropped. */
  id: number;
  quote: WithdrawalPreview;
  request: WithdrawalPreviewRequest;
  quotedAt: number;
  reviewed: QuoteFigures;
  settleFrom: number;
  requotes: { auto: number; failures: number; lastFailureAt: number };
};

export type WithdrawState = {
  focused: boolean;
  phase: WithdrawPhase;
  loading: boolean;
  /** A review, a send or a status check runs; everything else waits. */
  busy: boolean;
  error: string | null;

  userId: string | null;
  source: 'legacy' | 'agg' | null;
  balance: BalanceRecord | null;
  evidenceFailures: number;
  lastFreshReadAt: number;
  staleCashTries: number;

  networks: readonly WithdrawNetwork[];
  ownAddresses: readonly string[];
  /** The contracts of the coins themselves. */
  tokenAddresses: readonly string[];
  selectedKey: string;
  /** The coin picked by hand: it is taken up again wherever a network has it. */
  pickedToken: WithdrawToken | undefined;
  amountText: string;
  /** What Max put in the field, and the exact amount behind it. */
  maxPick: { shown: string; atomic: string } | null;
  addressText: string;
  /** It came whole, and is reviewed as soon as the rest is there. */
  isPasted: boolean;

  review: QuoteReview | null;
  refreshing: boolean;
  quoteError: string | null;
  /** The server takes no withdrawals now: Review stays off until the form is shown again. */
  halted: boolean;
  clock: number;

  pending: PendingWithdrawal | null;
  record: WithdrawalEntry | null;
  /** The status step shows a withdrawal that was found, not one sent from here. */
  resumed: boolean;
  checkFailed: boolean;
  /** Why the server said no to what was sent from here. */
  refusal: string | null;
  lockShown: boolean;
  /** A withdrawal that ended while nobody watched. */
  endedEntry: WithdrawalEntry | null;
};

export const NO_REVIEW = {
  review: null,
  refreshing: false,
  quoteError: null,
} as const;

export const initialState = (clock: number): WithdrawState => ({
  focused: false,
  phase: 'form',
  loading: true,
  busy: false,
  error: null,
  userId: null,
  source: null,
  balance: null,
  evidenceFailures: 0,
  lastFreshReadAt: 0,
  staleCashTries: 0,
  networks: [],
  ownAddresses: [],
  tokenAddresses: [],
  selectedKey: '',
  pickedToken: undefined,
  amountText: '',
  maxPick: null,
  addressText: '',
  isPasted: false,
  ...NO_REVIEW,
  halted: false,
  clock,
  pending: null,
  record: null,
  resumed: false,
  checkFailed: false,
  refusal: null,
  lockShown: false,
  endedEntry: null,
});
