import type { AggQuote, QuoteTotals } from '../money/quote';
import { buildTradeVenueReview } from './venueReview';
import type {
  TradeVenueReviewInput,
  TradeVenueReviewModel,
  VenueReviewRow,
} from './venueReviewTypes';

export type ReviewInput = TradeVenueReviewInput & {
  error: string | null;
  /** A quote that was on screen before the review opened can't be confirmed. */
  awaitFresh?: boolean;
};

/** A new quote is wanted for `venue`; until it comes, nothing can be confirmed. */
type Wait = {
  preview: AggQuote | null;
  venue: string;
  reason: 'open' | 'load' | 'select' | 'refresh';
};

/** What one opening of the review remembers from render to render. */
export type ReviewMemory = {
  wait: Wait | null;
  estimate: { venue: string; quote: QuoteTotals } | null;
  /** What "Confirm" is for: `figures` grows with another venue, or a clearly worse price. */
  offer: { venue: string | null; price: number; figures: number } | null;
  /** The venue whose final price came out worse than its estimate. */
  updated: { venue: string; preview: AggQuote | null } | null;
  order: readonly string[];
  header: { venue: string | null; identity: string } | null;
};

export type ReviewView = {
  model: TradeVenueReviewModel;
  rows: VenueReviewRow[];
  /** Loading, or waiting for a quote that isn't the one on screen. */
  loading: boolean;
  /** Changing to a venue whose price is known roughly. */
  estimating: boolean;
  /** Looking for a venue, with nothing to show yet. */
  scanning: boolean;
  header: { venue: string | null; identity: string };
  updatedVenue: string | null;
  /** Others than before make a press that began on those one for nothing. */
  figures: number;
};

const waitFor = ({ preview, selectedVenue }: ReviewInput, reason: Wait['reason']): Wait => ({
  preview,
  venue: selectedVenue,
  reason,
});

export const openedReview = (input: ReviewInput): ReviewMemory => ({
  wait: input.loading || input.awaitFresh ? waitFor(input, 'open') : null,
  estimate: null,
  offer: null,
  updated: null,
  order: [],
  header: null,
});

/** After a change of venue or a refresh by hand. */
export const askedAnew = (memory: ReviewMemory, wait: Wait): ReviewMemory => ({
  ...memory,
  wait,
  estimate: null,
  updated: null,
});

function waitOf(wait: Wait | null, input: ReviewInput): Wait | null {
  const { loading, preview, selectedVenue } = input;
  if (loading) return wait ?? waitFor(input, 'load');
  const came =
    preview !== null &&
    preview !== wait?.preview &&
    selectedVenue === wait?.venue &&
    preview.selectedVenue === selectedVenue;
  return came ? null : wait;
}

export const materiallyWorse = (final: QuoteTotals, estimate: QuoteTotals): boolean =>
  final.estimatedShares < 0.995 * estimate.estimatedShares ||
  final.estimatedAvgPrice > estimate.estimatedAvgPrice + 0.005;

/** Prices move all the time, and nobody wants to be stopped by each step. */
const CLEARLY = 0.03;

/** Small steps add up: each is measured from the best price since the last clear one. */
function offerOf(
  before: ReviewMemory['offer'],
  action: ReviewInput['action'],
  { activeVenue: venue, quote }: TradeVenueReviewModel,
): ReviewMemory['offer'] {
  if (!quote) return before;
  const price = quote.estimatedAvgPrice;
  if (before?.venue !== venue) return { venue, price, figures: (before?.figures ?? 0) + 1 };
  const worse = action === 'buy' ? price - before.price : before.price - price;
  if (worse > CLEARLY * before.price) return { venue, price, figures: before.figures + 1 };
  return worse < 0 ? { ...before, price } : before;
}

/** Cards don't jump while a quote is on its way. */
function inOrder(rows: VenueReviewRow[], order: readonly string[]): VenueReviewRow[] {
  const place = ({ venue }: VenueReviewRow) => {
    const at = order.indexOf(venue);
    return at < 0 ? order.length : at;
  };
  return [...rows].sort((a, b) => place(a) - place(b));
}

/** One render of the review: what it shows, and what it remembers for the next. */
export function stepReview(
  memory: ReviewMemory,
  input: ReviewInput,
  now: number,
): { memory: ReviewMemory; view: ReviewView } {
  const { action, selectedVenue, preview, error, trade = null } = input;
  const wait = waitOf(memory.wait, input);
  const loading = input.loading || wait !== null;
  const reason = wait?.venue === selectedVenue && input.loading ? wait.reason : null;
  const switching = reason === 'select' || reason === 'load';

  const shown: TradeVenueReviewInput = {
    ...input,
    loading,
    checking: input.loading || (wait !== null && !error),
    switching: null,
  };
  const basis = switching && action === 'buy' ? trade : null;
  let model = buildTradeVenueReview({ ...shown, switching: basis }, now);
  if (reason === 'load' && !model.estimate) model = buildTradeVenueReview(shown, now);

  const estimating = switching && (reason === 'select' || model.estimate !== null);
  const scanning = input.loading && !estimating;

  let { estimate, updated, order } = memory;
  if (estimating && model.estimate) {
    estimate = { venue: selectedVenue, quote: model.estimate };
  } else if (!loading && model.quote && estimate) {
    const isSame = estimate.venue === selectedVenue && model.activeVenue === selectedVenue;
    if (isSame && materiallyWorse(model.quote, estimate.quote)) {
      updated = { venue: selectedVenue, preview };
    }
    estimate = null;
  }
  const outdated =
    updated && (updated.venue !== selectedVenue || (preview && preview !== updated.preview));
  if (!loading && outdated) updated = null;
  if (!loading && model.quote) order = model.rows.map(({ venue }) => venue);

  const offer = loading ? memory.offer : offerOf(memory.offer, action, model);

  const keepsHeader =
    estimating && selectedVenue === 'all' && !model.activeVenue && memory.header !== null;
  const active = scanning ? null : model.activeVenue;
  const state = scanning ? 'scanning' : (active ?? 'unavailable');
  const header =
    keepsHeader && memory.header
      ? memory.header
      : { venue: active, identity: `${selectedVenue}:${state}` };
  return {
    memory: { wait, estimate, offer, updated, order, header },
    view: {
      model,
      rows: loading ? inOrder(model.rows, order) : model.rows,
      loading,
      estimating,
      scanning,
      header,
      updatedVenue: updated?.venue ?? null,
      figures: offer?.figures ?? 0,
    },
  };
}
