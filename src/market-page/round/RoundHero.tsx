/*
 * Draws the hero of an up-or-down market in one of two ways: with a coin's own theme, or plain.
 * The round's prices are read once at the top and handed to either one. Both pass them through a
 * shared hook that makes the common props of MarketHero, among them the chart data of the chosen
 * mode. Each hero sets its own props after the shared ones, which is how the themed one replaces
 * the title and the picture.
 */
import { useMemo } from 'react';
import type { FiveMinuteTheme } from '../../markets/coins';
import { ROUND_LENGTH_LABEL } from '../../rounds/roundLengths';
import { usd } from '../../rounds/usd';
import { murnAssets } from '../../ui/murnAssets';
import { type ChartMode, useChart } from '../chart/chart';
import { MarketHero, type MarketHeroProps } from '../hero/MarketHero';
import { roundThemeOf } from '../marketClass';
import { statusLabel } from '../marketResolution';
import { type HeroFrame, usePage } from '../page';
import { useLive, useLiveView } from '../pageLive';
import { useServerTime } from '../useServerTime';
import { RoundCountdown } from './RoundCountdown';
import { useOddsTape, usePriceTape } from './roundCharts';
import { winChances } from './roundOdds';
import { roundPrice, roundTimes } from './roundPrice';
import { useLiveRound } from './useLiveRound';
import { useRoundLengths } from './useRoundLengths';
import { type RoundPrices, useRoundPrices } from './useRoundPrices';

const ROUND_MODES: readonly ChartMode[] = ['Price', 'Odds'];
/**
 * The same two modes as above, in the opposite order.
 */
const HOUR_MODES: readonly ChartMode[] = ['Odds', 'Price'];

/** The top of an up-or-down market's page. */
export function RoundHero(frame: HeroFrame) {
  const { marketClass } = usePage();
  // Read before the choice below, so the hook runs in the same place whichever hero is drawn.
  const prices = useRoundPrices();
  const theme = roundThemeOf(marketClass);
  return theme ? (
    <CoinRoundHero frame={frame} prices={prices} theme={theme} />
  ) : (
    <HourHero frame={frame} prices={prices} />
  );
}

type Props = { frame: HeroFrame; prices: RoundPrices };

/** What all up-or-down markets show in the same way. */
function useUpOrDown({
  bucket,
  loaded,
  ...activity
}: RoundPrices): Omit<MarketHeroProps<ChartMode>, 'statements'> {
  const { id, view, marketClass, resolution } = usePage();
  const { mode, onMode } = useChart();
  const theme = roundThemeOf(marketClass);
  // There is always an end to reckon with: that of the window, else the market's closing time,
  // else infinity, which no clock reaches.
  const { startMs, endMs = view.closesAtMs ?? Number.POSITIVE_INFINITY } = marketClass.window ?? {};
  // Gets the server's time along with the end, so the price shown can change with the clock alone,
  // without a new bucket.
  const price = useServerTime((now) => roundPrice({ bucket, endMs, loaded, theme }, now));
  const priceTape = usePriceTape({ bucket, loaded, ...activity });
  // Hooks can't be skipped, so both tapes are asked for in either mode; the flag tells this one
  // whether the odds are on show.
  const oddsTape = useOddsTape(mode === 'Odds');
  // The scope joins the id in lower case with the window's start and end, so a new round of the
  // same market gets a new scope. Without a start the end is null as well, which keeps the
  // fallback end out of it. The tape is spread last, so its fields win over those before it.
  return {
    category: view.category,
    title: view.title,
    volume: view.volume,
    venues: view.venues,
    thumb: view.thumb,
    statusLabel: statusLabel(view, resolution),
    onGoLive: useLiveRound(),
    price,
    mode,
    onMode,
    hideRanges: true,
    chartScope: JSON.stringify([id.toLowerCase(), startMs ?? null, startMs ? endMs : null]),
    ...(mode === 'Price' ? priceTape : oddsTape),
  };
}

/** An hour, or a coin without a look of its own: drawn like any other market. */
function HourHero({ frame, prices }: Props) {
  // Taken from the live view, where the themed hero passes the statements of the page's view.
  const statements = useLiveView((live) => live.statements);
  const shown = useUpOrDown(prices);
  return <MarketHero {...frame} {...shown} statements={statements} modes={HOUR_MODES} />;
}

function CoinRoundHero({ frame, prices, theme }: Props & { theme: FiveMinuteTheme }) {
  const { view, focused, marketClass } = usePage();
  const { coin, window, roundLength } = marketClass;
  const { mode } = useChart();
  // In Price mode this gives undefined whatever the quotes say, so moving odds bring no new value
  // here.
  const chances = useLive((lines) =>
    mode === 'Odds' ? winChances(lines.quotes(view.key)) : undefined,
  );
  const shown = useUpOrDown(prices);
  const roundLengths = useRoundLengths();
  // Kept as the same element while the window is the same, so that a memoised child doesn't see a
  // new prop with each price. The seconds tick inside the element.
  const countdown = useMemo(() => window && <RoundCountdown endMs={window.endMs} />, [window]);
  return (
    <MarketHero
      {...frame}
      {...shown}
      cryptoBinary
      statements={view.statements}
      title={
        window
          ? `${theme.name} Up or Down\n${roundTimes(window.startMs, window.endMs)}`
          : view.title
      }
      thumb={murnAssets[theme.thumb]}
      modes={ROUND_MODES}
      priceToBeat={usd(prices.bucket?.openPrice, theme.digits)}
      countdown={countdown}
      accentColor={coin === 'BTC' ? undefined : theme.line}
      windowLabel={roundLength ? ROUND_LENGTH_LABEL[roundLength].card : undefined}
      roundLengths={roundLengths}
      winChance={chances}
      chartAnimateUpdates
      chartFollowTime
      chartMotionActive={focused}
    />
  );
}
