/*
 * Finds out what the listed venues would give for the same trade and publishes a row for each one
 * it can speak of. Everything passes through update: it sends the first planned target that isn't
 * held back, publishes what is known and sets a timer for the next moment that matters. Replies
 * and failures are noted in learned, failures and compare and lead back to update, so at most one
 * request is in flight. A new key resets all this, while the budget outlasts it.
 */
import { fieldsOf, isRecord } from '../lib/record';
import type { AggQuote, ComparisonRequest, TradeSelection } from '../money/quote';
import {
  isAggAnswer,
  quoteRefreshAt,
  validateComparisonPreview,
  validatePreview,
} from '../money/quoteChecks';
import { refusedQuote } from '../money/quoteRefusals';
import { COMPARE_UNSUPPORTED_MS, quoteBudget } from '../server/quoteBudget';
import { hintLeft } from '../server/readRetry';
import { serverNow } from '../server/serverClock';
import { createComparisonLimits, SHORT_SPACING_MS } from './comparisonLimits';
import {
  comparisonRequest,
  endOf,
  isEligible,
  listedVenues,
  otherVenues,
  requestOf,
  SPACING_MS,
  type VenueComparisonParams,
  type VenueComparisonQuotesState,
  venueComparisonQuotesKey,
} from './comparisonParams';
import {
  comparisonPlan,
  type FailureKind,
  LAPSE_MS,
  lapsingAt,
  type Target,
} from './comparisonPlan';
import { compareRows, LOADING, ownRow, paused, rowsFrom, unavailable } from './comparisonRows';
import { createLearnedRows } from './learnedRows';
import { isRateLimit, quoteHoldOf } from './quoteHold';
import type { VenueComparisonQuote } from './venueReviewTypes';

type Timer = ReturnType<typeof setTimeout>;
/**
 * A reply compares this object by identity to learn whether it is still awaited.
 */
type InFlight = { target: Target; abort: AbortController; limit: Timer };

type Setup = {
  fetchQuote: (request: TradeSelection, signal: AbortSignal) => Promise<unknown>;
  fetchComparisons?: (request: ComparisonRequest, signal: AbortSignal) => Promise<unknown>;
  onChange: (state: VenueComparisonQuotesState) => void;
  now?: () => number;
  setTimer?: (run: () => void, ms: number) => Timer;
  clearTimer?: (timer: Timer) => void;
  budget?: typeof quoteBudget;
};

const TIMEOUT_MS = 15_000;

/**
 * The comparison's state for one key. A dueAt of 0 is due at once, retryAt is when a failed one
 * may be tried again, retried rules out a second retry, and restored limits the look-up of a
 * remembered answer to one.
 */
const freshCompare = () => ({
  sent: false,
  dueAt: 0,
  expiresAtMs: 0,
  retryAt: null as number | null,
  retried: false,
  restored: false,
});

/** Learns what every venue would give for the same money, one request at a time. */
export function createVenueComparisonQuotesController({
  fetchQuote,
  fetchComparisons,
  onChange,
  now = serverNow,
  setTimer = setTimeout,
  clearTimer = clearTimeout,
  budget = quoteBudget,
}: Setup) {
  const learned = createLearnedRows(now);
  // The key is read through a function, because it changes while the limits live on.
  const limits = createComparisonLimits({ budget, now, key: () => key });
  const failures = new Map<Target, FailureKind>();
  let splitVenues = new Set<string>();
  let compare = freshCompare();
  let params: VenueComparisonParams | null = null;
  let key = '';
  let isDisposed = false;
  let inFlight: InFlight | null = null;
  let wakeUp: Timer | undefined;
  // When the route's quote ends, or 0 without one.
  let autoUntil = 0;
  let sentAny = false;
  // The preview last taken in, known by identity, so that the same object isn't learned on each
  // input.
  let applied: AggQuote | null = null;

  // Checked against the clock on each call, so a preview that counted a moment ago may be missing
  // now.
  const currentPreview = ({ preview, input }: VenueComparisonParams): AggQuote | null =>
    preview && validatePreview(preview, input, now()) === null ? preview : null;
  const canCompare = (): boolean =>
    fetchComparisons !== undefined && !budget.compareUnsupported(now());
  // A missing preview counts as waiting only once something was sent for this key or the primary
  // is blocked.
  const isWaiting = (asked: VenueComparisonParams): boolean =>
    !currentPreview(asked) && (asked.primaryBlocked || sentAny);
  // Reads the present state on each call, so a plan made before a failure or a learned row is out
  // of date.
  const plan = (asked: VenueComparisonParams): Target[] =>
    comparisonPlan(asked, {
      now: now(),
      hasPreview: currentPreview(asked) !== null,
      isWaiting: isWaiting(asked),
      canCompare: canCompare(),
      isCompareDue: !failures.has('compare') && compare.dueAt <= now(),
      isCompareSent: compare.sent,
      autoUntil,
      learned,
      failures,
      splitVenues,
    });

  // A blocked primary stops quotes but not the comparison; both wait until their limit is free.
  const isBlocked = (target: Target, asked: VenueComparisonParams): boolean =>
    (target !== 'compare' && asked.primaryBlocked) ||
    hintLeft(limits.freeAt(target, asked.prefetch), now()) > 0;

  // Notes the failure and writes it into the rows it concerns: a shared target, all or compare,
  // marks the other venues, and a venue's target marks that venue. A refusal is noted without
  // touching a row. The selected venue is never passed on with replacesOwn set.
  function fail(target: Target, kind: FailureKind, reason?: string, replacesOwn = false): void {
    if (!params) return;
    failures.set(target, kind);
    if (kind === 'refused') return;
    learned.dropLapsed();
    const isShared = target === 'all' || target === 'compare';
    const row = kind === 'held' || target === 'compare' ? paused() : unavailable(reason);
    for (const venue of isShared ? otherVenues(params) : [target]) {
      learned.fail(venue, row, target, replacesOwn && venue !== params.input.venue);
    }
  }
  function clearFailure(target: Target): void {
    failures.delete(target);
    learned.clearFailure(target);
  }

  // Plans one retry, unless the failed request was the retry. A held one waits for the later of
  // the hold's end and SHORT_SPACING_MS; another waits SPACING_MS. Both spacings count from the
  // start of the request, not from its failure.
  function failCompare(kind: FailureKind): void {
    fail('compare', kind);
    if (compare.retried) return;
    const start = limits.startOf('compare') ?? now();
    compare.retryAt =
      kind === 'held'
        ? Math.max(limits.compareHold(), start + SHORT_SPACING_MS)
        : start + SPACING_MS;
  }
  // Clears the failure so that the plan can name the comparison again, which is why update calls
  // it before planning. During prefetch it does nothing.
  function retryCompare(asked: VenueComparisonParams): void {
    const { retryAt } = compare;
    if (asked.prefetch || retryAt === null || retryAt > now() || !failures.has('compare')) return;
    if (failures.get('compare') === 'held') limits.force('compare');
    compare.retryAt = null;
    compare.retried = true;
    clearFailure('compare');
  }

  // Takes in an answer, fresh or remembered. False means that it didn't fit the request or the
  // time, and then nothing has been changed.
  function compared(answer: unknown, asked: VenueComparisonParams): boolean {
    const request = comparisonRequest(asked);
    if (validateComparisonPreview(answer, request, now()) !== null || !isAggAnswer(answer))
      return false;
    const { rows, split } = compareRows(answer, request, listedVenues(asked));
    const end = endOf(answer);
    const hasPrice = [...rows].some(
      ([venue, { status }]) => venue !== asked.input.venue && status === 'ready',
    );
    // With a price from another venue the answer is renewed at its refresh time. Without one there
    // is no price to keep fresh, and the next is due when this one ends.
    const dueAt = hasPrice ? (quoteRefreshAt(answer) ?? end) : end;
    compare = { ...compare, dueAt, expiresAtMs: end, retryAt: null, retried: false };
    splitVenues = split;
    for (const [venue, row] of rows) {
      // A row without a price stays SPACING_MS longer, so the venue keeps its reason past the
      // answer's end.
      const until = row.status === 'ready' ? end : end + SPACING_MS;
      learned.learn(venue, { row, at: answer.fetchedAtMs, until, source: 'compare' });
    }
    budget.remember(key, { request, answer });
    return true;
  }

  function compareFailed(error: unknown): void {
    const { status, code } = fieldsOf(error);
    // A 404 without a code of its own means that the route is absent. It isn't noted as a failure:
    // canCompare turns false, and the plan is made without comparisons.
    if (status === 404 && (!code || code === 'HTTP_404')) {
      budget.markCompareUnsupported(now() + COMPARE_UNSUPPORTED_MS);
      return;
    }
    // A provider's hold goes to the budget as a whole, another hold only to comparisons.
    const hold = quoteHoldOf(error);
    if (hold?.kind === 'provider') budget.hold(now() + hold.delayMs, 'provider');
    else if (hold) budget.holdCompare(now() + hold.delayMs);
    failCompare(isRateLimit(error) ? 'held' : 'error');
  }

  // The route's quote yields rows for several venues, each with its own expiry where it has one. A
  // venue's reply yields one row, and counts as a failure if that row isn't ready.
  function quoted(target: Target, reply: unknown, asked: VenueComparisonParams): void {
    if (!isAggAnswer(reply)) {
      fail(target, 'error', undefined, target !== 'all');
      return;
    }
    const request = requestOf(asked, target);
    const isValid = validatePreview(reply, request, now()) === null;
    if (target === 'all') {
      if (!isValid) {
        fail(target, 'error');
        return;
      }
      autoUntil = endOf(reply);
      for (const [venue, row] of rowsFrom(reply, request, 'auto')) {
        const until = row.basis?.expiresAtMs ?? autoUntil;
        learned.learn(venue, { row, at: reply.fetchedAtMs, until, source: null });
      }
      return;
    }
    const row = ownRow(reply, request, target, 'venue', now());
    if (row.status !== 'ready') {
      fail(target, 'error', row.reason ?? undefined, true);
      return;
    }
    clearFailure(target);
    const { fetchedAtMs: at, expiresAtMs: until } = row.basis;
    // Only a split venue gets a time for renewal; for the others renewAt stays undefined.
    const renewAt = splitVenues.has(target) ? (quoteRefreshAt(reply) ?? until) : undefined;
    learned.learn(target, { row, at, until, source: 'own', renewAt });
  }

  // A hold is also put on the budget and pauses the rows. A refused route is merely noted, while a
  // refusal by one venue may replace its own quote and gives the provider's status as the reason.
  function quoteFailed(target: Target, error: unknown): void {
    const hold = quoteHoldOf(error);
    const refusal = refusedQuote(error);
    if (hold) {
      budget.hold(now() + hold.delayMs, hold.kind === 'provider' ? 'provider' : 'quotes');
      fail(target, 'held');
    } else if (refusal && target === 'all') fail(target, 'refused');
    else fail(target, 'error', refusal?.providerStatus ?? undefined, refusal !== null);
  }

  // Everything up to the first await runs within update, so the publish that follows already finds
  // inFlight set and shows loading.
  async function send(target: Target, asked: VenueComparisonParams): Promise<void> {
    const isCompare = target === 'compare';
    const abort = new AbortController();
    // Clearing inFlight makes the aborted request fail the identity check below, so a timeout
    // isn't counted as a second failure.
    const limit = setTimer(() => {
      abort.abort();
      inFlight = null;
      if (isCompare) failCompare('error');
      else fail(target, 'error', 'comparison_timeout');
      update();
    }, TIMEOUT_MS);
    const own: InFlight = { target, abort, limit };
    inFlight = own;
    sentAny = true;
    limits.note(target);
    if (isCompare) compare.sent = true;
    try {
      if (isCompare) {
        const answer = await fetchComparisons?.(comparisonRequest(asked), abort.signal);
        // A reset or the timeout has let go of this request, and its timer is already dealt with.
        if (inFlight !== own) return;
        // Venues may have changed during the wait while the key stayed the same, so the latest
        // parameters are used. A new key would have reset, and been caught above.
        if (!compared(answer, params ?? asked)) failCompare('error');
      } else {
        const reply = await fetchQuote(requestOf(asked, target), abort.signal);
        if (inFlight !== own) return;
        quoted(target, reply, asked);
      }
    } catch (error) {
      if (inFlight !== own) return;
      if (isCompare) compareFailed(error);
      else quoteFailed(target, error);
    }
    clearTimer(limit);
    inFlight = null;
    update();
  }

  /** What a venue shows that nothing is known of yet. */
  function pending(venue: string, asked: VenueComparisonParams): VenueComparisonQuote {
    if (inFlight && ['all', 'compare', venue].includes(inFlight.target)) return LOADING;
    const planned = plan(asked);
    // The venue's own request is looked for before the shared ones, and whether that target is
    // blocked decides between paused and loading.
    const target = [venue, 'all', 'compare'].find((one) => planned.includes(one));
    if (target) return isBlocked(target, asked) ? paused() : LOADING;
    const isUnpriced = !currentPreview(asked);
    if (isUnpriced && asked.primaryBlocked) return paused();
    if (isUnpriced && asked.input.venue === 'all') return LOADING;
    if (isWaiting(asked)) return paused();
    // A comparison that left this venue out says so; one that failed shows a pause.
    if (canCompare()) return failures.has('compare') ? paused() : paused('not_compared');
    return failures.get('all') === 'held' ? paused() : unavailable();
  }

  function publish(asked: VenueComparisonParams): void {
    learned.dropLapsed();
    const quotes: VenueComparisonQuotesState['quotes'] = {};
    for (const venue of listedVenues(asked)) {
      // A known row is shown even when the input isn't eligible. The selected venue gets no
      // pending row, so it is absent until its quote has been learned.
      const known = learned.get(venue)?.row;
      if (known) quotes[venue] = known;
      else if (isEligible(asked) && venue !== asked.input.venue)
        quotes[venue] = pending(venue, asked);
    }
    onChange({ key, quotes });
  }

  // Sets one timer for the earliest moment still to come. Past times are dropped, and so are the
  // zeros that stand for no time. With now at 1,000, the times 0, 900, 1,250 and 1,400 leave
  // 1,250, a wait of 250 ms. If nothing is left, the minimum is Infinity and no timer is set.
  function schedule(asked: VenueComparisonParams): void {
    if (wakeUp !== undefined) clearTimer(wakeUp);
    if (!isEligible(asked)) return;
    // With a request in flight its reply or timeout calls update, so no limit needs a timer.
    const planned = inFlight ? [] : plan(asked);
    const times = [
      ...learned.entries().flatMap(([, { until, renewAt }]) => [until ?? 0, renewAt ?? 0]),
      autoUntil,
      compare.dueAt,
      ...(asked.prefetch ? [] : [lapsingAt(asked, learned), compare.retryAt ?? 0]),
      ...planned
        .filter((target) => target === 'compare' || !asked.primaryBlocked)
        .map((target) => limits.freeAt(target, asked.prefetch)),
    ];
    const next = Math.min(...times.filter((time) => time > now()));
    if (Number.isFinite(next)) wakeUp = setTimer(update, next - now());
  }

  // The order matters: the retry clears its failure before the plan is made, sending comes before
  // publishing so that rows show loading, and scheduling comes last because it depends on
  // inFlight.
  function update(): void {
    if (isDisposed || !params) return;
    if (isEligible(params)) {
      retryCompare(params);
      learned.dropLapsed();
      const asked = params;
      const target = inFlight ? undefined : plan(asked).find((one) => !isBlocked(one, asked));
      if (target !== undefined) void send(target, asked);
    }
    publish(params);
    schedule(params);
  }

  /** The selected quote tells of the other venues too. */
  function applyPreview(asked: VenueComparisonParams): void {
    const preview = currentPreview(asked);
    if (!preview || preview === applied) return;
    applied = preview;
    const { input } = asked;
    const rows = rowsFrom(preview, input, 'primary');
    // The route has no venue of its own, so only a single venue gets an own row here.
    if (input.venue !== 'all')
      rows.set(input.venue, ownRow(preview, input, input.venue, 'primary', now()));
    for (const [venue, row] of rows) {
      const until = row.basis?.expiresAtMs ?? endOf(preview);
      const source = venue === input.venue ? 'own' : null;
      learned.learn(venue, { row, at: preview.fetchedAtMs, until, source });
    }
  }

  /** An amount typed again finds the comparison that still holds. */
  function restore(asked: VenueComparisonParams): void {
    // The mark is set before the look-up, so a key with nothing remembered isn't looked up again
    // on each input.
    if (compare.restored || !canCompare()) return;
    compare.restored = true;
    const known = budget.remembered(key);
    if (!isRecord(known) || !compared(known.answer, asked)) return;
    // From here on the remembered answer counts as one that was sent for.
    sentAny = true;
    compare.sent = true;
  }

  // With inFlight null a late reply is ignored. The params and key stay as they are, and setInput
  // replaces them right after.
  function reset(): void {
    inFlight?.abort.abort();
    if (inFlight) clearTimer(inFlight.limit);
    if (wakeUp !== undefined) clearTimer(wakeUp);
    inFlight = applied = null;
    autoUntil = 0;
    sentAny = false;
    compare = freshCompare();
    splitVenues = new Set();
    learned.clear();
    failures.clear();
    limits.clear();
  }

  return {
    setInput(next: VenueComparisonParams): void {
      if (isDisposed) return;
      // The budget learns whose input this is before restore can read a remembered answer from it.
      budget.account(next.owner ?? '', now());
      const nextKey = venueComparisonQuotesKey(next);
      // The same key keeps what was learned. If prefetch ends while the comparison is within
      // LAPSE_MS of its end, the next one is due now.
      if (nextKey !== key) reset();
      else if (params?.prefetch && !next.prefetch && compare.expiresAtMs - now() <= LAPSE_MS)
        compare.dueAt = Math.min(compare.dueAt, now());
      params = next;
      key = nextKey;
      if (isEligible(next)) {
        applyPreview(next);
        restore(next);
      }
      update();
    },
    refresh(): void {
      if (isDisposed || !params || !isEligible(params)) return;
      // The keys are copied first, since clearFailure deletes from the map during the loop.
      // Failures whose limit can't be forced yet stay as they are.
      for (const target of [...failures.keys()].filter(limits.mayForce)) {
        clearFailure(target);
        limits.force(target);
        if (target === 'compare') compare.retryAt = null;
      }
      // Planned only after the failures are cleared, so that the freed targets are included. A
      // venue that already has a row isn't forced.
      for (const target of plan(params)) {
        if (target !== 'compare' && !learned.get(target) && limits.mayForce(target))
          limits.force(target);
      }
      update();
    },
    dispose(): void {
      // The flag stays set, so a later setInput, refresh or update does nothing.
      isDisposed = true;
      reset();
    },
  };
}
