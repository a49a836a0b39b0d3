/*
 * Sorts the markets of a game's board into labelled tabs. `buildSportsMarketTabs` gathers the
 * markets without duplicates, then files each under one label by its question's words, its
 * section's heading, or its line type and period, in that order of precedence. The text helpers
 * above it cut the game's title, the period and the number from a question, so that what is left
 * can be compared with categories and team names. The remaining functions look up markets on a
 * board or choose the tab to open.
 */
import { sameText } from '../../lib/sameText';
import type { BoardMarket, MatchBoard } from '../../server/records/markets';
import { isPlayerProp } from './sportLineRow';

const FIVE = [1, 2, 3, 4, 5];

/**
 * Codes are compared after `normalized`, so they must be written in lower case. The first entry
 * that has a code gives its label, so a code belongs in one entry only.
 */
export const SPORTS_PERIODS: readonly (readonly [label: string, codes: readonly string[]])[] = [
  ['1st Half', ['h1', '1h']],
  ['2nd Half', ['h2', '2h']],
  ['1st Quarter', ['q1', '1q', 'quarter_1']],
  ['2nd Quarter', ['q2', '2q', 'quarter_2']],
  ['3rd Quarter', ['q3', '3q', 'quarter_3']],
  ['4th Quarter', ['q4', '4q', 'quarter_4']],
  ['First 5 Innings', ['f5', 'first_5_innings']],
  ['1st Period', ['p1', '1p', 'period_1']],
  ['2nd Period', ['p2', '2p', 'period_2']],
  ['3rd Period', ['p3', '3p', 'period_3']],
  ...FIVE.map((count) => [`Set ${count}`, [`s${count}`, `set_${count}`]] as const),
  ...FIVE.map((count) => [`Map ${count}`, [`map_${count}`]] as const),
];

const GAME_LINES = 'Game Lines';
export const PLAYER_PROPS = 'Player Props';
const TEAM_TOTALS = 'Team Totals';
const GAME_PROPS = 'Game Props';

/**
 * Tabs are built by walking this list, so a market filed under a label that is absent here would
 * vanish from the page.
 */
export const SPORTS_TAB_ORDER: readonly string[] = [
  GAME_LINES,
  PLAYER_PROPS,
  ...SPORTS_PERIODS.map(([label]) => label),
  TEAM_TOTALS,
  'Exact Margin',
  GAME_PROPS,
  'Touchdowns',
  'Passing',
  'Rushing',
  'Receiving',
];

export type SportsMarketTab = { label: string; markets: BoardMarket[] };

const normalized = (text: string | null | undefined) =>
  (text ?? '').trim().toLowerCase().replace(/\s+/g, ' ');

export const sportsPeriodLabel = (code: string | null | undefined): string | null =>
  SPORTS_PERIODS.find(([, codes]) => codes.includes(normalized(code)))?.[0] ?? null;

/**
 * Takes the separator along with the heading: "1st Half O/U 110.5" leaves "O/U 110.5". The
 * `(?!\w)` keeps "Set 12" from being read as "Set 1" with a 2 left over.
 */
const PERIOD_HEADING =
  /^\s*(?:(?:1st|first|2nd|second|3rd|third|4th|fourth) (?:half|quarter|period)|first 5 innings|(?:set|map) [1-5])(?!\w)\s*[:—–-]?\s*/i;

export const withoutPeriodHeading = (text: string): string => text.replace(PERIOD_HEADING, '');

/**
 * Keeps what stands before the first dash with spaces on both sides; a hyphen inside a name
 * doesn't end the title.
 */
const gameTitleOf = (title: string | null | undefined) =>
  title?.split(/\s[—–-]\s/)[0]?.trim() ?? '';

/** What a question asks about the game that all the board is about. */
export function marketSubject(text: string, gameTitle: string): string {
  const trimmed = text.trim();
  // Without a title there is nothing to cut off, so the whole question is the subject.
  if (!gameTitle) return trimmed;
  if (normalized(trimmed) === normalized(gameTitle)) return '';
  if (!sameText(trimmed.slice(0, gameTitle.length), gameTitle)) return trimmed;
  // The title must be followed by a colon or dash. "Warriors vs Lakers: Passing Yards O/U 250.5"
  // gives "Passing Yards O/U 250.5", but "Warriors vs Lakers total" stays whole.
  return /^\s*[:—–-]\s*(.*)$/s.exec(trimmed.slice(gameTitle.length))?.[1] ?? trimmed;
}

const UNITS = 'yards?|touchdowns?|tds?';
/**
 * The first pattern that fits decides, so order matters: "Will James score a rushing touchdown?"
 * fits both Rushing and Touchdowns and goes to Rushing. The patterns have no `i` flag, so they
 * must be tested on text already in lower case.
 */
const CATEGORIES: readonly (readonly [label: string, subject: RegExp])[] = [
  [
    'Passing',
    new RegExp(
      `^(?:player )?passing(?: props)?$|\\bpass(?:ing)? (?:${UNITS}|attempts?|completions?|interceptions?|props)\\b|passer rating`,
    ),
  ],
  [
    'Rushing',
    new RegExp(`^(?:player )?rushing(?: props)?$|\\brush(?:ing)? (?:${UNITS}|attempts?|props)\\b`),
  ],
  [
    'Receiving',
    new RegExp(
      `^(?:player )?receiving(?: props)?$|\\breceiving (?:${UNITS}|props)\\b|\\breceptions?\\b`,
    ),
  ],
  [
    'Touchdowns',
    /^(?:anytime )?touchdowns?(?: scorers?)?$|\b(?:anytime|first|last) (?:touchdown|td)|touchdown scorer|\bscore\b[^?.:]*\btouchdown\b/,
  ],
  [TEAM_TOTALS, /\bteam totals?\b/],
  [
    'Exact Margin',
    /\b(?:exact (?:winning )?margin|winning margin)\b|\bwin(?:s|ning)? by exactly\b/,
  ],
];

export function explicitCategory(subject: string): string | undefined {
  const text = normalized(subject);
  return CATEGORIES.find(([, pattern]) => pattern.test(text))?.[0];
}

const withoutEnding = (text: string) => normalized(text.replace(/[\s:—–-]+$/, ''));

/** What an over/under question counts, or null when it is none. */
export function totalSubject(text: string): string | null {
  // "Dubs O/U 110.5" gives "dubs", and "O/U 224.5" gives an empty text. Empty is not null: it
  // means that the question is an over/under that names nothing in particular.
  const figure = /\s*[:—–-]?\s*(?:o\/u|over\/under)\s*[+-]?\d+(?:\.\d+)?\s*[?.)]*$/i.exec(text);
  return figure ? withoutEnding(text.slice(0, figure.index)) : null;
}

/**
 * Each part is optional, so the empty text fits too; this is how a bare "O/U 224.5" counts as the
 * total of the match.
 */
const ALL_OF_MATCH =
  /^(?:(?:match|game)\s*)?(?:totals?(?:\s+(?:points|goals|runs|games|sets|rounds))?)?$/;
const WILL_TOTAL_GO =
  /^(?:will )?(?:the )?(?:match |game )?total (?:go |be )?(?:over|under) \d+(?:\.\d+)?\??$/;

export function matchTotal(subject: string): boolean {
  const text = withoutPeriodHeading(subject);
  // A question without O/U loses just its closing number: "Total Points 224.5" becomes "total
  // points". "Will the match total go over 5?" doesn't fit that way, and needs the second pattern
  // on the whole text.
  const counted =
    totalSubject(text) ?? withoutEnding(text.replace(/\s*[+-]?\d+(?:\.\d+)?[?.)]*$/, ''));
  return ALL_OF_MATCH.test(counted) || WILL_TOTAL_GO.test(normalized(text));
}

/**
 * Sides that a market can have without their being teams; a total about one of these must not
 * become a team total.
 */
const NO_TEAMS = ['', 'yes', 'no', 'up', 'down', 'over', 'under', 'draw', 'tie'];

function teamNames(gameTitle: string, markets: readonly BoardMarket[]): Set<string> {
  // The title gives names only when it splits into exactly two. Names from the winner markets are
  // added because they can differ from the title's, and a total may use either.
  const sides = gameTitle.split(/\s+vs?\.?\s+/i);
  const names = markets
    .filter(({ sports }) => sports?.lineType === 'moneyline' || sports?.lineType === 'winner')
    .flatMap(({ outcomes }) => outcomes.map(({ name }) => normalized(name)))
    .filter((name) => !NO_TEAMS.includes(name));
  return new Set([...(sides.length === 2 ? sides.map(normalized) : []), ...names]);
}

const idOf = ({ conditionId }: { conditionId: string }) => conditionId.toLowerCase();

/**
 * This order also settles which copy of a market is kept when it is listed twice: the earliest
 * list wins, and sections come after all of these.
 */
const BY_KIND = ['moneyline', 'winner', 'spreads', 'totals', 'props', 'other'] as const;
const AS_LINES = ['moneyline', 'spreads', 'totals', 'winner', 'props', 'other'] as const;

/** A list that is missing counts as empty. */
type Board = Partial<MatchBoard>;

/** Every market of the game; one that is listed twice is there twice. */
const listedMarkets = (board: Board, lists: typeof BY_KIND | typeof AS_LINES) => [
  ...lists.flatMap((name) => board[name] ?? []),
  ...(board.sections ?? []).flatMap(({ markets }) => markets),
];

function ownMarkets(board: Board): BoardMarket[] {
  const first = new Map<string, BoardMarket>();
  for (const market of listedMarkets(board, BY_KIND)) {
    // Ids are keyed in lower case, so `0xA` and `0xa` are one market. The copy met first stays,
    // with its place in the order.
    if (!first.has(idOf(market))) first.set(idOf(market), market);
  }
  // Players' props are kept only if they carry this board's game key. Other markets aren't
  // checked.
  return [...first.values()].filter(
    (market) => !isPlayerProp(market) || sameText(market.sports?.gameKey, board.gameKey),
  );
}

export const boardCardFor = (
  board: MatchBoard | null | undefined,
  conditionId: string | null,
): BoardMarket | undefined =>
  board
    ? listedMarkets(board, BY_KIND).find((market) => sameText(market.conditionId, conditionId))
    : undefined;

function gameLineTab(period: string): string {
  // An empty period means the whole game. One that is given but unknown, such as "ot", goes to
  // Game Props so that it isn't taken for a line on the full game.
  if (['full', 'match', ''].includes(period)) return GAME_LINES;
  return sportsPeriodLabel(period) ?? GAME_PROPS;
}

export function buildSportsMarketTabs(board: Board): SportsMarketTab[] {
  const gameTitle = gameTitleOf(board.title);
  const markets = ownMarkets(board);
  const teams = teamNames(gameTitle, markets);

  // Remembers the category of a section's heading for the markets under it: "Warriors vs Lakers —
  // Rushing Props" gives "Rushing". If several such sections list a market, the first counts.
  const sectionCategories = new Map<string, string>();
  for (const section of board.sections ?? []) {
    const category = section.label && explicitCategory(marketSubject(section.label, gameTitle));
    if (!category) continue;
    for (const market of section.markets) {
      if (!sectionCategories.has(idOf(market))) sectionCategories.set(idOf(market), category);
    }
  }

  // The checks run from the most telling to the least. A player's prop is settled before its words
  // are read, so one about passing yards still goes to Player Props. The question's own category
  // beats that of the section, and only then do line type and period count.
  function tabOf(market: BoardMarket): string {
    if (isPlayerProp(market)) return PLAYER_PROPS;
    const subject = marketSubject(market.question, gameTitle);
    const category = explicitCategory(subject) ?? sectionCategories.get(idOf(market));
    if (category) return category;
    const { lineType = '', lineSide, linePeriod } = market.sports ?? {};
    if (lineType === 'total') {
      // The period heading goes first, so "1st Half Dubs O/U 55.5" counts "dubs" and is a team
      // total, not a first-half line.
      const counted = totalSubject(withoutPeriodHeading(subject));
      const isOfTeam = lineSide === 'home' || lineSide === 'away';
      if (isOfTeam || (counted !== null && teams.has(counted))) return TEAM_TOTALS;
      // "Corners O/U 9.5" is typed as a total but counts something other than the match's score,
      // so it isn't a game line.
      if (!matchTotal(subject)) return GAME_PROPS;
    } else if (!['moneyline', 'winner', 'spread'].includes(lineType)) {
      return GAME_PROPS;
    }
    // A line without a period is taken to cover the full game.
    return gameLineTab(normalized(linePeriod ?? 'full'));
  }

  // One label per market means that no market shows in two tabs. Within a tab the board's order is
  // kept, and labels with no markets are dropped.
  const filed = markets.map((market) => ({ market, tab: tabOf(market) }));
  return SPORTS_TAB_ORDER.map((label) => ({
    label,
    markets: filed.filter(({ tab }) => tab === label).map(({ market }) => market),
  })).filter((tab) => tab.markets.length > 0);
}

export const gameLinesOf = (board: Board): { conditionId: string; question: string }[] =>
  listedMarkets(board, AS_LINES).map(({ conditionId, question }) => ({ conditionId, question }));

/** Whether a board is about this game and knows the page's market. */
export const isBoardOf = (board: MatchBoard, gameKey: string, conditionId: string): boolean =>
  sameText(board.gameKey, gameKey) && boardCardFor(board, conditionId) !== undefined;

/** The page's own market when it is a player's prop, which then leads its tab. */
export const ownPropOf = (
  tabs: readonly SportsMarketTab[],
  conditionId: string,
): BoardMarket | undefined =>
  tabs
    .find(({ label }) => label === PLAYER_PROPS)
    ?.markets.find((market) => sameText(market.conditionId, conditionId));

export function currentTab(
  tabs: readonly SportsMarketTab[],
  selected: string | null,
  ownProp: BoardMarket | undefined,
): SportsMarketTab | undefined {
  // A choice by the user comes first, then the tab of the page's own prop, then the game lines. If
  // the board has no such tab, the first one opens; the result is undefined only when there are no
  // tabs.
  const wanted = selected ?? (ownProp ? PLAYER_PROPS : GAME_LINES);
  return tabs.find(({ label }) => label === wanted) ?? tabs[0];
}
