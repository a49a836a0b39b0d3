/** What a quote and a trade are for. `amountUsd` holds dollars for a buy and shares for a sell. */
export type TradeSelection = {
  conditionId: string;
  outcomeIndex: 0 | 1;
  amountUsd: string;
  /** A venue, or "all" for the best route over every one. */
  venue: string;
  side?: 'buy' | 'sell';
  /** The held outcome that a sell is for. */
  venueMarketOutcomeId?: string;
  /** Sells one position at the venue that holds it. */
  positionExit?: boolean;
  /** What the user holds of this outcome, over all venues. */
  heldOutcomeIds?: readonly string[];
  /** Where a sale may sell, of a holding that may be at more venues. */
  heldVenues?: readonly string[];
};

/** What the venues are compared for. */
export type ComparisonRequest = Pick<TradeSelection, 'conditionId' | 'outcomeIndex' | 'amountUsd'>;

export type QuoteFill = {
  venue: string;
  venueMarketOutcomeId: string;
  venueMarketId: string;
  shares: number;
  avgPrice?: number;
  subtotalUsd?: number;
  venueFeeUsd?: number;
};

export type QuoteTotals = {
  /** Null where the totals only compare, and can never be executed. */
  id?: string | null;
  estimatedShares: number;
  estimatedAvgPrice: number;
  subtotalUsd: number;
  totalUsd?: number;
  venueFeesUsd?: number;
  feeBreakdown?: {
    venueFeesUsd?: number;
    bridgeFeesUsd?: number;
    executionGasUsd?: number;
    appFeeUsd?: number;
    setupCostsUsd?: number;
    executionReserveUsd?: number;
  };
  fills: QuoteFill[];
};

export type VenueComparisonRow = {
  venue: string;
  venueMarketOutcomeId?: string;
  status: string;
  reason?: string | null;
  minimumOrder?: unknown;
  quote: (QuoteTotals & { id: null }) | null;
};

/** A priced offer as the server sends it, unchecked: `quoteChecks.ts` tells whether it may be shown. */
export type AggQuote = {
  source: string;
  quoteId?: string;
  side: string;
  conditionId: string;
  outcomeIndex: number;
  venueMarketOutcomeId?: string;
  venueMarketId?: string;
  selectedVenue: string;
  amountAtomic: string;
  amountUsd?: string;
  status: string;
  providerStatus: string;
  reason?: string;
  executable: boolean;
  previewOnly: boolean;
  comparisonOnly?: boolean;
  sellableShares?: number | string;
  /** What each venue that holds the outcome could sell. */
  sellVenueAvailability?: { venue: string; availableShares: number }[] | null;
  outcomeName?: string;
  fetchedAtMs: number;
  expiresAtMs: number | null;
  refreshAtMs?: number;
  quote: QuoteTotals | null;
  venueComparisons: VenueComparisonRow[];
  matchedMarkets: { venue: string; venueMarketId?: string }[];
  warnings?: { venue: string; venueMarketOutcomeId?: string; reason: string }[] | null;
  routeFallback?: unknown;
};

/** The smallest order that a venue takes. */
export type MinimumOrder = {
  venue: string;
  venueMarketOutcomeId: string;
  amount: string;
  unit: 'shares';
};

/** The route left venues out because the balance can't fund an order there. */
export type RouteFallback = {
  reason: 'unfundable_route';
  used: boolean;
  excludedVenues: string[];
};

export type QuoteRefusal = {
  providerStatus: string | null;
  retryable: boolean;
  routeFallback: RouteFallback | null;
  minimumOrder?: MinimumOrder;
};

export type BuyQuoteState = {
  key: string;
  status: 'idle' | 'invalid' | 'loading' | 'refreshing' | 'ready' | 'expired' | 'error';
  preview: AggQuote | null;
  error: string | null;
  errorCode: string | null;
  retryable: boolean;
  refusal: Omit<QuoteRefusal, 'retryable'> | null;
};
