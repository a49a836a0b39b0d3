import { areMarkets } from '../lib/conditionId';
import { isRecord } from '../lib/record';
import type { MarketSummary } from '../server/records/markets';

export const DISCOVER_SNAPSHOT_MAX_AGE_MS = 12 * 3_600_000;
export const DISCOVER_SNAPSHOT_GAME_MAX_AGE_MS = 2 * 3_600_000;

const MOST_CARDS = 10;
const SHOWN_OUTCOMES = 2;
/** How far ahead a file may be dated: the device's clock may have been set back since. */
const CLOCK_SKEW_MS = 60_000;

/** The lists that Home opens with before anything has been read. */
export type DiscoverSnapshot = {
  v: 1;
  fetchedAt: number;
  trending: MarketSummary[];
  popular: MarketSummary[];
};

const withoutMatches = <T extends { matchedMarkets?: unknown[] | null }>(record: T): T =>
  record.matchedMarkets ? { ...record, matchedMarkets: [] } : record;

const slim = (market: MarketSummary, outcomes = market.outcomes): MarketSummary => ({
  ...withoutMatches(market),
  // A list may leave them out.
  outcomes: outcomes?.map(withoutMatches),
});

/** What a card shows of a market, and no more: the file stays small. */
export function trimCard(market: MarketSummary): MarketSummary {
  const { kind, event, outcomes } = market;
  const isMulti = kind === 'multi' || (event?.marketCount ?? 0) > 1;
  if (!isMulti || !outcomes) return slim(market);
  const likeliest = [...outcomes].sort((a, b) => (b.probability ?? 0) - (a.probability ?? 0));
  return slim(market, likeliest.slice(0, SHOWN_OUTCOMES));
}

/** Outcomes that are no markets of their own are bought by their place, so they keep it. */
const savedCard = (market: MarketSummary) =>
  areMarkets(market.outcomes) ? trimCard(market) : slim(market);

export const snapshotOf = (
  fetchedAt: number,
  { trending, popular = [] }: { trending: MarketSummary[]; popular?: MarketSummary[] },
): DiscoverSnapshot => ({
  v: 1,
  fetchedAt,
  trending: trending.slice(0, MOST_CARDS).map(savedCard),
  popular: popular.slice(0, MOST_CARDS).map(savedCard),
});

export function openCard(card: unknown, now: number): card is MarketSummary {
  if (!isRecord(card)) return false;
  const { conditionId, question, outcomes, venues, winner, tradeable, closesAtMs } = card;
  return (
    typeof conditionId === 'string' &&
    conditionId !== '' &&
    typeof question === 'string' &&
    Array.isArray(outcomes) &&
    outcomes.every((outcome) => isRecord(outcome) && typeof outcome.name === 'string') &&
    (venues === undefined || Array.isArray(venues)) &&
    !winner &&
    tradeable !== false &&
    (closesAtMs == null || (Number.isFinite(closesAtMs) && Number(closesAtMs) > now))
  );
}

/** What of a snapshot can still be shown, or null. */
export function readSnapshot(data: unknown, now: number): DiscoverSnapshot | null {
  if (!isRecord(data) || data.v !== 1 || !Number.isFinite(data.fetchedAt)) return null;
  const fetchedAt = Number(data.fetchedAt);
  const age = now - fetchedAt;
  if (age < -CLOCK_SKEW_MS || age > DISCOVER_SNAPSHOT_MAX_AGE_MS) return null;

  const areGamesOver = age > DISCOVER_SNAPSHOT_GAME_MAX_AGE_MS;
  const openOf = (cards: unknown) =>
    (Array.isArray(cards) ? cards : [])
      .filter((card) => openCard(card, now))
      .filter(({ kind }) => !(areGamesOver && kind === 'game'));
  const trending = openOf(data.trending);
  const popular = openOf(data.popular);
  return trending.length + popular.length > 0 ? { v: 1, fetchedAt, trending, popular } : null;
}
