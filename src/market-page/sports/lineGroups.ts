/*
 * Gathers a tab's spread or total markets into groups that differ only by their number, and picks
 * the market to show for each. `buildGroups` is the way in: `family` reads a market's question to
 * find what it is about and makes a key from that, markets with equal keys are collected, and
 * `groupOf` turns each collection into a `LineGroup`. The viewer's picks are looked up by the same
 * key, so whatever changes the key also loses the pick.
 */
import { sameText } from '../../lib/sameText';
import { lineOutcomes, signedLineValue, withPlainMinus } from '../../markets/sides';
import type { BoardMarket, MatchBoard } from '../../server/records/markets';
import { gameTeams } from '../pageView';
import { isPlayerProp } from './sportLineRow';
import {
  PLAYER_PROPS,
  type SportsMarketTab,
  sportsPeriodLabel,
  withoutPeriodHeading,
} from './sportsTabs';

export type LineKind = 'spread' | 'total';

export type LineFamily = { key: string; period: string; label: string };

/** Lines that differ only by their number, and the one of them that is shown. */
export type LineGroup = {
  key: string;
  label: string;
  volumeLabel: string | null;
  /**
   * Without duplicates; totals ascend, spreads go by size first.
   */
  values: number[];
  /**
   * Null when none of the group's markets has a readable number.
   */
  selected: number | null;
  market: BoardMarket;
  kind: LineKind;
  heldValues: number[];
};

export type LinesContext = {
  board: MatchBoard;
  /** Of the page, whose teams name the sides. */
  gameKey: string | undefined;
  tab: SportsMarketTab;
  /** The lines that the viewer picked, by group. */
  picks: ReadonlyMap<string, number>;
  /** Ids of the markets that the viewer holds, in lower case. */
  held: ReadonlySet<string>;
};

/**
 * Anchored at the end, so a number earlier in the question isn't taken for the line.
 */
const OVER_UNDER = /\s*[:—-]?\s*(?:o\/u|over\/under)\s*([+-]?\d+(?:\.\d+)?)\s*[?.)]*$/i;
const HANDICAP = /\s*\(?([+-]?\d+(?:\.\d+)?)\s*\)?[?.]*$/;

const withoutSeparator = (text: string) => text.replace(/\s*[:—-]?\s*$/, '').trim();

/**
 * Drops the board's title from the front of a question, but only where a colon or dash follows it.
 * With the title "Lakers vs. Warriors", "Lakers vs. Warriors: O/U 220.5" becomes "O/U 220.5",
 * while a question that merely starts with the same words is kept whole.
 */
export function boardQuestion(market: BoardMarket, boardTitle: string): string {
  const question = market.question.trim();
  const title = boardTitle.trim();
  if (!title || !sameText(question.slice(0, title.length), title)) return question;
  const rest = /^\s*[:—–-]\s*(.*)$/s.exec(question.slice(title.length))?.[1];
  if (rest === undefined) return question;
  return isPlayerProp(market) ? rest.replace(/^player props\s*[—–:-]\s+/i, '') : rest;
}

type Subject = { subject: string; label: string };

/**
 * The number in the text must equal the market's own value, or the text isn't trusted to name the
 * subject. "Lakers: O/U 110.5" with 110.5 gives the subject "Lakers" and the label "Lakers
 * Totals"; a bare "O/U 220.5" is about the "Match".
 */
function totalSubject(text: string, value: number): Subject | null {
  const figure = OVER_UNDER.exec(text);
  if (!figure || Number(figure[1]) !== value) return null;
  const subject = withoutSeparator(text.slice(0, figure.index)) || 'Match';
  return { subject, label: `${subject} Totals` };
}

function spreadSubject(text: string, value: number, side: string): Subject | null {
  const plain = withPlainMinus(text);
  const figure = HANDICAP.exec(plain);
  // Only sizes are compared, so a question that prints 3.5 still fits a value of -3.5.
  if (!figure || Math.abs(Number(figure[1])) !== Math.abs(value)) return null;
  const stem = withoutSeparator(plain.slice(0, figure.index));
  // For "Spread: Lakers (-3.5)" and the side "Lakers", the stem is "Spread: Lakers". Cutting the
  // side and the colon leaves "Spread", which says nothing by itself, so the label becomes "Lakers
  // Spreads".
  const endsWithSide = sameText(stem.slice(-side.length), side);
  const subject = endsWithSide ? withoutSeparator(stem.slice(0, -side.length)) : stem;
  const isBare = /^spreads?$/i.test(subject);
  return { subject, label: isBare ? `${side} Spreads` : `${side} ${subject}`.trim() };
}

/** Whose handicap a spread is. */
function spreadSide(market: BoardMarket, value: number | null, gameKey?: string): string | null {
  const [first, second] = lineOutcomes(market);
  if (!first || !second) return null;
  // Yes and No name no team, so the side has to come from the market's `lineSide` and the teams of
  // the page's game.
  if ([first, second].every(({ name }) => /^(?:yes|no)$/i.test(name))) {
    const { lineSide } = market.sports ?? {};
    const teams = gameTeams(gameKey);
    return (teams && (lineSide === 'home' || lineSide === 'away') && teams[lineSide]) || null;
  }
  const name = withPlainMinus(first.name);
  const ending = value === null ? null : /\s+[+-](\d+(?:\.\d+)?)\s*$/.exec(name);
  // The ending is cut only if it is this line's number: "Lakers -3.5" becomes "Lakers" for 3.5,
  // but another number stays part of the name.
  const isLine = ending && Number(ending[1]) === Math.abs(value ?? 0);
  return (isLine ? name.slice(0, ending.index) : name).trim() || null;
}

export function family(
  market: BoardMarket,
  kind: LineKind,
  { board, gameKey }: Pick<LinesContext, 'board' | 'gameKey'>,
): LineFamily {
  const period = market.sports?.linePeriod ?? 'full';
  const question = boardQuestion(market, board.title);
  const text = sportsPeriodLabel(period) ? withoutPeriodHeading(question) : question;
  const value = signedLineValue(market);
  const side = kind === 'spread' ? spreadSide(market, value, gameKey) : null;

  let found: Subject | null = null;
  if (value !== null && kind === 'total') found = totalSubject(text, value);
  if (value !== null && side) found = spreadSubject(text, value, side);
  // Markets with equal keys become one group. Where no subject could be read, the condition id
  // takes its place, so that market stands alone instead of joining unrelated ones.
  const key = JSON.stringify([
    market.sports?.gameKey ?? board.gameKey,
    kind,
    period,
    found?.subject.toLowerCase() ?? market.conditionId,
    side?.toLowerCase() ?? null,
  ]);
  return { key, period, label: found?.label ?? text };
}

const volumeOf = ({ volume24hUsd }: BoardMarket) => volume24hUsd ?? 0;

function volumeLabel(markets: readonly BoardMarket[]): string | null {
  const usd = markets.reduce((sum, market) => sum + volumeOf(market), 0);
  if (usd === 0) return null;
  return `Vol. $${usd >= 1000 ? `${(usd / 1000).toFixed(1)}k` : Math.round(usd)}`;
}

function lineValues(markets: readonly BoardMarket[], kind: LineKind): number[] {
  const values = markets.map(signedLineValue).filter((value) => value !== null);
  // Spreads sort by size and then by sign: -7.5, 3.5 and -3.5 come out as -3.5, 3.5, -7.5.
  return [...new Set(values)].sort(
    (a, b) => (kind === 'spread' ? Math.abs(a) - Math.abs(b) : 0) || a - b,
  );
}

function groupOf(
  { key, period, label }: LineFamily,
  markets: readonly BoardMarket[],
  kind: LineKind,
  { picks, held }: LinesContext,
): LineGroup | null {
  const isHeld = (market: BoardMarket) => held.has(market.conditionId.toLowerCase());
  const values = lineValues(markets, kind);
  const heldValues = lineValues(markets.filter(isHeld), kind);
  // A pick counts only while its number is still listed.
  const picked = values.find((value) => value === picks.get(key));
  // After the pick comes the first held number, then the middle one: of five values, the one at
  // index 2.
  const selected = picked ?? heldValues[0] ?? values[Math.floor(values.length / 2)] ?? null;
  // Several markets can share a number. A held one wins, then the larger volume; the id settles
  // ties so that the choice doesn't depend on the order of the input.
  const [market] = markets
    .filter((each) => selected === null || signedLineValue(each) === selected)
    .sort(
      (a, b) =>
        Number(isHeld(b)) - Number(isHeld(a)) ||
        volumeOf(b) - volumeOf(a) ||
        a.conditionId.localeCompare(b.conditionId),
    );
  if (!market) return null;
  const periodLabel = sportsPeriodLabel(period) ?? (period === 'full' ? '' : period.toUpperCase());
  return {
    key,
    label: `${periodLabel} ${label}`.trim(),
    volumeLabel: volumeLabel(markets),
    values,
    selected,
    market,
    kind,
    heldValues,
  };
}

function byPeriod(a: LineFamily, b: LineFamily): number {
  if (a.period === b.period) {
    return a.label.localeCompare(b.label) || a.key.localeCompare(b.key);
  }
  // The full game goes before every other period.
  if (a.period === 'full') return -1;
  return b.period === 'full' ? 1 : a.period.localeCompare(b.period);
}

export function buildGroups(kind: LineKind, context: LinesContext): LineGroup[] {
  const { board, tab } = context;
  if (tab.label === PLAYER_PROPS) return [];
  const listed = new Set(
    (kind === 'spread' ? board.spreads : board.totals).map(({ conditionId }) => conditionId),
  );
  const groups = new Map<string, { family: LineFamily; markets: BoardMarket[] }>();
  for (const market of tab.markets) {
    const { sports, conditionId } = market;
    // A market with sports details is judged by its own line type; the board's lists decide only
    // for those without.
    if (sports ? sports.lineType !== kind : !listed.has(conditionId)) continue;
    const own = family(market, kind, context);
    const group = groups.get(own.key) ?? { family: own, markets: [] };
    group.markets.push(market);
    groups.set(own.key, group);
  }
  return [...groups.values()]
    .sort((a, b) => byPeriod(a.family, b.family))
    .flatMap((group) => groupOf(group.family, group.markets, kind, context) ?? []);
}
