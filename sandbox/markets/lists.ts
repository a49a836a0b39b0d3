/*
 * Turns the catalogue's listings into ordered lists of cards. `openListings` picks what can still
 * be traded, `rowsOf` pairs it with summaries, and `sortRows` ranks the pairs and makes the cards.
 * `discover` sorts one set of rows in several ways, `search` narrows the open listings by words
 * first, and `pageOf` cuts a finished list into pages.
 */
import type { Sandbox } from '../sandbox';
import { DAY } from './calendar';
import { listingsAt } from './catalogue';
import { chanceOf, stateOf } from './marketState';
import { type Card, cardOf, type Summary, summaryOf } from './summary';
import type { Listing } from './types';

export type Sort = 'trending' | 'popular' | 'volume' | 'new' | 'closing';
const SORTS: Sort[] = ['trending', 'popular', 'volume', 'new', 'closing'];
/**
 * Missing or unknown text falls back to 'trending' and raises no error.
 */
export const sortOf = (text: string | undefined): Sort =>
  SORTS.find((sort) => sort === text) ?? 'trending';

/**
 * A ladder stays listed while at least one of its rungs can be traded; a listing without a ladder
 * is judged by its own market.
 */
export function openListings(sandbox: Sandbox): Listing[] {
  return listingsAt(sandbox.now()).filter(
    ({ market, ladder, inLists }) =>
      inLists && (ladder?.rungs ?? [market]).some((each) => stateOf(sandbox, each).tradeable),
  );
}

/**
 * The summary travels with its listing, so that filtering, ranking and making the card share one
 * computation.
 */
type Row = { listing: Listing; summary: Summary };

const rowsOf = (sandbox: Sandbox, listings: Listing[]): Row[] =>
  listings.map((listing) => ({ listing, summary: summaryOf(sandbox, listing) }));

export const sorted = (sandbox: Sandbox, listings: Listing[], sort: Sort): Card[] =>
  sortRows(sandbox, rowsOf(sandbox, listings), sort);

function sortRows(sandbox: Sandbox, rows: Row[], sort: Sort): Card[] {
  const now = sandbox.now();
  /** Rounds come and go; only who asks for what ends next or trades most sees them first. */
  const brief = ({ market }: Listing) =>
    market.beginsAtMs !== undefined &&
    (sort === 'trending' || sort === 'popular' || sort === 'new');
  // The lowest rank comes first, so amounts that should lead when large are negated. Trending
  // multiplies the root of the day's volume by one plus four times the day's move: 10,000 USD with
  // a move of 0.25 gives 100 × 2 = 200, level with 40,000 USD that did not move.
  const rank = ({ listing, summary }: Row): number => {
    switch (sort) {
      case 'trending':
        return -(summary.volume24hUsd ** 0.5) * (1 + 4 * movedLately(sandbox, listing, now));
      case 'popular':
        return -summary.volumeUsd;
      case 'volume':
        return -summary.volume24hUsd;
      case 'new':
        return -listing.market.opensAtMs;
      case 'closing':
        return summary.closesAtMs;
    }
  };
  // Ranks are worked out once per row, before sorting, because a trending rank asks for two
  // chances. `last` is compared first, so a brief round stays behind the others whatever its rank.
  return rows
    .map((row) => ({ row, last: brief(row.listing) ? 1 : 0, rank: rank(row) }))
    .sort((a, b) => a.last - b.last || a.rank - b.rank)
    .map(({ row }) => cardOf(row.listing, row.summary));
}

/**
 * The move is measured on the listing's own market, from 0 to 1 and without direction; the other
 * rungs of a ladder do not count.
 */
const movedLately = (sandbox: Sandbox, { market }: Listing, now: number): number =>
  Math.abs(chanceOf(sandbox, market, now) - chanceOf(sandbox, market, now - DAY));

/** The cursor is the place in the list, so that a page can be read twice. */
export function pageOf<T>(all: T[], limit: number, cursor: string | undefined) {
  // 'after-20' starts at 20; a cursor without a readable number starts at the beginning.
  const from = cursor === undefined ? 0 : Number.parseInt(cursor.replace(/^after-/, ''), 10) || 0;
  // Of 45 entries in pages of 20, the cursors are 'after-20', 'after-40' and then null. A list
  // that ends exactly with the page gets null too, so no empty page follows.
  const next = from + limit;
  const hasMore = next < all.length;
  return { markets: all.slice(from, next), nextCursor: hasMore ? `after-${next}` : null, hasMore };
}

export function discover(sandbox: Sandbox) {
  const now = sandbox.now();
  // Summaries are made once here. `sortRows` maps into a new array before sorting, so `open` can
  // be reused for each list.
  const open = rowsOf(sandbox, openListings(sandbox));
  // Categories come from the open rows themselves, so none of the groups is empty.
  const categories = [...new Set(open.map(({ summary }) => summary.category))];
  const by = (sort: Sort, count: number, from = open) =>
    sortRows(sandbox, from, sort).slice(0, count);
  const byCategory = (sort: Sort) =>
    Object.fromEntries(
      categories.map((category) => [
        category,
        by(
          sort,
          10,
          open.filter(({ summary }) => summary.category === category),
        ),
      ]),
    );
  // Rounds are left out, and the move is stored beside the row so that the comparison need not
  // compute it again.
  const movers = open
    .filter(({ listing }) => listing.market.beginsAtMs === undefined)
    .map((row) => ({ ...row, moved: movedLately(sandbox, row.listing, now) }))
    .sort((a, b) => b.moved - a.moved)
    .slice(0, 10);
  return {
    trending: by('trending', 20),
    popular: by('popular', 20),
    movers: movers.map(({ listing, summary }) => cardOf(listing, summary)),
    new: by('new', 10),
    endingSoon: by('closing', 10),
    byCategory: byCategory('trending'),
    byCategoryPopular: byCategory('popular'),
  };
}

/** Every word has to begin some word of the question, its answers or its tags. */
export function search(sandbox: Sandbox, text: string): Card[] {
  // Text without a letter a to z or a digit leaves no words, and then every open listing matches.
  const words = plain(text).split(' ').filter(Boolean);
  const found = openListings(sandbox).filter(({ market, ladder }) => {
    const answers = ladder ? ladder.rungs.map(({ lineName }) => lineName ?? '') : market.names;
    const about = [ladder?.title ?? market.question, ...market.tags, ...answers].join(' ');
    // The leading space lets the first word match like the others: 'lak' finds 'Lakers', 'akers'
    // does not.
    const hay = ` ${plain(about)}`;
    return words.every((word) => hay.includes(` ${word}`));
  });
  return sorted(sandbox, found, 'trending');
}

/**
 * Query and listing both pass through here, so accents and punctuation cannot part them: 'São
 * Paulo' becomes 'sao paulo'.
 */
const plain = (text: string): string =>
  text
    .normalize('NFD')
    .toLowerCase()
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();
