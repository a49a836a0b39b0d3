export type Art = { emoji: string; tint: string };

/** What lists leave out: the id of a question's first answer, or all that a card can do without. */
export type LeftOut = 'answer id' | 'details';

export type SportsLine = {
  gameKey: string;
  marketGroup: string;
  lineType: string;
  lineValue?: number;
  lineSide?: 'home' | 'away';
  linePeriod?: string;
};

/** One two-sided book. Side 0 is Yes, Up or the side the question names. */
export type Market = {
  conditionId: string;
  slug: string;
  question: string;
  names: readonly [string, string];
  lineName?: string;
  category: string;
  tags: string[];
  art: Art;
  kind: 'binary' | 'game';
  sports?: SportsLine;
  opensAtMs: number;
  /** Rounds are about a stretch of time that begins after they open. */
  beginsAtMs?: number;
  closesAtMs: number;
  /** When the result counts. Until then a market that closed awaits it. */
  settlesAtMs: number;
  disputed?: boolean;
  /** When it was called off: each side is paid half. */
  cancelledAtMs?: number;
  leftOut?: LeftOut;
  /** Games are traded until they settle, their books being decided before. */
  tradedToTheEnd?: boolean;
  /** What side 0 is worth at a moment, from 0 to 1, as long as nobody interferes. */
  chanceAt(atMs: number): number;
  /** Read only after the close. */
  winner(): 0 | 1;
  /** Dollars that change hands over the market's whole life. */
  turnoverUsd: number;
  venues: string[];
  source: string | null;
  rules: string;
};

/** A question with several answers, each of them a market of its own. */
export type Ladder = {
  conditionId: string;
  slug: string;
  title: string;
  /** At most one answer can come true. */
  exclusive: boolean;
  rungs: Market[];
};

export type Game = {
  gameKey: string;
  title: string;
  startsAtMs: number;
  endsAtMs: number;
  moneyline: Market[];
  winner: Market[];
  spreads: Market[];
  totals: Market[];
  props: Market[];
  other: Market[];
  sections: { label: string; markets: Market[] }[];
};

/** What a list shows as one card. */
export type Listing = { market: Market; ladder?: Ladder; inLists: boolean };

export type LineMaker = (line: {
  about: string;
  names: readonly [string, string];
  /** Log odds of side 0 before the game, and whether it came true. */
  odds: number;
  won: boolean;
  share: number;
  sports: Partial<SportsLine> & { lineType: string };
  lineName?: string;
}) => Market;
