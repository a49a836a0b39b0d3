/*
 * Fetches a buy quote for a venue other than the selected one ahead of time, and hands it over
 * when that venue is chosen. `setInput` and `touch` lead to `pump`, which asks `dueAt` for the
 * earliest time and then either sets a timer or sends through `warm`; `warm` calls `pump` again
 * once it has settled. There is at most one request in flight and one timer. `take` gives out a
 * finished quote or the running request, and the controller then forgets it.
 */
import { isRecord } from '../lib/record';
import { sameValue } from '../lib/sameValue';
import type { AggQuote, TradeSelection } from '../money/quote';
import { seedableQuote, seedUntil } from '../money/quoteChecks';
import { refusedQuote } from '../money/quoteRefusals';
import { quoteAmount } from '../money/quoteState';
import { quoteBudget } from '../server/quoteBudget';
import { hintLeft } from '../server/readRetry';
import { serverNow } from '../server/serverClock';
import type { AdoptedQuoteRequest } from './buyQuoteController';
import { quoteHoldOf } from './quoteHold';
import { moved, type SeenRow, type WarmEvidence, worse } from './warmEvidence';

/**
 * Counted from the start of the last request for the same key and venue, whether or not it
 * succeeded.
 */
export const WARM_SPACING_MS = 30_000;
export const FAILED_BACKOFF_MS = 120_000;
export const ADOPT_MAX_AGE_MS = 3_000;
/**
 * Failed requests count too. `touch`, a new input or session, and a change of the selected venue
 * start the count again.
 */
export const IDLE_WARMS = 3;

const TIMEOUT_MS = 15_000;
const MAX_RECENT_QUOTES = 20;

export type WarmQuoteParams = {
  scope: string;
  input: TradeSelection;
  /** The venue whose quote is wanted ahead of time. */
  venue: string | null;
  venues: readonly string[];
  enabled: boolean;
  locked: boolean;
  blocked: boolean;
  /** One opening of the review. */
  session: unknown;
  evidence: WarmEvidence | null;
};

export type WarmTake = { seed: AggQuote } | { adopt: AdoptedQuoteRequest } | null;

type Timer = ReturnType<typeof setTimeout>;
type InFlight = AdoptedQuoteRequest & {
  request: TradeSelection;
  startedAt: number;
  limit: Timer;
};

type Setup = {
  fetchQuote: (request: TradeSelection, signal: AbortSignal) => Promise<unknown>;
  now?: () => number;
  setTimer?: (run: () => void, ms: number) => Timer;
  clearTimer?: (timer: Timer) => void;
  budget?: Pick<
    typeof quoteBudget,
    'start' | 'started' | 'recent' | 'freeAt' | 'hold' | 'holdUntil'
  >;
};

/**
 * The venue is left out, so a change of venue keeps what was gathered for the same trade. The
 * amount goes in as typed: '5' and '5.0' make different keys.
 */
export const warmKey = ({ scope, input }: WarmQuoteParams): string =>
  JSON.stringify([
    'warm',
    scope,
    input.conditionId.toLowerCase(),
    input.outcomeIndex,
    input.amountUsd,
  ]);

/** The request that a sheet would send after a change to this venue; null for anything but a plain buy. */
export function buyOn(selection: TradeSelection, venue: string): TradeSelection | null {
  // A missing side counts as a buy and is written out in the result, so that a warmed request and
  // a later selection compare as equal.
  const { conditionId, outcomeIndex, side = 'buy', positionExit, venueMarketOutcomeId } = selection;
  const amountUsd = quoteAmount(selection.amountUsd);
  const isPlain = side === 'buy' && !positionExit && !venueMarketOutcomeId;
  return isPlain && amountUsd ? { conditionId, outcomeIndex, amountUsd, side, venue } : null;
}

function warmRequest(params: WarmQuoteParams): TradeSelection | null {
  const { enabled, locked, blocked, venue, venues, input } = params;
  // 'all' is never warmed, though it may be listed in `venues`, and neither is the venue already
  // selected.
  const isWanted = enabled && !locked && !blocked && venue !== 'all' && venue !== input.venue;
  return isWanted && venue && venues.includes(venue) ? buyOn(input, venue) : null;
}

const sameRequest = (a: TradeSelection, b: TradeSelection): boolean =>
  sameValue(
    { ...a, conditionId: a.conditionId.toLowerCase() },
    { ...b, conditionId: b.conditionId.toLowerCase() },
  );

/** The same request would be refused again. */
function isDefinite(failure: unknown): boolean {
  const refusal = refusedQuote(failure);
  if (refusal) return !refusal.retryable;
  // Without a recognised refusal the HTTP status decides: 409 is definite, while 408, 429 and 500
  // are not. A failure without a status becomes NaN, which fails the range check and so counts as
  // passing.
  const status = isRecord(failure) ? Number(failure.status) : Number.NaN;
  return status >= 400 && status < 500 && status !== 408 && status !== 429;
}

/** Fetches the quote of the venue that a person is likely to change to, sparingly. */
export function createWarmQuoteController({
  fetchQuote,
  now = serverNow,
  setTimer = setTimeout,
  clearTimer = clearTimeout,
  budget = quoteBudget,
}: Setup) {
  // Keyed by venue alone. That holds because `setInput` clears the map when the key or the session
  // changes.
  const seeds = new Map<string, AggQuote>();
  // Keeps what the review showed when the request was sent, so that later evidence can be compared
  // with it.
  const refusals = new Map<string, { at: number; shown: WarmEvidence | null }>();
  let params: WarmQuoteParams | null = null;
  let isDisposed = false;
  // Also tells `warm` after its wait whether the request is still its own.
  let inFlight: InFlight | null = null;
  let wakeUp: Timer | undefined;
  let warmCount = 0;

  /** Lets go of the request: whatever becomes of it is no longer heard here. */
  function detach(): InFlight | null {
    const request = inFlight;
    if (request) clearTimer(request.limit);
    inFlight = null;
    return request;
  }

  // Refusals and the count stay, so a lock or `halt` does not earn a venue extra requests.
  function stop(): void {
    detach()?.abort.abort();
    if (wakeUp !== undefined) clearTimer(wakeUp);
    seeds.clear();
  }

  /** When the venue may be asked next; null for not before the person does something. */
  function dueAt(asked: WarmQuoteParams, request: TradeSelection): number | null {
    if (warmCount >= IDLE_WARMS) return null;
    const at = now();
    const { venue } = request;
    const seed = seeds.get(venue);
    const refusal = refusals.get(venue);
    if (refusal && moved(refusal.shown, asked.evidence)) refusals.delete(venue);
    const refusedAt = refusals.get(venue)?.at;
    const startedAt = budget.started(warmKey(asked), venue);
    // The latest limit wins, and one that does not apply falls back to the present. For a request
    // that started and was refused 10 s ago, the spacing leaves 20 s and the refusal 110 s, so the
    // wait is at least 110 s.
    return Math.max(
      at,
      seed && seedableQuote(seed, request, at) ? seedUntil(seed) : at,
      refusedAt === undefined ? at : refusedAt + FAILED_BACKOFF_MS,
      budget.holdUntil(),
      budget.recent(at) >= MAX_RECENT_QUOTES ? budget.freeAt(MAX_RECENT_QUOTES, at) : at,
      startedAt == null ? at : startedAt + WARM_SPACING_MS,
    );
  }

  // May be called at any time: it drops the old timer first, so repeated calls never leave two
  // wake-ups running.
  function pump(): void {
    if (wakeUp !== undefined) clearTimer(wakeUp);
    const request = params && warmRequest(params);
    if (isDisposed || inFlight || !params || !request) return;
    const due = dueAt(params, request);
    if (due === null) return;
    const waitMs = hintLeft(due, now());
    if (waitMs > 0) wakeUp = setTimer(pump, waitMs);
    else void warm(params, request);
  }

  async function warm(asked: WarmQuoteParams, request: TradeSelection): Promise<void> {
    const { venue } = request;
    const refuse = () => refusals.set(venue, { at: now(), shown: asked.evidence });
    const abort = new AbortController();
    // Booked before the reply, so that a failing venue is spaced out like any other.
    budget.start(warmKey(asked), venue, now());
    warmCount++;
    // The async wrapper turns an exception thrown directly by `fetchQuote` into a rejection, which
    // the `catch` below handles.
    const reply = (async () => fetchQuote(request, abort.signal))();
    const limit = setTimer(() => {
      // Detaching comes before the abort, so the rejection that may follow is ignored and not
      // booked as a refusal. The venue then waits only for the spacing.
      detach()?.abort.abort();
      pump();
    }, TIMEOUT_MS);
    const own: InFlight = { abort, reply, request, startedAt: now(), limit };
    inFlight = own;
    try {
      const quote = await reply;
      // The request was taken, stopped or timed out during the wait. A newer one may be in flight
      // by now, so nothing here may be touched.
      if (inFlight !== own) return;
      if (seedableQuote(quote, request, now())) {
        seeds.set(venue, quote);
        refusals.delete(venue);
      } else refuse();
    } catch (failure) {
      if (inFlight !== own) return;
      // A hold delays requests through the shared budget, and a definite failure rests this venue.
      // Anything else leaves no mark, and the venue may be asked again after the spacing.
      const hold = quoteHoldOf(failure);
      if (hold) {
        const scope = hold.kind === 'provider' ? 'provider' : 'quotes';
        budget.hold(now() + hold.delayMs, scope);
      } else if (isDefinite(failure)) refuse();
    }
    detach();
    pump();
  }

  // Gives out what is ready for this selection, at most once. A seed that is worse than the row
  // the person saw is dropped as well, and null is returned.
  function take(selection: TradeSelection, seen?: SeenRow): WarmTake {
    const request = isDisposed || !params ? null : buyOn(selection, selection.venue);
    if (!request) return null;
    const { venue } = request;
    const seed = seeds.get(venue);
    if (seed?.quote && seedableQuote(seed, request, now())) {
      seeds.delete(venue);
      return worse(seed.quote, seen) ? null : { seed };
    }
    if (!inFlight || !sameRequest(inFlight.request, request)) return null;
    const { abort, reply, startedAt } = inFlight;
    // Clears the time limit too: from here on, whoever adopts the request has to abort it.
    detach();
    if (now() - startedAt <= ADOPT_MAX_AGE_MS) return { adopt: { abort, reply } };
    abort.abort();
    return null;
  }

  return {
    take,
    setInput(next: WarmQuoteParams): void {
      if (isDisposed) return;
      const isSame =
        params !== null && warmKey(params) === warmKey(next) && params.session === next.session;
      // Another trade or session starts from nothing. A lock on the same one drops the seeds and
      // the running request but remembers refusals.
      if (!isSame) {
        stop();
        refusals.clear();
        warmCount = 0;
      } else if (next.locked) stop();
      // Has to come before `params` is replaced, since it compares the old selection with the new
      // one.
      if (params?.input.venue !== next.input.venue) warmCount = 0;
      params = next;
      pump();
    },
    /** The person is looking: more may be fetched. */
    touch(): void {
      warmCount = 0;
      pump();
    },
    halt: stop,
    dispose(): void {
      isDisposed = true;
      stop();
      refusals.clear();
    },
  };
}
