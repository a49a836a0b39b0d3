/*
 * Turns a market page's statements and price histories into the series that a chart draws. Where
 * statements carry a condition id of their own, each of those becomes a line; otherwise the market
 * gets its own line and, if it has two sides, a second one mirrored from it. A history passes
 * through the step that may end it at the shown price, and then through the mirroring. Both steps
 * remember their result by the identity of the list they were given, so unchanged input yields the
 * same arrays.
 */
import type { ChartSeries, PricePoint } from '../../charts/types';
import { sameText } from '../../lib/sameText';
import type { HeroStatement } from '../../markets/types';
import { colors } from '../../ui/theme';
import type { MarketPageView } from '../pageView';

const RUNG_COLORS = [colors.blue400, colors.red400, colors.textMid];
/**
 * One shared list, so that a market without a history keeps the same identity from call to call,
 * and so does its mirror.
 */
const NO_POINTS: PricePoint[] = [];

/** The number of a percent text: "<0.01%" counts as 0.01. */
export function shownPct(text: string | undefined): number | undefined {
  // The whole text has to match: "62.5%" gives 62.5 and ">99%" gives 99, while a text with a
  // thousands comma or no percent sign gives undefined.
  const [, digits] = /^[<>]?(\d+(?:\.\d+)?)%$/.exec(text ?? '') ?? [];
  return digits === undefined ? undefined : Number(digits);
}

/**
 * Rounding to a tenth keeps floating point residue out of the mirrored values: 33.3 becomes 66.7.
 */
const opposite = (pct: number) => Math.round((100 - pct) * 10) / 10;

const mirrors = new WeakMap<readonly PricePoint[], PricePoint[]>();

/** The other side's history. The same list again for the same list: charts tell them by identity. */
export function mirrored(points: PricePoint[]): PricePoint[] {
  const known = mirrors.get(points);
  if (known) return known;
  const mirror = points.map(({ atMs, pct }) => ({ atMs, pct: opposite(pct) }));
  mirrors.set(points, mirror);
  return mirror;
}

const livelyEnds = new WeakMap<readonly PricePoint[], PricePoint[]>();

/** A history that the price beside it has left behind ends at that price; else it stays the same list. */
function endingAt(points: PricePoint[], pct: number | undefined, atMs: number): PricePoint[] {
  const last = points.at(-1);
  // A gap below one point leaves the history alone: one that ends at 40 stays as it is for a price
  // of 40.6, and gets a new end for 41. An empty history gets no end either.
  if (!last || pct === undefined || Math.abs(last.pct - pct) < 1) return points;
  const known = livelyEnds.get(points);
  const end = known?.at(-1);
  if (known && end?.pct === pct && end.atMs === atMs) return known;
  // Points from that time on are dropped, so the price is the last point and the times stay in
  // order.
  const drawn = [...points.filter((point) => point.atMs < atMs), { atMs, pct }];
  livelyEnds.set(points, drawn);
  return drawn;
}

/** The two sides of a market that has two. */
export function sidesOf({
  kind,
  statements,
  outcomes,
}: Pick<MarketPageView, 'kind' | 'statements' | 'outcomes'>): {
  first?: HeroStatement;
  second?: HeroStatement;
} {
  // A name counts only if exactly one statement bears it; with two matches neither is taken.
  const only = (names: readonly string[]) => {
    const named = statements.filter(({ label }) => names.some((name) => sameText(name, label)));
    return named.length === 1 ? named[0] : undefined;
  };
  const at = (place: number) => statements.find(({ outcomeIndex }) => outcomeIndex === place);
  const no = only(['no', 'down']);
  const first = at(0) ?? only(['yes', 'up']);
  // A place among the outcomes goes before a label. A sport market with three outcomes falls
  // through to the last line and gets one side, since no single opposite exists there.
  if (kind === 'binary' || no) return { first, second: at(1) ?? no };
  return { first, second: kind === 'sport' && outcomes.length === 2 ? at(1) : undefined };
}

type Lines = {
  conditionId: string;
  /** The history of a market, or nothing yet. */
  pointsOf: (conditionId: string) => PricePoint[] | undefined;
  isAwaited: (conditionId: string) => boolean;
  /** When the shown prices are of; left out once they tell no more than the histories do. */
  pricedAtMs?: number;
};

export function chartLines(
  view: Pick<MarketPageView, 'kind' | 'statements' | 'outcomes'>,
  { conditionId, pointsOf, isAwaited, pricedAtMs }: Lines,
): ChartSeries[] {
  const ownId = conditionId.toLowerCase();
  const drawnOf = (id: string, percent: string | undefined) => {
    const points = pointsOf(id) ?? NO_POINTS;
    return pricedAtMs === undefined ? points : endingAt(points, shownPct(percent), pricedAtMs);
  };
  // Ids are put in lower case here and for the own market, so the lookups passed in are asked with
  // lower-case ids.
  const rungs = view.statements.flatMap(({ conditionId: id, ...rung }) =>
    id ? [{ ...rung, id: id.toLowerCase() }] : [],
  );
  if (rungs.length > 0) {
    // The rank counts the statements that are left after the filter; from the fourth on, one
    // without a colour gets the muted text colour.
    return rungs.map(({ id, label, color, neutral, percent }, rank) => ({
      id: `${ownId}:${id}`,
      name: label,
      color: color || RUNG_COLORS[rank] || colors.textMid,
      dashed: neutral,
      points: drawnOf(id, percent),
      current: shownPct(percent),
      standIn: isAwaited(id) ? shownPct(percent) : undefined,
    }));
  }

  const { first, second } = sidesOf(view);
  const points = drawnOf(ownId, first?.percent);
  const awaited = isAwaited(ownId);
  const firstPct = shownPct(first?.percent);
  const secondPct = firstPct === undefined ? shownPct(second?.percent) : opposite(firstPct);
  const own: ChartSeries = {
    id: first?.id ?? `${ownId}:0`,
    name: first?.label,
    color: first?.color ?? colors.blue400,
    dashed: first?.neutral,
    points,
    standIn: awaited ? firstPct : undefined,
  };
  if (!second) return [own];
  return [
    own,
    {
      id: second.id ?? `${ownId}:1`,
      color: second.color,
      dashed: second.neutral,
      points: mirrored(points),
      standIn: awaited ? secondPct : undefined,
    },
  ];
}
