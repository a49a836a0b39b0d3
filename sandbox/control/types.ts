export type Fault = {
  method?: string;
  /** A path such as "/api/agg/orders"; `*` stands for any text. */
  path: string;
  /** How many calls it meets; 1 by default. */
  times?: number | 'always';
  status?: number;
  code?: string;
  /** Sent in place of `{ error: code }`; a text is sent as it stands. */
  body?: unknown;
  /** Seconds, or an HTTP date. */
  retryAfter?: number | string;
  waitMs?: number;
  drop?: boolean;
  /** Let the server do its work first, then wait, drop or answer as told. */
  afterWork?: boolean;
};

export type ReceivedRequest = {
  at: number;
  method: string;
  path: string;
  /** The `Idempotency-Key` header. */
  key: string | null;
  body: unknown;
  /** null while unanswered, and for ever when the connection was dropped. */
  status: number | null;
};

export type OperationKind = 'order' | 'redemption' | 'withdrawal' | 'deposit' | 'migration';

export type OperationStep = {
  kind: OperationKind;
  /** The newest open one when absent. */
  id?: string;
  /** "pending" moves it on; the others end it. */
  to: 'pending' | 'completed' | 'partial' | 'failed' | 'uncertain';
  reasonCode?: string;
};

/** How an account is found: by its e-mail or its user id. */
export type AccountName = string;

export type AccountChange = {
  restricted?: boolean;
  /** Spendable cash in dollars. */
  cashUsd?: number;
  handle?: string | null;
  moneySystem?: 'agg' | 'legacy' | 'verifying';
  /** "legacy" money with "agg" execution is an account that can be activated. */
  executionProvider?: 'agg' | 'legacy';
};
