/*
 * Reads what the server tells of markets: cards, a market's own page, discovery lists, game
 * boards, trades, holders, notes and chat. `marketSummary` is the base that cards, pages and board
 * markets spread, the first two with a rule of their own for outcomes. Cards and pages then pass
 * through `ofItsKind`, which corrects the kind from the outcomes already read. Optional gaps get
 * fallbacks, lists drop a market that can't be read, and outcomes are kept whole or refused, as
 * their order matters.
 */
import { areMarkets } from '../../lib/conditionId';
import {
  asSent,
  every,
  flag,
  id,
  list,
  number,
  oneOf,
  orElse,
  type Read,
  type Reader,
  record,
  shown,
  table,
  text,
} from '../../lib/reader';
import { hasUniqueMarketOutcomeIds } from '../../money/hiddenMarkets';
import { sideOf } from '../../money/marketSides';
import { personName, readPerson, readPersonName, readPostRecord, readRankedPerson } from './people';
import { readTradeSide } from './trading';
import { name, words } from './words';

/**
 * An id that can't be read becomes '' and keeps its place, so ['n', 7] gives ['n', ''] and the ids
 * after it don't shift.
 */
const readMatchedMarket = record({
  venue: text,
  venueMarketId: orElse(text, ''),
  venueMarketOutcomeIds: orElse(every(orElse(text, '')), []),
});

/** What was sent, be it null or unreadable, still tells that the venues were compared. */
const compared =
  <T>(read: Reader<T>): Reader<T | null | undefined> =>
  (value) =>
    value === undefined ? undefined : orElse(read, null)(value);

/**
 * Each field has three states: undefined when nothing was sent, null when null or something
 * unreadable was, else the value. `matchedVenues: 'all'` thus gives null, which must not be
 * treated as a reply without the field.
 */
const venueMatch = {
  matchStatus: compared(text),
  matchedVenues: compared(every(text)),
  // One market short, the rest would pass for all that match.
  matchedMarkets: compared(every(readMatchedMarket)),
  matchesCheckedAtMs: compared(number),
  matchesExpiresAtMs: compared(number),
};
const readVenueMatch = record(venueMatch);
/** Which venues list the same question; to be trusted only while verified and unexpired. */
export type VenueMatch = Read<typeof readVenueMatch>;

const readSides: Reader<[string, string]> = (value) => {
  // Exactly two texts pass; one or three throw, and the outcome then gets `sides: undefined`
  // instead of a guess at the pair.
  const [first, second, ...more] = every(text)(value);
  if (first !== undefined && second !== undefined && more.length === 0) return [first, second];
  throw new Error('Expected two sides.');
};

/**
 * An outcome without an id still reads and holds its place; a market's own page, which needs the
 * ids, checks for them beforehand in `readDistinctOutcomes`.
 */
const readMarketOutcome = record({
  ...venueMatch,
  id: orElse(text, undefined),
  name: orElse(text, '—'),
  probability: orElse(number, null),
  priceCents: orElse(number, null),
  outcomeIndex: orElse(number, undefined),
  winner: orElse(flag, undefined),
  status: orElse(text, undefined),
  tradeable: orElse(flag, undefined),
  imageUrl: shown(text),
  closesAtMs: shown(number),
  sides: orElse(readSides, undefined),
});
export type MarketOutcome = Read<typeof readMarketOutcome>;

const readMarketSports = record({
  gameKey: orElse(text, undefined),
  marketGroup: orElse(text, undefined),
  lineType: orElse(text, undefined),
  lineValue: shown(number),
  lineSide: shown(text),
  linePeriod: shown(text),
});
export type MarketSports = Read<typeof readMarketSports>;

const readMarketEvent = record({
  id: text,
  title: orElse(text, ''),
  slug: orElse(text, undefined),
  marketCount: orElse(number, 1),
});

/**
 * `conditionId` and `outcomes` can fail the whole market. `volumeUsd` and its like go to null
 * rather than 0, so an untold figure isn't taken for none.
 */
const marketSummary = {
  ...venueMatch,
  conditionId: id,
  question: orElse(text, ''),
  slug: orElse(text, ''),
  kind: orElse(oneOf('binary', 'multi', 'game'), 'binary'),
  category: orElse(text, null),
  tags: orElse(list(text), undefined),
  lineName: orElse(text, undefined),
  sports: orElse(readMarketSports, undefined),
  event: orElse(readMarketEvent, undefined),
  // An outcome is bought by its place: with one left out, the next would be bought in its stead.
  outcomes: every(readMarketOutcome),
  status: orElse(text, ''),
  tradeable: orElse(flag, undefined),
  winner: orElse(text, null),
  winningOutcomeId: shown(text),
  closesAtMs: orElse(number, null),
  volumeUsd: orElse(number, null),
  volume24hUsd: orElse(number, null),
  liquidityUsd: orElse(number, null),
  imageUrl: orElse(text, null),
  venues: orElse(list(text), undefined),
};
type OfKind = {
  kind: 'binary' | 'multi' | 'game';
  sports?: MarketSports;
  outcomes: MarketOutcome[];
};

/** The answers tell what a question is, whatever the server calls it: markets, or a yes and a no. */
function kindOf({ kind, sports, outcomes }: OfKind): OfKind['kind'] {
  // A game needs its key to stay one unexamined. Without it the outcomes may still turn it into
  // 'multi'; otherwise 'game' is returned at the end.
  if (kind === 'game' && sports?.gameKey) return kind;
  if (areMarkets(outcomes)) return 'multi';
  const isPlain = outcomes.length === 2 && outcomes.every(({ name }) => sideOf(name));
  // Only 'multi' is corrected here: two outcomes that both name a side make it 'binary', while
  // three answers leave it as sent.
  return isPlain && kind === 'multi' ? 'binary' : kind;
}

const ofItsKind =
  <Market extends OfKind>(read: Reader<Market>): Reader<Market> =>
  (value) => {
    // Fallbacks come first: 'scalar' has become 'binary' by the time `kindOf` looks at the
    // outcomes, and its answer then replaces that.
    const market = read(value);
    return { ...market, kind: kindOf(market) };
  };

/**
 * A card without outcomes counts as having none: `{ conditionId: '0xab' }` reads with an empty
 * array. A list that was sent but holds null still fails the market.
 */
const readMarketSummary = ofItsKind(
  record({ ...marketSummary, outcomes: (value) => marketSummary.outcomes(value ?? []) }),
);
export type MarketSummary = Read<typeof readMarketSummary>;

const readMarkets = list(readMarketSummary);

const readRules = record({
  resolvesAtMs: orElse(number, null),
  source: orElse(text, null),
  text: orElse(text, null),
  disputed: orElse(flag, false),
});

const readDistinctOutcomes: typeof marketSummary.outcomes = (value) => {
  // Checked on the raw value, before it is read; missing ids or a missing list throw, so the `??
  // []` of the cards has no counterpart here.
  if (hasUniqueMarketOutcomeIds(value)) return marketSummary.outcomes(value);
  throw new Error('Expected outcomes that can be told apart.');
};

/**
 * Makes a reader for one market. `asked` stands in when the reply has no readable id, and
 * unreadable rules become those of `{}`: null for time, source and text, and `disputed` false.
 */
export const readMarketDetail = (asked: string) =>
  ofItsKind(
    record({
      ...marketSummary,
      conditionId: orElse(id, asked),
      outcomes: readDistinctOutcomes,
      rules: orElse(readRules, readRules({})),
      related: orElse(readMarkets, []),
    }),
  );
export type MarketDetail = Read<ReturnType<typeof readMarketDetail>>;

export const readFoundMarket = record({
  conditionId: id,
  slug: orElse(text, undefined),
  market: orElse(readMarketSummary, null),
});
export const readEventMarkets = record({ id: text, markets: readMarkets });

export const readMarketPage = record({
  markets: readMarkets,
  nextCursor: orElse(text, null),
  hasMore: orElse(flag, false),
});
export type MarketPage = Read<typeof readMarketPage>;

const readMarketGroups = table(readMarkets);
export type MarketGroups = Read<typeof readMarketGroups>;

/**
 * `trending` must be there; `popular` stays undefined when missing, so it can be told from a list
 * that came empty, as `movers` can't.
 */
export const readDiscoverLists = record({
  trending: readMarkets,
  popular: orElse(readMarkets, undefined),
  movers: orElse(readMarkets, []),
  new: orElse(readMarkets, []),
  endingSoon: orElse(readMarkets, []),
  byCategory: orElse(readMarketGroups, {}),
  byCategoryPopular: orElse(readMarketGroups, undefined),
});
export type DiscoverLists = Read<typeof readDiscoverLists>;

export type CatalogQuery = {
  category?: string;
  tag?: string;
  series?: string;
  sort?: string;
  limit?: number;
  cursor?: string | null;
};

/**
 * Not passed through `ofItsKind`, so the kind is as sent, or 'binary' when unknown, and isn't
 * derived from the outcomes.
 */
const readBoardMarket = record({
  ...marketSummary,
  /** Set once the market paid half to each side. */
  split: asSent,
  pendingResult: orElse(record({ winner: shown(text), split: asSent }), undefined),
});
export type BoardMarket = Read<typeof readBoardMarket>;

const readBoardMarkets = orElse(list(readBoardMarket), []);

export const readMatchBoard = record({
  gameKey: orElse(text, ''),
  title: orElse(text, ''),
  startTimeMs: shown(number),
  gameOver: orElse(flag, false),
  moneyline: readBoardMarkets,
  winner: readBoardMarkets,
  spreads: readBoardMarkets,
  totals: readBoardMarkets,
  props: readBoardMarkets,
  other: readBoardMarkets,
  sections: orElse(list(record({ label: orElse(text, ''), markets: readBoardMarkets })), []),
});
export type MatchBoard = Read<typeof readMatchBoard>;

/**
 * A side in other words reads as 'buy' here ('swap' does), whereas the feed's trades in `people`
 * read it as 'sell'.
 */
const readMarketActivity = record({
  ...personName,
  isViewer: orElse(flag, undefined),
  side: orElse(readTradeSide, 'buy'),
  outcome: text,
  costUsd: orElse(number, null),
  at: orElse(text, ''),
});
export type MarketActivity = Read<typeof readMarketActivity>;
export const readMarketActivities = record({ items: list(readMarketActivity) });

const readMarketHolder = record({
  address: text,
  name: shown(name),
  avatarUrl: shown(text),
  sharesUsd: orElse(number, null),
  unrealizedPnlUsd: shown(number),
  unrealizedPnlPct: shown(number),
  murn: shown(readPerson),
});
export type MarketHolder = Read<typeof readMarketHolder>;

export const readMarketHolders = record({
  outcomes: list(record({ outcomeName: text, holders: list(readMarketHolder) })),
  totalHolders: shown(number),
});
export type MarketHolders = Read<typeof readMarketHolders>;

const readMarketNote = record({ post: readPostRecord, author: shown(readRankedPerson) });
export type MarketNote = Read<typeof readMarketNote>;
export const readMarketNotes = record({ notes: list(readMarketNote), markets: asSent });

const readMarketChatMessage = record({
  author: orElse(readPersonName, {}),
  body: words,
  createdAt: text,
});
export const readMarketChat = record({ messages: list(readMarketChatMessage) });

export const readCryptoSpot = record({
  symbol: orElse(text, ''),
  usd: number,
  changePct: orElse(number, null),
  exchangeChange24h: orElse(
    record({ period: shown(text), source: shown(text), provider: shown(text), pct: shown(number) }),
    undefined,
  ),
});
export type CryptoSpot = Read<typeof readCryptoSpot>;
