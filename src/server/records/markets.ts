import type { PersonName, PostRecord, RankedPerson } from './people';

export type MatchedMarket = {
  venue: string;
  venueMarketId: string;
  venueMarketOutcomeIds: string[];
};

/** Which venues list the same question; to be trusted only while verified and unexpired. */
export type VenueMatch = {
  matchStatus?: string;
  matchedVenues?: string[];
  matchedMarkets?: MatchedMarket[];
  matchesCheckedAtMs?: number | null;
  matchesExpiresAtMs?: number | null;
};

export type MarketOutcome = VenueMatch & {
  id: string;
  name: string;
  probability: number | null;
  priceCents: number | null;
  outcomeIndex?: number;
  winner?: boolean;
  status?: string;
  tradeable?: boolean;
  imageUrl?: string | null;
  closesAtMs?: number | null;
  sides?: [string, string];
};

export type MarketSports = {
  gameKey?: string;
  marketGroup?: string;
  lineType?: string;
  lineValue?: number | string | null;
  lineSide?: string | null;
  linePeriod?: string | null;
};

export type MarketSummary = VenueMatch & {
  conditionId: string;
  question: string;
  slug: string;
  kind: 'binary' | 'multi' | 'game';
  category: string | null;
  tags?: string[];
  lineName?: string;
  sports?: MarketSports;
  event?: { id: string; title: string; slug?: string; marketCount: number };
  outcomes: MarketOutcome[];
  status: string;
  tradeable: boolean;
  winner: string | null;
  winningOutcomeId?: string | null;
  closesAtMs: number | null;
  volumeUsd: number | null;
  volume24hUsd: number | null;
  liquidityUsd: number | null;
  imageUrl: string | null;
  venues?: string[];
};

export type MarketDetail = MarketSummary & {
  rules: {
    resolvesAtMs: number | null;
    source: string | null;
    text: string | null;
    disputed: boolean;
  };
  related: MarketSummary[];
};

export type MarketPage = { markets: MarketSummary[]; nextCursor: string | null; hasMore: boolean };

export type MarketGroups = Record<string, MarketSummary[]>;

export type DiscoverLists = {
  trending: MarketSummary[];
  popular?: MarketSummary[];
  movers: MarketSummary[];
  new: MarketSummary[];
  endingSoon: MarketSummary[];
  byCategory?: MarketGroups;
  byCategoryPopular?: MarketGroups;
};

export type CatalogQuery = {
  category?: string;
  tag?: string;
  series?: string;
  sort?: string;
  limit?: number;
  cursor?: string | null;
};

export type MarketActivity = {
  isViewer?: boolean;
  handle?: string | null;
  displayName?: string | null;
  side: string;
  outcome: string;
  costUsd: number | null;
  at: string;
};

export type MarketHolder = {
  address: string;
  name?: string | null;
  avatarUrl?: string | null;
  sharesUsd: number | null;
  unrealizedPnlUsd?: number | null;
  unrealizedPnlPct?: number | null;
  murn?: (PersonName & { userId: string }) | null;
};
export type MarketHolders = {
  outcomes: { outcomeName: string; holders: MarketHolder[] }[];
  totalHolders?: number | null;
};

export type MarketNote = { post: PostRecord; author?: RankedPerson | null };

export type MarketChatMessage = { author: PersonName; body: string; createdAt: string };

export type CryptoSpot = {
  symbol: string;
  usd: number;
  changePct: number | null;
  exchangeChange24h?: { period: string; source: string; provider: string; pct: number };
};
