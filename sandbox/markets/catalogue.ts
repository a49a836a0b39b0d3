/*
 * Gathers the questions of the shelves, the coin strikes, the coin times and the games into one
 * catalogue, and finds markets, ladders and games in it by id, key or slug. The catalogue is built
 * for one hour and kept in `held`, which the lookups reach through catalogueAt. Coin rounds can be
 * shorter than that hour and stay outside it: listingsAt adds a few, and marketById and
 * listingBySlug turn to them when the catalogue has no match.
 */
import { HOUR } from './calendar';
import { coinTimesAt } from './coinTimes';
import { gameListings, gamesAt, linesOf } from './games';
import { questionsOf } from './questions';
import {
  ROUND_COINS,
  type Round,
  type RoundCoin,
  type RoundLength,
  roundAt,
  roundMarket,
  roundOfId,
  roundOfSlug,
} from './rounds';
import { crypto } from './shelves/crypto';
import { culture } from './shelves/culture';
import { economy } from './shelves/economy';
import { politics } from './shelves/politics';
import { sports } from './shelves/sports';
import { technology } from './shelves/technology';
import { strikesAt } from './strikes';
import type { Game, Ladder, Listing, Market } from './types';

const SHELVES = [politics, sports, crypto, culture, economy, technology];

type Catalogue = {
  listings: Listing[];
  byId: Map<string, Market>;
  ladders: Map<string, Ladder>;
  games: Map<string, Game>;
};

/** The questions of the hour: which exist follows from the clock alone, so old ones make room. */
let held: { hour: number; catalogue: Catalogue } | null = null;

function catalogueAt(now: number): Catalogue {
  const hour = Math.floor(now / HOUR);
  // Building from the start of the hour instead of `now` makes the result the same whoever asks
  // first: 14:05 and 14:55 both build for 14:00. Flags such as `inLists` therefore hold until the
  // hour turns. A call for another hour replaces what is held.
  if (held?.hour !== hour) held = { hour, catalogue: build(hour * HOUR) };
  return held.catalogue;
}

function build(now: number): Catalogue {
  const listings = [
    ...SHELVES.flatMap((shelf) => questionsOf(shelf, now)),
    ...strikesAt(now),
    ...coinTimesAt(now),
    ...gameListings(now),
  ];
  const games = gamesAt(now);
  // A ladder contributes its rungs, not itself. The line a game is listed under arrives twice,
  // from the listings and from linesOf, and the map by id keeps one entry for it.
  const markets = [
    ...listings.flatMap(({ market, ladder }) => ladder?.rungs ?? [market]),
    ...games.flatMap(linesOf),
  ];
  const ladders = listings.flatMap(({ ladder }) => ladder ?? []);
  return {
    listings,
    byId: new Map(markets.map((market) => [market.conditionId, market])),
    ladders: new Map(ladders.map((ladder) => [ladder.conditionId, ladder])),
    games: new Map(games.map((game) => [game.gameKey, game])),
  };
}

const SHOWN_ROUNDS: [RoundCoin, RoundLength][] = [
  ['BTC', '5m'],
  ['BTC', '15m'],
  ['ETH', '15m'],
  ['BTC', '4h'],
  ['SOL', '4h'],
];

/**
 * Rounds are taken at the exact `now`, since a five-minute round is over long before the catalogue
 * is rebuilt.
 */
export const listingsAt = (now: number): Listing[] => [
  ...catalogueAt(now).listings,
  ...SHOWN_ROUNDS.map(([coin, length]) => ({
    market: roundMarket(roundAt(coin, length, now)),
    inLists: true,
  })),
];

export function marketById(conditionId: string, now: number): Market | null {
  // The id asked for is lower-cased but the keys are not, so markets must carry lower-case ids to
  // be found.
  const known = catalogueAt(now).byId.get(conditionId.toLowerCase());
  if (known) return known;
  const round = roundOfId(conditionId, now);
  return round && roundMarket(round);
}

export const ladderById = (conditionId: string, now: number): Ladder | null =>
  catalogueAt(now).ladders.get(conditionId.toLowerCase()) ?? null;

export const ladderOf = (market: Market, now: number): Ladder | null =>
  [...catalogueAt(now).ladders.values()].find(({ rungs }) =>
    rungs.some(({ conditionId }) => conditionId === market.conditionId),
  ) ?? null;

export const gameByKey = (gameKey: string, now: number): Game | null =>
  catalogueAt(now).games.get(gameKey.toLowerCase()) ?? null;

/**
 * Listings come first, and there a ladder answers to its own slug. Next come the single markets,
 * so a rung or a game's spread is found too, but without its ladder.
 */
export function listingBySlug(slug: string, now: number): Omit<Listing, 'inLists'> | null {
  const wanted = slug.toLowerCase();
  const { listings, byId } = catalogueAt(now);
  const listed = listings.find(({ market, ladder }) => (ladder ?? market).slug === wanted);
  if (listed) return listed;
  for (const market of byId.values()) if (market.slug === wanted) return { market };
  const round = roundOfSlug(wanted, now);
  return round && { market: roundMarket(round) };
}

/**
 * A ladder's id yields its first rung together with the ladder; a rung's own id yields that market
 * alone.
 */
export const listingById = (conditionId: string, now: number): Omit<Listing, 'inLists'> | null => {
  const ladder = ladderById(conditionId, now);
  const market = ladder ? ladder.rungs[0] : marketById(conditionId, now);
  return market ? { market, ...(ladder && { ladder }) } : null;
};

export function roundFor(symbol: string, length: RoundLength, atMs: number): Round | null {
  const coin = ROUND_COINS.find((each) => each === symbol);
  return coin ? roundAt(coin, length, atMs) : null;
}
