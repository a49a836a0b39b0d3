/*
 * Merges three feed topics per market into one shown price: a book outranks a trade, and a trade
 * outranks a market price, for as long as the priority of the better kind lasts. Each payload is
 * read, dated and, if accepted, written to the market's mutable record and to the cache that
 * screens share. Changes are gathered into a new snapshot, which read returns until the next
 * flush. A sweep every second removes what has expired. Subscribing first rebuilds the records
 * from the cache, then takes up the topics.
 */
import type { LiveClock } from './clock';
import { isFeedFailure, type LiveFeed, leaveLater } from './feedClient';
import { feedObservation, hasPriority, isFresh, type LiveObservation } from './observation';
import {
  bookOutcomes,
  decidedBookSide,
  type LiveQuote,
  ownTradeOutcomes,
  sameQuotes,
} from './quotes';
import {
  readBookUpdate,
  readMarketPriceUpdate,
  readTradeUpdate,
  type TradeUpdate,
} from './updates';

export const LIVE_SWEEP_MS = 1_000;
export const LIVE_FLUSH_MS = 100;
export const LIVE_CACHE_PRUNE_SIZE = 500;

export type LiveKind = 'book' | 'trades' | 'market';
export type LiveStatus = 'unavailable' | 'aged';

/** By condition id in lower case. */
export type LivePrices = {
  prices: ReadonlyMap<string, readonly LiveQuote[]>;
  statuses: ReadonlyMap<string, LiveStatus>;
  /** The outcome that a book of two already shows as the winner. */
  decided: ReadonlyMap<string, string>;
  /** What the last book said, which may still hold once a trade has set the price. */
  books: ReadonlyMap<string, readonly LiveQuote[]>;
};

export type LiveCacheEntry = {
  kind: LiveKind;
  observed: LiveObservation;
  outs: readonly LiveQuote[];
  /** Each reader names the outcomes of a trade itself. */
  trade?: TradeUpdate;
};

type Followed = {
  id: string;
  observed: Partial<Record<LiveKind, LiveObservation>>;
  /** Until when a kind keeps the less exact ones out. */
  bookUntil: number;
  /**
   * Set to 0 when the kind is cleared, which lets less exact kinds in at once.
   */
  tradesUntil: number;
  /** Where the shown quotes come from. */
  kind: LiveKind | null;
  /**
   * Device time at which the shown quotes lapse; the winner and the book below have their own
   * limits.
   */
  expiresAt: number;
  quotes: readonly LiveQuote[] | null;
  /**
   * Set when quotes are missing for a known reason; the next accepted update clears it.
   */
  status: LiveStatus | null;
  decided: { winner: string; until: number } | null;
  book: { quotes: readonly LiveQuote[]; until: number } | null;
};

type Setup = {
  ids: readonly string[];
  /** The outcome names of a market as its screen knows them now. */
  namesOf: (id: string) => readonly string[];
  /** Says no where a single trade tells too little of what the market is worth. */
  takesTrades?: (id: string) => boolean;
  feed: LiveFeed;
  /** Shared by all screens, so that one that opens shows what another just accepted. */
  cache: Map<string, LiveCacheEntry>;
  clock: LiveClock;
};

/** The live prices of some markets while somebody is subscribed; made for one screen. */
export function createPriceFollower({
  ids,
  namesOf,
  takesTrades = () => true,
  feed,
  cache,
  clock,
}: Setup) {
  let followed = ids.map(fromCache);
  let shown = pricesOf(followed);
  let changed = () => {};
  let stopFlush: (() => void) | null = null;

  function fromCache(id: string): Followed {
    const blank: Followed = {
      id,
      observed: {},
      bookUntil: 0,
      tradesUntil: 0,
      kind: null,
      expiresAt: 0,
      quotes: null,
      status: null,
      decided: null,
      book: null,
    };
    const entry = cache.get(id);
    // The cache may still hold expired entries, so freshness is checked on reading.
    if (!entry || !isFresh(entry.observed.expiresAt, clock.now())) return blank;
    const { kind, observed, outs, trade } = entry;
    // Another screen may have cached a trade that this one doesn't accept as a price.
    if (trade && !takesTrades(id)) return blank;
    // The cached quotes carry the outcome names of the screen that stored them, so a trade is
    // named anew.
    const quotes = trade ? ownTradeOutcomes(trade, namesOf(id)) : outs;
    if (quotes.length === 0) return blank;
    return {
      ...blank,
      kind,
      observed: { [kind]: observed },
      expiresAt: observed.expiresAt,
      bookUntil: kind === 'book' ? observed.priorityUntil : 0,
      tradesUntil: kind === 'trades' ? observed.priorityUntil : 0,
      quotes,
      book: kind === 'book' ? { quotes: outs, until: observed.expiresAt } : null,
    };
  }

  /** Gathers changes, so that a busy socket redraws the screen at most ten times a second. */
  function markChanged(): void {
    // The first change starts the timer and later ones within the 100 ms join it. The snapshot is
    // replaced only here, so readers get the same object between flushes.
    stopFlush ??= clock.after(LIVE_FLUSH_MS, () => {
      stopFlush = null;
      shown = pricesOf(followed);
      changed();
    });
  }

  function observe(market: Followed, kind: LiveKind, ts: number): LiveObservation | null {
    const times = { now: clock.now(), serverNow: feed.estimatedServerNow() };
    const observed = feedObservation(ts, market.observed[kind], times);
    // Remembered even if the caller then turns the update down for priority, so an older one of
    // the same kind is refused later.
    if (observed) market.observed[kind] = observed;
    return observed;
  }

  function accept(market: Followed, entry: LiveCacheEntry): void {
    market.kind = entry.kind;
    // Extended before the comparison below: a repeated price lives longer without causing a
    // redraw.
    market.expiresAt = entry.observed.expiresAt;
    cache.set(market.id, entry);
    // Pruning removes expired entries only, so the cache can stay above this size while its
    // entries are fresh.
    if (cache.size > LIVE_CACHE_PRUNE_SIZE) prune();
    if (!market.status && sameQuotes(market.quotes, entry.outs)) return;
    market.quotes = entry.outs;
    market.status = null;
    markChanged();
  }

  function prune(): void {
    const now = clock.now();
    for (const [id, { observed }] of cache) if (!isFresh(observed.expiresAt, now)) cache.delete(id);
  }

  function clear(market: Followed, kind: LiveKind, status: LiveStatus): void {
    if (kind === 'book') {
      market.bookUntil = 0;
      markDecided(market, null);
      markBook(market, null);
    }
    if (kind === 'trades') market.tradesUntil = 0;
    // An aged entry may stay, since fromCache rejects it and prune drops it. An unavailable one
    // must go, or the next screen would show it.
    if (status !== 'aged' && cache.get(market.id)?.kind === kind) cache.delete(market.id);
    // Quotes from another kind stay: losing the book doesn't remove a price that a trade has set
    // since.
    if (market.kind !== kind) return;
    market.kind = null;
    market.quotes = null;
    market.status = status;
    markChanged();
  }

  function markDecided(market: Followed, winner: string | null, until = 0): void {
    const before = market.decided?.winner ?? null;
    market.decided = winner === null ? null : { winner, until };
    // A renewed time limit for the same winner needs no redraw.
    if (before !== winner) markChanged();
  }

  function markBook(market: Followed, quotes: readonly LiveQuote[] | null, until = 0): void {
    const before = market.book?.quotes;
    market.book = quotes && { quotes, until };
    // The asks are compared as well, so that a change in an ask alone still reaches the screen.
    const isSame = quotes
      ? sameQuotes(before, quotes) && quotes.every(({ ask }, at) => ask === before?.[at]?.ask)
      : !before;
    if (!isSame) markChanged();
  }

  // A book that the server saw 2 s ago keeps trades out for 8 s and expires after 13 s. In
  // between, a trade may set the price while the book's own quotes remain.
  function takeBook(market: Followed, payload: unknown): void {
    const book = readBookUpdate(payload, market.id);
    const observed = book && observe(market, 'book', book.ts);
    if (!observed) return;
    const outs = bookOutcomes(book);
    if (outs.length === 0) {
      // A book without usable quotes also ends its priority, so the next trade or market price can
      // fill the gap.
      clear(market, 'book', 'unavailable');
    } else {
      market.bookUntil = observed.priorityUntil;
      accept(market, { kind: 'book', observed, outs });
      markBook(market, outs, observed.expiresAt);
    }
    // Must follow clear, which wipes the winner: a book without quotes may still decide the
    // market.
    markDecided(market, decidedBookSide(book), observed.expiresAt);
  }

  function takeTrade(market: Followed, payload: unknown): void {
    if (!takesTrades(market.id)) return;
    const trade = readTradeUpdate(payload);
    const outs = trade ? ownTradeOutcomes(trade, namesOf(market.id)) : [];
    // A trade that yields no quotes for this screen's names is not observed, so its time can't
    // shut out a later one.
    const observed = trade && outs.length > 0 && observe(market, 'trades', trade.ts);
    if (!observed || hasPriority(market.bookUntil, clock.now())) return;
    market.tradesUntil = observed.priorityUntil;
    accept(market, { kind: 'trades', observed, outs, trade });
  }

  function takeMarketPrice(market: Followed, payload: unknown): void {
    const update = readMarketPriceUpdate(payload);
    const observed = update && observe(market, 'market', update.ts);
    const now = clock.now();
    // The least exact kind yields to both others. Once their priority has passed it may replace a
    // price that has not yet expired.
    if (!observed || hasPriority(market.bookUntil, now) || hasPriority(market.tradesUntil, now)) {
      return;
    }
    accept(market, { kind: 'market', observed, outs: update.outcomes });
  }

  function takeUnavailable(market: Followed, kind: LiveKind, code: string): void {
    clear(market, kind, 'unavailable');
    // A server code concerns one topic, so on its own it doesn't mark a market that shows nothing.
    // A feed failure does, and also turns aged into unavailable, unless another kind still has a
    // price.
    if (market.kind || !isFeedFailure(code) || market.status === 'unavailable') return;
    market.status = 'unavailable';
    markChanged();
  }

  function sweep(): void {
    const now = clock.now();
    for (const market of followed) {
      // Clearing an expired book takes its winner and quotes along; the next two checks cover a
      // book that no longer sets the price.
      if (market.kind && !isFresh(market.expiresAt, now)) clear(market, market.kind, 'aged');
      if (market.decided && !isFresh(market.decided.until, now)) markDecided(market, null);
      if (market.book && !isFresh(market.book.until, now)) markBook(market, null);
    }
  }

  const takers = { book: takeBook, trades: takeTrade, market: takeMarketPrice };
  const kinds = ['book', 'trades', 'market'] as const;

  return {
    read: (): LivePrices => shown,
    subscribe(listener: () => void): () => void {
      if (ids.length === 0) return () => {};
      // There is room for one listener, so a second subscription would replace the first.
      changed = listener;
      // Read again because other screens may have filled the cache since this follower was made.
      followed = ids.map(fromCache);
      // Makes the rebuilt records visible with the first flush, even if no payload arrives.
      markChanged();
      const stops = followed.flatMap((market) =>
        kinds.flatMap((kind) => [
          feed.on(`${kind}:${market.id}`, (payload) => takers[kind](market, payload)),
          feed.onUnavailable(`${kind}:${market.id}`, ({ code }) =>
            takeUnavailable(market, kind, code),
          ),
        ]),
      );
      stops.push(clock.every(LIVE_SWEEP_MS, sweep));
      return () => {
        // The topics go after the turn, so a follower that subscribes in the same turn keeps the
        // socket open.
        leaveLater(stops);
        // Cancelled at once, so that no gathered change calls the listener after it has left.
        stopFlush?.();
        stopFlush = null;
      };
    },
  };
}

/**
 * Builds new maps each time, so a snapshot already handed out doesn't change when the records do.
 */
function pricesOf(followed: readonly Followed[]): LivePrices {
  const prices = new Map<string, readonly LiveQuote[]>();
  const statuses = new Map<string, LiveStatus>();
  const decided = new Map<string, string>();
  const books = new Map<string, readonly LiveQuote[]>();
  for (const market of followed) {
    if (market.quotes) prices.set(market.id, market.quotes);
    if (market.status) statuses.set(market.id, market.status);
    if (market.decided) decided.set(market.id, market.decided.winner);
    if (market.book) books.set(market.id, market.book.quotes);
  }
  return { prices, statuses, decided, books };
}
