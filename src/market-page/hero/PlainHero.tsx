/*
 * Connects the page's data to `MarketHero` for plain markets. Static facts are read from the page
 * once per render, while percents, the coin's price and the charts are passed as small components
 * that subscribe by themselves, so a new price does not render the whole hero. A coin market also
 * gets the two modes, and the chosen one decides whether the odds or the coin's own price is
 * drawn.
 */
import { memo, useMemo } from 'react';
import { displayPrice } from '../../money/format';
import { type ChartMode, useChart, useChartReplies } from '../chart/chart';
import { sidesOf } from '../chart/chartLines';
import { HeroChart, type HeroChartProps } from '../chart/HeroChart';
import { useChartActivity, useOddsChart } from '../chart/useOddsChart';
import { useHolders } from '../holders/holders';
import { coinKeyOf, priceDigits } from '../marketClass';
import { statusLabel } from '../marketResolution';
import { type HeroFrame, usePage } from '../page';
import { useLiveView } from '../pageLive';
import { chartedTarget, spotChangeDisplay, targetLabel } from '../round/cryptoMarket';
import { useSpot } from '../round/useSpot';
import { HeroPriceLine } from './HeroPriceLine';
import { MarketHero } from './MarketHero';

const MODES: readonly ChartMode[] = ['Odds', 'Price'];

/** The top of every page that is neither a game's nor an up-or-down market's. */
export const PlainHero = memo(function PlainHero(frame: HeroFrame) {
  // `frame` is spread first, so the props named after it win. Holders are held back for a coin
  // market, and without `modes` the controls show their plain heading.
  const { view, marketClass, resolution } = usePage();
  const { coinMarket } = marketClass;
  const { range, onRange, mode, onMode } = useChart();
  const { traders } = useHolders();
  return (
    <MarketHero
      {...frame}
      category={view.category}
      title={view.title}
      volume={view.volume}
      venues={view.venues}
      thumb={view.thumb}
      statusLabel={statusLabel(view, resolution)}
      statements={view.statements.map((statement, place) => ({
        ...statement,
        percent: <LivePercent place={place} />,
      }))}
      priceLine={<CoinPriceLine />}
      traders={coinMarket ? undefined : traders}
      range={range}
      onRange={onRange}
      {...(coinMarket ? { modes: MODES, mode, onMode } : null)}
      ownChart={coinMarket && mode === 'Price' ? <CoinChart /> : <OddsChart />}
    />
  );
});

/**
 * The live statement is found by its place, so the live view must keep the order of
 * `view.statements`. A place with no statement gives undefined and an empty percent.
 */
const LivePercent = ({ place }: { place: number }) =>
  useLiveView(({ statements }) => statements[place]?.percent);

/**
 * Subscribes here and not in the hero, so a new spot price renders this line alone.
 */
function CoinPriceLine() {
  const { conditionId, view, marketClass } = usePage();
  const live = useSpot(
    (spot) =>
      spot && {
        value: displayPrice(spot.usd, 2),
        ...spotChangeDisplay(spot),
      },
  );
  // Used until a spot price exists. A coin market with a condition id says that the price is
  // unavailable instead of showing the one in the view; other markets show the view's price, or no
  // line if there is none.
  const unread = marketClass.coin && conditionId ? { value: 'Price unavailable' } : view.price;
  const price = live ?? unread;
  return price ? <HeroPriceLine price={price} /> : null;
}

/**
 * Both charts take scope, range and mode from here, so they identify the page in the same way.
 * Lower case makes ids that differ only in case share one scope.
 */
function useScope(): Pick<HeroChartProps, 'chartScope'> & { range: string; mode: string } {
  const { range, mode } = useChart();
  return { chartScope: usePage().id.toLowerCase(), range, mode };
}

function OddsChart() {
  const { series, ...odds } = useOddsChart();
  const { view } = usePage();
  // What a finger reads tells the sides by their colours alone: they stand as they do above the chart.
  const isTurned = sidesOf(view).second === view.statements[0];
  // The array is copied first because `reverse` works in place and would alter the series held by
  // the hook. If the second side is listed first, lines [first, second] become [second, first].
  // The memo keeps the same array until its input changes.
  const drawn = useMemo(
    () => (isTurned ? series && [...series].reverse() : series),
    [isTurned, series],
  );
  return <HeroChart isRound={false} {...useScope()} {...odds} series={drawn} />;
}

/** The coin's price over time, with the level that the market is about. */
function CoinChart() {
  const { id, view, marketClass } = usePage();
  const { coinPrices } = useChartReplies();
  const history = coinPrices?.values[0];
  // While a request runs, the message stays at "No underlying price history in this range yet", so
  // a failed reply is not reported as final during a retry.
  const isBusy = coinPrices?.pending || coinPrices?.refreshing;
  const activity = useChartActivity(
    coinPrices,
    coinPrices?.unavailable && !isBusy
      ? 'Underlying price history unavailable'
      : 'No underlying price history in this range yet',
  );
  // The dollar price travels in the `pct` field that chart points use, and `chartValueMode` marks
  // it as a price: 64000 there means $64,000, not a percent. Without history the series is still
  // present but has no points, and the domain is left undefined. A title that yields no target
  // gives no reference line.
  const drawn = useMemo((): HeroChartProps => {
    const key = coinKeyOf(id, marketClass);
    const points = history?.points.map(({ atMs, usd }) => ({ atMs, pct: usd })) ?? [];
    const target = chartedTarget(view.title);
    return {
      series: [{ id: key.id, name: key.label, color: key.color, points }],
      domain: history ? { startMs: history.startMs, endMs: history.endMs } : undefined,
      chartValueMode: 'price',
      chartPriceDigits: priceDigits(marketClass),
      chartRefLine: target ? { value: target, label: targetLabel(target) } : undefined,
      chartKey: [key],
    };
  }, [id, view.title, marketClass, history]);
  return <HeroChart isRound={false} {...useScope()} {...drawn} {...activity} />;
}
