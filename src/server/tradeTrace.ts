/*
 * Writes trade steps to the console as single JSON lines made from a fixed list of fields, each
 * with its own check. A check returns the value that may be written or undefined, and
 * JSON.stringify leaves undefined fields out, so the optional part of a line holds only what
 * passed. Errors and intent keys are reduced to labels by separate functions whose results fit the
 * same fields.
 */
import { isRecord } from '../lib/record';
import { isFigure } from '../lib/shape';

const STATES = new Set(
  'created prepared pending routing advancing submitting submitted open accepted sending sent uncertain terminal filled partially_filled partial_fill partial failed canceled cancelled expired rejected not_found not_started running in_progress completed success waiting queued executing confirmed settled submit_uncertain unknown'.split(
    ' ',
  ),
);

const CODES = new Set(
  'transport_error invalid_response request_failed quote_not_found quote_expired quote_already_executed quote_cancelled quote_user_mismatch quote_app_blocked quote_unfillable quote_min_order_size quote_stale_status quote_stale_price quote_insufficient_balance quote_market_inactive quote_self_custody_unsupported_venue quote_self_custody_app_fee quote_self_custody_redeem_unsupported venue_not_executable outcome_ambiguous CONFLICT INVALID_INPUT NOT_FOUND UNAUTHORIZED FORBIDDEN REQUEST_TIMEOUT'.split(
    ' ',
  ),
);
/**
 * Families let further codes through without listing each one, as long as they keep a known
 * prefix: AGG_QUOTE_EXPIRED passes, HTTP_600 does not.
 */
const CODE_FAMILY =
  /^(?:(?:AGG|ACCOUNT|TRADING|MONEY|PRIVY|RATE|VALIDATION|QUOTE|FUNDING|LEGACY)_[A-Z0-9_]{1,72}|HTTP_[1-5]\d\d)$/;

/** Addresses, hashes, tokens, links and sign-in identities never reach the log. */
const PRIVATE = /^(?:0[xX][0-9a-fA-F]+$|[1-9A-HJ-NP-Za-km-z]{32,44}$|eyJ[\w-]*\.|https?:|did:)/;

type Check = (value: unknown) => string | number | boolean | undefined;

const textWhen =
  (pattern: RegExp, longest: number): Check =>
  (value) =>
    typeof value === 'string' && value.length <= longest && pattern.test(value) ? value : undefined;

const TOKEN = /^[A-Za-z][A-Za-z0-9_.-]*$/;
const stageName = textWhen(TOKEN, 80);
const token = textWhen(TOKEN, 96);
const intentRef = textWhen(/^[0-9a-f]{8}$/, 8);
const wellFormedId = textWhen(/^[A-Za-z0-9][A-Za-z0-9_.:-]*$/, 128);

/**
 * The allowed characters shut out spaces and slashes first, then PRIVATE drops what is well formed
 * but recognisable, such as did:x. The id order_1:a passes both.
 */
const identifier: Check = (value) => {
  const id = wellFormedId(value);
  return typeof id === 'string' && !PRIVATE.test(id) ? id : undefined;
};

/**
 * An unlisted word is written as unknown, which still shows that a state was given; a value that
 * is no text is left out.
 */
const state: Check = (value) => {
  if (typeof value !== 'string') return undefined;
  return STATES.has(value) ? value : 'unknown';
};

const code: Check = (value) => {
  if (typeof value !== 'string') return undefined;
  return CODES.has(value) || CODE_FAMILY.test(value) ? value : 'other';
};

const count: Check = (value) => (isFigure(value) && value >= 0 ? value : undefined);

const flag: Check = (value) => (typeof value === 'boolean' ? value : undefined);

/**
 * A field is written only if it is listed here, and TradeTraceFields takes its names from this
 * object, so a new entry extends both.
 */
const FIELDS = {
  orderId: identifier,
  quoteId: identifier,
  intentRef,
  operation: token,
  phase: token,
  errorType: token,
  orderKind: token,
  method: token,
  state,
  previousState: state,
  reasonCode: code,
  errorCode: code,
  httpStatus: count,
  attempt: count,
  intervalMs: count,
  timeoutMs: count,
  terminal: flag,
  submissionAccepted: flag,
  recovered: flag,
  active: flag,
  recentAccount: flag,
} satisfies Record<string, Check>;

export type TradeTraceFields = { [Field in keyof typeof FIELDS]?: unknown };

/** One line a step, built from known fields only, so that support sees the way and never the money. */
export function tradeTrace(stage: string, startMs: number, fields?: TradeTraceFields | null): void {
  try {
    const now = Date.now();
    const given: Record<string, unknown> = { ...fields };
    const line: Record<string, unknown> = {
      layer: 'mobile',
      stage: stageName(stage) ?? 'invalid_stage',
      at: new Date(now).toISOString(),
      elapsedMs: Number.isFinite(startMs) ? Math.max(0, now - startMs) : 0,
    };
    // Goes through the known names and not the given ones, so an unlisted property is not copied
    // to the line.
    for (const [name, check] of Object.entries(FIELDS)) line[name] = check(given[name]);
    console.info(`[trade-trace] ${JSON.stringify(line)}`);
  } catch {
    // A trade never fails over its log.
  }
}

const ERROR_TYPES = ['AbortError', 'TypeError', 'Error'];

/**
 * Takes the code, name and status and leaves the message alone. Status 0, as a time-out carries,
 * is kept; 600 is not.
 */
export function tradeTraceError(error: unknown): {
  errorCode?: string;
  errorType: string;
  httpStatus?: number;
} {
  try {
    if (!isRecord(error)) return { errorType: 'unknown' };
    const { code: errorCode, name, status } = error;
    const known = typeof status === 'number' && Number.isInteger(status);
    return {
      errorCode: typeof errorCode === 'string' ? String(code(errorCode)) : undefined,
      errorType: ERROR_TYPES.find((type) => type === name) ?? 'unknown',
      httpStatus: known && status >= 0 && status <= 599 ? status : undefined,
    };
  } catch {
    return { errorType: 'unknown' };
  }
}

/** A short fingerprint (32-bit FNV-1a): lines of one intent match, and the key stays unwritten. */
export function tradeTraceIntent(key: unknown): string | undefined {
  if (typeof key !== 'string' || key.length > 128) return undefined;
  let hash = 2166136261;
  // Math.imul keeps the low 32 bits exact, where an ordinary product could pass 2 to the power of
  // 53 and lose them.
  for (let at = 0; at < key.length; at++) hash = Math.imul(hash ^ key.charCodeAt(at), 16777619);
  // The result of imul is signed; the shift makes it unsigned, and the padding gives the eight
  // digits that intentRef demands.
  return (hash >>> 0).toString(16).padStart(8, '0');
}
