/*
 * Turns a market's prices and odds into props for the hero chart: one hook draws the coin in
 * dollars, the other both sides' chances in percent. They share the time axis from useDomain and
 * the live width from viewMs. The price hook reshapes the bucket it is handed and adds a reference
 * line. The odds hook samples the live quotes into a tape of its own while the page is focused,
 * puts the fetched history in front of the tape's first point, and cuts the result to the domain.
 */
import { useEffect, useMemo, useState } from 'react';
import type { PricePoint } from '../../charts/types';
import { dateText } from '../../lib/dateText';
import { groupedNumber } from '../../money/format';
import { serverNow } from '../../server/serverClock';
import { colors } from '../../ui/theme';
import { useShown } from '../../ui/useShown';
import { useChartReplies } from '../chart/chart';
import { mirrored, sidesOf } from '../chart/chartLines';
import type { HeroChartProps } from '../chart/HeroChart';
import { useChartActivity } from '../chart/useOddsChart';
import {
  assetThemeOf,
  coinKeyOf,
  type MarketClass,
  priceDigits,
  roundThemeOf,
} from '../marketClass';
import { usePage } from '../page';
import { useServerTime } from '../useServerTime';
import { targetLabel } from './cryptoMarket';
import { createOddsTape, ledBy, namedOddsPair, tapeWindow } from './roundOdds';
import { DELAYED_MS } from './roundPrice';
import type { RoundPrices } from './useRoundPrices';

/**
 * With the 2-second poll of useRoundPrices this is about ten reads without a newer price.
 */
const ROUND_STALE_MS = 20_000;
const SAMPLE_MS = 1_000;
/** What is drawn of a market whose time isn't known. */
const USUAL_WINDOW_MS = 300_000;
const SHORTEST_VIEW_MS = 30_000;

/**
 * One shared array, so that memos depending on it don't see a new value at each render.
 */
const NO_POINTS: never[] = [];

/** How much of a round the width of its live chart shows. */
function viewMs({ window }: MarketClass): number {
  if (!window) return USUAL_WINDOW_MS;
  // A tenth of the round, held between 30 seconds and 5 minutes: a 5-minute round shows 30
  // seconds, a 15-minute one 90 seconds, and one of 50 minutes or longer 5 minutes.
  const tenth = Math.round((window.endMs - window.startMs) / 10);
  return Math.min(USUAL_WINDOW_MS, Math.max(SHORTEST_VIEW_MS, tenth));
}

/** The time that the market is about, or else the last minutes. */
function useDomain() {
  const { window } = usePage().marketClass;
  // With a window the end is fixed; without one it is the server's time, and the start moves along
  // 5 minutes behind it.
  const endMs = useServerTime((now) => window?.endMs ?? now);
  const startMs = window?.startMs ?? endMs - USUAL_WINDOW_MS;
  // The object stays the same while both ends do, because the series of useOddsTape are computed
  // anew whenever it changes.
  return useMemo(() => ({ startMs, endMs }), [startMs, endMs]);
}

function sampledLabel({ bucket }: RoundPrices): string | undefined {
  if (!bucket) return undefined;
  const feed = bucket.provider === 'binance' ? 'Binance USDT' : 'Chainlink USD TWAP';
  // An empty bucket has no latest point; the label then stops at "sampled", without a time.
  const latest = bucket.points.at(-1);
  const time = latest && dateText(latest.atMs, '03:05:09 PM');
  return `${feed} · sampled${time ? ` ${time}` : ''}`;
}

/** The coin's price since the round began, and the price that it must beat. */
export function usePriceTape(prices: RoundPrices): HeroChartProps {
  const { id, marketClass } = usePage();
  const { strike, window } = marketClass;
  // Part of the series id, so that the next round of the same coin gets a series of its own.
  const roundEndMs = window?.endMs ?? '';
  const domain = useDomain();
  const theme = assetThemeOf(marketClass);
  const isRound = roundThemeOf(marketClass) !== null;
  const digits = priceDigits(marketClass);
  const { bucket, loading, loaded, slow, feedback } = prices;
  // Outside rounds the next price is read after 20 seconds at the earliest.
  const staleMs = isRound ? ROUND_STALE_MS : DELAYED_MS;
  // When an unfinished bucket has loaded without points, the age below is counted from 0, which
  // makes it stale at once.
  const latestAtMs = bucket?.points.at(-1)?.atMs;
  const stale = useServerTime(
    (now) => loaded && bucket?.completed === false && now - (latestAtMs ?? 0) > staleMs,
  );
  const activity = useChartActivity(
    { pending: loading, refreshing: loading, slow, feedback },
    bucket || window ? 'Waiting for reference prices' : 'Underlying price history unavailable',
  );
  const key = useMemo(() => coinKeyOf(id, marketClass), [id, marketClass]);
  const series = useMemo(
    () => [
      {
        id: `${key.id}:${roundEndMs}`,
        name: key.label,
        color: key.color,
        points: bucket?.points.map(({ atMs, usd }) => ({ atMs, pct: usd })) ?? NO_POINTS,
      },
    ],
    [key, roundEndMs, bucket?.points],
  );
  // The strike comes before the bucket's opening price. A value of 0 draws no line, and a strike
  // of 0 doesn't fall back to the opening price.
  const open = strike ?? bucket?.openPrice;
  const refLine = useMemo(() => {
    if (!open) return undefined;
    if (strike) return { value: open, label: targetLabel(strike) };
    // A round shows the bare number; elsewhere 1234 would read as "Open $" and the grouped number.
    const text = groupedNumber(open, theme?.targetDigits ?? digits);
    return { value: open, label: isRound ? text : `Open $${text}` };
  }, [open, theme, digits, isRound, strike]);
  return {
    ...activity,
    series,
    domain,
    chartValueMode: 'price',
    chartPriceDigits: digits,
    chartStale: stale,
    chartLiveWindowMs: viewMs(marketClass),
    chartRangeLabel: isRound ? undefined : sampledLabel(prices),
    chartRefLine: refLine,
    chartKey: isRound ? undefined : [key],
  };
}

/**
 * Takes the place of the tape's subscribe while the chart is hidden: samples still go into the
 * tape, but this hook isn't told of them. It lives outside the hook to be the same function at
 * each render.
 */
const never = () => () => {};

/** The chances of both sides as they move, over what the server knows of the time before. */
export function useOddsTape(isShown: boolean): HeroChartProps {
  const { id, view, focused, live, marketClass, resolution } = usePage();
  const { chances } = useChartReplies();
  const domain = useDomain();
  // Made once per mount, so the points survive a loss of focus; the time away is a gap in them.
  const [tape] = useState(createOddsTape);
  const { key } = view;
  useEffect(() => {
    if (!focused) return;
    const sample = () => {
      // A look at which one side is missing or named twice adds no point to either line, which
      // keeps both lines at the same times.
      const odds = namedOddsPair(live.lines().quotes(key));
      if (odds) tape.note(serverNow(), odds);
    };
    // The interval first fires after a second, so the first point is taken here.
    sample();
    const timer = setInterval(sample, SAMPLE_MS);
    return () => clearInterval(timer);
  }, [focused, live, key, tape]);
  const lines = useShown(isShown ? tape.subscribe : never, tape.lines);
  // Reduced to a boolean, so that a mere change of price leaves this value as it was.
  const isLive = useShown(live.subscribe, () => namedOddsPair(live.lines().quotes(key)) !== null);

  const isRound = roundThemeOf(marketClass) !== null;
  const history = chances?.values[0]?.points ?? NO_POINTS;
  const series = useMemo(() => {
    const { startMs, endMs } = domain;
    // The last price is drawn on to the present only outside rounds, and only while both quotes
    // are there.
    const drawn = (before: PricePoint[], tape: PricePoint[]) =>
      tapeWindow(ledBy(before, tape), startMs, endMs, isLive && !isRound);
    const { first, second } = sidesOf(view);
    // Sides may come in either order. A first side called "No" or "Down" is the lower one; any
    // other label, or none, counts as up.
    const isUpFirst = !/^(?:no|down)$/i.test(first?.label ?? '');
    const [up, down] = isUpFirst ? [first, second] : [second, first];
    // The history belongs to the view's first side, so the mirrored copy goes to whichever side
    // comes second.
    const [upHistory, downHistory] = isUpFirst
      ? [history, mirrored(history)]
      : [mirrored(history), history];
    return [
      {
        id: up?.id ?? `${id.toLowerCase()}:0`,
        color: isRound ? colors.roundUp : (up?.color ?? colors.blue400),
        points: drawn(upHistory, lines.up),
      },
      {
        id: down?.id ?? `${id.toLowerCase()}:1`,
        color: isRound ? colors.roundDown : (down?.color ?? colors.red400),
        points: drawn(downHistory, lines.down),
      },
    ];
  }, [id, view, history, lines, domain, isRound, isLive]);
  // Once both lines have points, the state of the history read is no longer passed on: the tape
  // alone is enough to draw.
  const isDrawn = series.every(({ points }) => points.length > 0);
  // History is called unavailable only when no read is under way that could still bring it.
  const isBusy = chances?.pending || chances?.refreshing;
  const activity = useChartActivity(
    isDrawn ? null : chances,
    chances?.unavailable && !isBusy ? 'Price history unavailable' : undefined,
  );
  return {
    ...activity,
    series,
    domain,
    chartValueMode: 'percent',
    chartLive: !isRound && resolution.canTrade && isLive,
    chartStale: !isLive,
    chartLiveWindowMs: viewMs(marketClass),
  };
}
