import type { AggQuote, QuoteTotals } from '../money/quote';

export type TradeAction = 'buy' | 'sell';

/** What a trade is for, in whole millionths of a dollar or share. */
export type TradeBasis = { conditionId: string; outcomeIndex: number; amountAtomic: string };

/** What one venue alone would give. A priced one holds for its own basis only. */
export type VenueComparisonQuote =
  | { status: 'loading'; reason: null; quote: null; basis: null }
  | {
      status: 'paused';
      reason: 'comparison_paused' | 'not_compared';
      quote: null;
      basis: null;
    }
  | { status: 'unavailable'; reason: string; quote: null; basis: null }
  | {
      status: 'ready';
      reason: null;
      quote: QuoteTotals;
      basis: TradeBasis & {
        side: 'buy';
        fetchedAtMs: number;
        expiresAtMs: number;
        source: 'primary' | 'auto' | 'venue' | 'compare';
      };
    };

export type TradeVenueReviewInput = {
  action: TradeAction;
  selectedVenue: string;
  options: readonly string[];
  preview: AggQuote | null;
  selectedQuote: QuoteTotals | null;
  loading: boolean;
  /** Decides over "checking" in place of `loading`, where given. */
  checking?: boolean;
  /** The trade that is quoted anew while the review waits after a change of venue. */
  switching?: TradeBasis | null;
  trade?: TradeBasis | null;
  comparisonQuotes?: Readonly<Record<string, VenueComparisonQuote>>;
  holdings?: Readonly<Record<string, number | string>>;
  /** Why the provider refused to quote the selected venue. */
  refusal: string | null;
};

export type VenueReviewRow = {
  venue: string;
  name: string;
  selected: boolean;
  autoSelected: boolean;
  quote: QuoteTotals | null;
  best: boolean;
  difference: number | null;
  maxSpendUsd: number | null;
  unitCostUsd: number | null;
  reason: string | null;
  status: 'quoted' | 'checking' | 'in_route' | 'not_compared' | 'unavailable';
  heldShares: number | null;
  routeShares: number | null;
  estimate: boolean;
  inRoute: boolean;
  fewerThanRoute: number | null;
};

/** A venue that gives more shares than the selected one for the same money. */
export type WorseQuote = {
  venue: string;
  name: string;
  difference: number;
  selected: number;
  best: number;
  unit: 'shares';
  budgetUsd: number;
};

/** One venue's part of a split order. */
export type RouteLeg = {
  venue: string;
  name: string;
  shares: number;
  part: number;
  avgPrice: number | null;
  costUsd: number | null;
  feeUsd: number | null;
};

/** What the Auto route saves over the best single venue, as quoted. */
export type RouteSaving = {
  venue: string;
  name: string;
  extraShares: number;
  routeShares: number;
  aloneShares: number;
  aloneCostUsd: number;
  routeCostUsd: number;
  savedUsd: number;
  budgetUsd: number;
};

/** The same, bound to the order that was placed. `routeVenue` is the one venue that Auto chose, if it was one. */
export type QuotedSaving = RouteSaving & {
  routeVenue: string | null;
  conditionId: string;
  outcomeIndex: 0 | 1;
  amountAtomic: string;
};

export type TradeVenueReviewModel = {
  rows: VenueReviewRow[];
  quote: QuoteTotals | null;
  activeVenue: string | null;
  auto: boolean;
  split: boolean;
  canConfirm: boolean;
  bestVenue: string | null;
  worse: WorseQuote | null;
  estimate: QuoteTotals | null;
  contenders: string[];
  route: RouteLeg[];
  saving: RouteSaving | null;
  uncompared: boolean;
};
