/*
 * Turns a market's record into a view of ready strings, colours and rows, so that components
 * needn't read raw fields. `rowsOf` fixes each outcome's place, paint, side and percent before it
 * sorts by chance; the chart's statements and the page's rows are then both made from that one
 * list. `liveToMarket` puts these together with the header, facts, rules and related cards.
 * `pageViewOf` goes over its result once more and sets the sides by the server's index and the
 * colours by the cards. Index and rank are different things throughout: the index is the place
 * before the sort, the rank the place after it.
 */
import { isConditionId } from '../lib/conditionId';
import { dateText } from '../lib/dateText';
import { approxLabel, centsText, chanceText } from '../markets/chanceText';
import { marketPaints } from '../markets/marketPaints';
import { shownVolumeUsd } from '../markets/marketText';
import { DRAWN_LINES, type Hue, type OutcomePaint, paintColor } from '../markets/outcomeColors';
import { outcomesInOrder } from '../markets/sides';
import type { HeroPrice, HeroStatement, MarketFact } from '../markets/types';
import { fmtUsd } from '../money/format';
import { sideIndexOf, sideName, type TradeSideName, totalSides } from '../money/marketSides';
import type { MarketDetail, MarketOutcome } from '../server/records/markets';
import { colors } from '../ui/theme';
import { DOTS, FACT_ICONS } from './hero/heroTables';
import { type RelatedCard, relatedCard, relatedOtherThanThisGame } from './relatedCards';

/** Rows shown, followed and read before somebody asks for more. */
export const FIRST_ROWS = 5;

export type SideNames = Record<TradeSideName, string>;

/** One row of the page; an outcome of the market, or a market of its own with an `id`. */
export type MarketPageOutcome = {
  /**
   * The record that the row was made from. `sideOfRow` and `rowSideNames` read the server's own
   * index and sides from it.
   */
  matches?: MarketOutcome;
  /** Names the row's line in the chart and its live price. */
  seriesId?: string;
  outcomeId?: string;
  /** The place in the market's own order, before the rows were sorted. */
  outcomeIndex?: number;
  /**
   * Set where a "multi" market has an outcome whose id is a condition id; otherwise the row is a
   * plain outcome.
   */
  id?: string;
  name: string;
  winner?: boolean | null;
  status?: string;
  tradeable?: boolean;
  /** On two-way markets, the side that the outcome stands for. */
  buySide?: TradeSideName;
  /**
   * The names of both sides on a ladder's rung; left out where `buySide` is set, as such a row
   * stands for one side.
   */
  sideNames?: SideNames;
  /**
   * With one decimal on two-way markets, as "52.3%", and without one elsewhere.
   */
  percent: string;
  yesPrice: string;
  /**
   * On a two-way market the other outcome's price; on other rows what is left of 100¢.
   */
  noPrice: string;
  thumb?: number;
  thumbUri?: string;
  closesAtMs?: number;
};

export type RulesView = { facts: MarketFact[]; paragraphs: string[]; source?: string };

export type SportTeam = {
  abbr: string;
  name?: string;
  balloon?: number;
  asset?: number;
  assetUri?: string;
  score?: string;
  leading?: boolean;
  record?: string;
};

export type SportHeader = {
  category: string;
  title: string;
  live: boolean;
  home: SportTeam;
  away: SportTeam;
  period: string;
  clock: string;
  statLines: string[];
};

/** All that the page shows of a market, ready to be drawn. */
export type MarketPageView = {
  key: string;
  /**
   * The whole record behind the view.
   */
  matches?: MarketDetail;
  kind: 'binary' | 'multi' | 'sport';
  venues?: string[];
  gameKey?: string;
  lineName?: string;
  slug?: string;
  closesAtMs?: number;
  winner?: string;
  status?: string;
  tradeable?: boolean;
  winningOutcomeId?: string | null;
  /**
   * True or absent, never false.
   */
  disputed?: true;
  /**
   * Can be missing on a "sport" view too, when the game's key doesn't give its teams.
   */
  sport?: SportHeader;
  category: string;
  title: string;
  volume: string;
  price?: HeroPrice;
  thumb?: number;
  /**
   * The first `DRAWN_LINES` rows by chance, as lines of the chart.
   */
  statements: HeroStatement[];
  /**
   * Every row by falling chance; cutting them to `FIRST_ROWS` is left to whoever draws them.
   */
  outcomes: MarketPageOutcome[];
  facts: MarketFact[];
  rules: RulesView;
  related: RelatedCard[];
};

const STATEMENT_PALETTE: Record<Hue, string> = {
  blue: colors.blue400,
  red: colors.red400,
  purple: colors.outcomePurple,
  gray: colors.textMid,
  green: colors.success,
};
/**
 * Purple shares the gray dot, and green the blue one.
 */
const HUE_DOTS: Record<Hue, number> = {
  blue: DOTS.blue,
  red: DOTS.red,
  purple: DOTS.gray,
  gray: DOTS.gray,
  green: DOTS.blue,
};
/**
 * By rank and not by side: the leader of a two-way market has the red dot.
 */
const RANK_DOTS = [DOTS.red, DOTS.blue, DOTS.gray];

const NO_RULES = 'The venue has not published resolution rules for this market yet.';
const DISPUTED = '⚠ This market’s resolution is currently disputed.';

/** The codes of a game's teams, which its key holds between its league and its date. */
export function gameTeams(gameKey: string | undefined): { away: string; home: string } | null {
  // "nba-gsw-lal-2026-01-01" gives GSW, LAL and a rest of three parts. "nba-gsw-lal" leaves no
  // rest, so its parts aren't taken for teams; a missing key ends the same way.
  const [, away = '', home = '', ...rest] = (gameKey ?? '').toUpperCase().split('-');
  return rest.length > 0 ? { away, home } : null;
}

/** The sides of a rung such as "Over 2.5" and "Under 2.5", when both speak of the same number. */
export function ladderSideNames(sides: unknown): SideNames | undefined {
  // `yes` is the market's first side. When "Under" comes first there are no names, as the pair
  // would otherwise be read the wrong way round.
  const [yes, no] = totalSides(sides) ?? [];
  return yes?.startsWith('Over') && no ? { yes, no } : undefined;
}

/** As a row's buttons have them, also where "Under" is the first side of its market. */
export function rowSideNames({
  sideNames,
  matches,
}: Pick<MarketPageOutcome, 'sideNames' | 'matches'>): SideNames | undefined {
  // The record's own sides win, in their own order; the names worked out for the row serve when
  // those aren't a pair of totals.
  const [yes, no] = totalSides(matches?.sides) ?? [];
  return yes && no ? { yes, no } : sideNames;
}

/**
 * The kind alone isn't enough: without a key there is no game to show, and `kindOf` falls through
 * to "binary".
 */
const isGame = ({ kind, sports }: MarketDetail) => kind === 'game' && Boolean(sports?.gameKey);

function kindOf(detail: MarketDetail): MarketPageView['kind'] {
  if (isGame(detail)) return 'sport';
  return detail.kind === 'multi' ? 'multi' : 'binary';
}

/** The side that an outcome stands for where there are two. */
const buySideOf = (
  outcome: Pick<MarketOutcome, 'name' | 'outcomeIndex'>,
  place: number,
): TradeSideName => sideName(sideIndexOf(outcome, place)) ?? 'no';

/** The same of a row, for which the server's index tells more than its name or its place. */
export const sideOfRow = ({ name, matches, outcomeIndex = 0 }: MarketPageOutcome): TradeSideName =>
  buySideOf({ name, outcomeIndex: matches?.outcomeIndex }, outcomeIndex);

/**
 * An outcome with what must be known before the sort; statements and page rows are both built from
 * it.
 */
type Row = {
  outcome: MarketOutcome;
  paint: OutcomePaint;
  seriesId: string;
  outcomeIndex: number;
  buySide?: TradeSideName;
  conditionId?: string;
  percent: string;
};

/**
 * `place` is the index in the market's own order. Paints are matched by it and it goes into the
 * series id when an outcome has no id, so it has to be taken before the sort.
 */
function rowsOf(detail: MarketDetail): Row[] {
  const { conditionId } = detail;
  const outcomes = outcomesInOrder(detail);
  const paints = marketPaints(detail, outcomes);
  const kind = kindOf(detail);
  // Exactly two outcomes and no ladder or game. Only then does a row stand for a side and show a
  // decimal.
  const isTwoWay = kind === 'binary' && outcomes.length === 2;
  // The side comes from name and place here, without the server's index, which `pageViewOf` brings
  // in later. A missing chance sorts as 0, and equal chances keep the market's order. `map` has
  // made a new array, so the sort leaves the record's list as it was.
  return outcomes
    .map((outcome, place) => ({
      outcome,
      paint: paints[place] ?? { hue: 'gray' as const },
      seriesId: `${conditionId}:${outcome.id ?? place}`.toLowerCase(),
      outcomeIndex: place,
      buySide: isTwoWay ? buySideOf({ name: outcome.name }, place) : undefined,
      conditionId: kind === 'multi' && isConditionId(outcome.id) ? outcome.id : undefined,
      percent: chanceText(outcome.probability, isTwoWay ? 1 : 0),
    }))
    .sort((a, b) => (b.outcome.probability ?? 0) - (a.outcome.probability ?? 0));
}

/** The colour of an outcome on the page. */
export const statementColor = (paint: OutcomePaint) => paintColor(paint, STATEMENT_PALETTE);

const lookOf = (paint: OutcomePaint): Pick<HeroStatement, 'color' | 'dot' | 'neutral'> => ({
  color: statementColor(paint),
  dot: HUE_DOTS[paint.hue],
  neutral: paint.neutral,
});

/**
 * `rank` is the place after the sort and picks the dot of a two-way market; `outcomeIndex` still
 * leads back to the outcome's paint.
 */
function statementOf(row: Row, rank: number): HeroStatement {
  const { outcome, paint, seriesId, outcomeIndex, conditionId, buySide, percent } = row;
  const told = {
    id: seriesId,
    outcomeId: outcome.id,
    outcomeIndex,
    conditionId,
    label: outcome.name,
    percent,
  };
  // Green and red by side. `pageViewOf` later replaces this look where the outcome has a paint.
  if (buySide) {
    const color = buySide === 'yes' ? colors.success : colors.red400;
    return { ...told, color, dot: RANK_DOTS[rank] ?? DOTS.gray };
  }
  return { ...told, ...lookOf(paint) };
}

/**
 * Two outcomes can have prices that don't add up to 100¢, so a two-way row shows what the other
 * one really has. A row alone takes the rest: 0.523 and 52¢ become 0.477 and 48¢.
 */
function oppositePrice({ outcome, buySide }: Row, rows: readonly Row[]): string {
  if (buySide) {
    const other = rows.find((row) => row.buySide !== buySide)?.outcome;
    return centsText(other?.probability, other?.priceCents);
  }
  // Null has to stay null: in a subtraction it counts as 0, and an unknown price would show as
  // 100¢.
  const { probability, priceCents } = outcome;
  return centsText(
    typeof probability === 'number' ? 1 - probability : null,
    typeof priceCents === 'number' ? 100 - priceCents : null,
  );
}

/**
 * Needs the whole list besides its own row, since the "No" price of a two-way row is found on the
 * other one.
 */
function outcomeOf(row: Row, rows: readonly Row[]): MarketPageOutcome {
  const { outcome, seriesId, outcomeIndex, buySide, conditionId, percent } = row;
  return {
    matches: outcome,
    seriesId,
    outcomeId: outcome.id,
    outcomeIndex,
    id: conditionId,
    name: outcome.name,
    winner: outcome.winner,
    status: outcome.status,
    tradeable: outcome.tradeable,
    buySide,
    sideNames: buySide ? undefined : ladderSideNames(outcome.sides),
    percent,
    yesPrice: approxLabel(centsText(outcome.probability, outcome.priceCents)),
    noPrice: approxLabel(oppositePrice(row, rows)),
    thumbUri: outcome.imageUrl ?? undefined,
    closesAtMs: outcome.closesAtMs ?? undefined,
  };
}

/**
 * A record holds neither score nor clock, so these start empty and `live` starts false.
 */
function sportHeader({ kind, sports }: MarketDetail): SportHeader | undefined {
  const teams = kind === 'game' ? gameTeams(sports?.gameKey) : null;
  if (!teams) return undefined;
  return {
    category: 'Sports',
    title: `${teams.away} vs ${teams.home}`,
    live: false,
    home: { abbr: teams.home },
    away: { abbr: teams.away },
    period: '',
    clock: '',
    statLines: ['Gamelines'],
  };
}

export function liveToMarket(detail: MarketDetail): MarketPageView {
  const { sports, closesAtMs } = detail;
  const rules = detail.rules ?? {};
  // An empty key counts as none, just as in `isGame`.
  const gameKey = sports?.gameKey || undefined;
  const rows = rowsOf(detail);
  const volume = fmtUsd(shownVolumeUsd(detail));
  // A missing or zero time becomes NaN and ends as a dash, where 0 itself would be a day in 1970.
  const resolves = dateText(rules.resolvesAtMs || Number.NaN, 'Mar 4, 2026') || '—';
  const source = rules.source || undefined;
  return {
    key: detail.conditionId,
    matches: detail,
    kind: kindOf(detail),
    venues: detail.venues,
    gameKey,
    lineName: detail.lineName?.trim() || undefined,
    slug: detail.slug,
    closesAtMs: closesAtMs ?? undefined,
    winner: detail.winner || undefined,
    status: detail.status,
    tradeable: detail.tradeable,
    winningOutcomeId: detail.winningOutcomeId,
    disputed: rules.disputed || undefined,
    sport: sportHeader(detail),
    category: detail.category ?? 'Markets',
    title: detail.question,
    volume: `Vol ${volume}`,
    statements: rows.slice(0, DRAWN_LINES).map(statementOf),
    outcomes: rows.map((row) => outcomeOf(row, rows)),
    facts: [
      { label: 'Total volume', value: volume },
      { label: 'Resolves', value: resolves },
      ...(source ? [{ label: 'Source', value: source }] : []),
    ],
    rules: {
      facts: [
        { label: 'Volume', value: volume, icon: FACT_ICONS.volume },
        { label: 'Resolves', value: resolves, icon: FACT_ICONS.resolves },
      ],
      paragraphs: [...(rules.disputed ? [DISPUTED] : []), rules.text || NO_RULES],
      source,
    },
    related: relatedOtherThanThisGame(gameKey, detail.related).map(relatedCard),
  };
}

/** As the page shows it: with the sides that the server tells, in the colours that they have on cards. */
export function pageViewOf(detail: MarketDetail): MarketPageView {
  // The second pass needs the paints by original index, so it takes the outcomes in the same order
  // as `rowsOf` did. With Lakers at 0.4 and Celtics at 0.6, the green and red of the sides give
  // way to the red and blue of the cards.
  const view = liveToMarket(detail);
  const paints = marketPaints(detail, outcomesInOrder(detail));
  return {
    ...view,
    outcomes: view.outcomes.map((row) => (row.buySide ? { ...row, buySide: sideOfRow(row) } : row)),
    statements: view.statements.map((statement) => {
      // A statement without an index looks up -1, finds no paint and keeps the look it had.
      const paint = paints[statement.outcomeIndex ?? -1];
      return paint ? { ...statement, ...lookOf(paint) } : statement;
    }),
  };
}
