import type { LivePriceFields } from '../live/liveCards';
import type { MarketOutcome, MarketSummary } from '../server/records/markets';
import type { MatchupBalloons } from './teams/matchup';

/** A market as lists hold it, with what the live prices add to it. */
export type LiveMarket = MarketSummary & LivePriceFields;

/** One outcome bar. */
export type CardOutcome = {
  name: string;
  percent: number | '—' | null;
  /** Filled share of the bar, 0 to 1. */
  fill: number;
  color: string;
  matches?: MarketOutcome;
};

/** What a market card shows. */
export type RailCard = {
  key: string;
  title: string;
  category?: string;
  meta: string;
  thumbUri?: string;
  tvl: string;
  venues: string[];
  matches: LiveMarket;
  outcomes: CardOutcome[];
  teams?: MatchupBalloons;
};

/** A market inside a post or an activity row. */
export type ActivityEmbed = {
  title: string;
  tradedMarket?: string;
  teams?: MatchupBalloons;
  category?: string;
  venues?: string[];
  meta: string;
  outcomes: CardOutcome[];
  tvl: string;
  left?: string;
};

/** One of the leading outcomes under a market's title. */
export type HeroStatement = {
  id?: string;
  outcomeId?: string;
  outcomeIndex?: number;
  conditionId?: string;
  label: string;
  percent?: string;
  color: string;
  dot: number;
  neutral?: boolean;
};

export type MarketFact = { label: string; value: string; icon?: number };

export type HeroPrice = {
  value: string;
  change?: string;
  changeLabel?: string;
  label?: string;
  stale?: boolean;
  changeDirection?: 'up' | 'down';
};

export type TradersSummary = {
  /** Name of the largest holder. */
  lead: string;
  others: number;
  avatars: (string | null | undefined)[];
  avatarSeeds: string[];
  /** False when only a ranking is known, not how many hold the market. */
  totalKnown: boolean;
};

export type ChartKeyEntry = {
  id: string;
  label: string;
  color: string;
  value?: string;
  neutral?: boolean;
};
