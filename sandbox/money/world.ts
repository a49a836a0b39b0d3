/** Amounts are whole millionths of a dollar or of a share. */
export type Micros = number;

export type OperationState = 'created' | 'pending' | 'uncertain' | 'terminal';
export type OperationResult = 'completed' | 'partial' | 'failed' | 'canceled' | 'not_sent';

type Operation<Kind extends string> = {
  kind: Kind;
  id: string;
  userId: string;
  /** The idempotency key it was sent under. */
  key: string;
  createdAt: number;
  updatedAt: number;
  state: OperationState;
  /** Set when the state is "terminal". */
  result: OperationResult | null;
  reasonCode: string | null;
  /** What a test adds to the record that the app reads. */
  extra?: Record<string, unknown>;
};

export type QuotedFill = {
  venue: string;
  shares: Micros;
  price: number;
  /** Dollars before the fee. */
  subtotal: Micros;
  fee: Micros;
};

export type Quote = {
  id: string;
  side: 'buy' | 'sell';
  exit: boolean;
  conditionId: string;
  outcomeIndex: number;
  venue: string;
  amount: Micros;
  fetchedAt: number;
  expiresAt: number;
  fills: QuotedFill[];
  usedBy: string | null;
};

export type OrderFill = QuotedFill & { id: string; quotedShares: Micros; realized: Micros | null };

export type Order = Operation<'order'> & {
  quoteId: string;
  quote: Quote | null;
  question: string;
  outcome: string;
  /** What was filled so far, by the place of the quote's fills. */
  fills: OrderFill[];
  /** A limit order rests until a command ends it. */
  resting?: boolean;
};

export type ClaimLeg = { outcomeId: string; venue: string; paid: Micros; txHash: string | null };

export type Claim = Operation<'redemption'> & { outcomeIds: string[]; legs: ClaimLeg[] };

export type WithdrawalTerms = {
  amount: Micros;
  fee: Micros;
  tokenSymbol: string;
  chainId: number;
  chain: string;
  address: string;
};

export type WithdrawalPreview = WithdrawalTerms & { id: string; expiresAt: number };

export type Withdrawal = Operation<'withdrawal'> & {
  source: 'agg' | 'legacy';
  previewId: string | null;
  terms: WithdrawalTerms | null;
  received: Micros;
  txHash: string | null;
};

export type Deposit = Operation<'deposit'> & {
  source: 'agg' | 'legacy';
  amount: Micros;
  from: string;
  txHash: string;
};

export type Migration = Operation<'migration'> & { amount: Micros; txHash: string | null };

export type MoneyOperation = Order | Claim | Withdrawal | Deposit | Migration;

export type Position = {
  conditionId: string;
  outcomeIndex: number;
  venue: string;
  question: string;
  outcome: string;
  imageUrl: string | null;
  shares: Micros;
  /** What the shares still held cost, without fees. */
  cost: Micros;
  boughtShares: Micros;
  boughtCost: Micros;
  realized: Micros;
  openedAt: number;
  /** How the market ended for it, and when the ledger saw that. */
  result: 'won' | 'lost' | null;
  resultAt: number | null;
  claimed: boolean;
};

export type Gain = { at: number; amount: Micros };

export type Wallet = {
  userId: string;
  system: 'agg' | 'legacy' | 'verifying';
  executionProvider: 'agg' | 'legacy';
  tradingAddress: string;
  /** All cash, the part reserved by open operations included. */
  cash: Micros;
  positions: Position[];
  operations: MoneyOperation[];
  quotes: Quote[];
  previews: WithdrawalPreview[];
  /** Each idempotency key with what was asked under it. */
  keys: Record<string, { asked: string; id: string }>;
  gains: Gain[];
  /** What the account was worth over time, in the older money system. */
  history: { atMs: number; usd: number }[];
};

export type MoneyWorld = {
  /** When operations end: on a command, at once, or after as long as they usually take. */
  ending: 'when told' | 'at once' | 'in time';
  wallets: Record<string, Wallet>;
  /** By condition id: what the Auto route saves against buying on that venue alone. */
  savings: Record<string, Saving>;
  /** Conversions offered, by the id that confirming one gives to the conversion. */
  offers: Record<string, MigrationOffer>;
};

export type MigrationOffer = {
  userId: string;
  amount: Micros;
  expiresAt: number;
  canceled: boolean;
};

export type Saving = { venue: string; amount: Micros };

export const freshMoney = (): MoneyWorld => ({
  ending: 'in time',
  wallets: {},
  savings: {},
  offers: {},
});
