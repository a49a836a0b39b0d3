/*
 * Keeps what a person has chosen to see on a market's chart, together with the histories read for
 * it, and hands both to the components inside the provider. The provider works out from the page
 * and the choices which targets and range are wanted, and useReplies turns each want into a read
 * that is followed while the page has focus. Choices and replies travel in two contexts, so a
 * component that uses only the choices isn't redrawn by every read that begins or ends.
 */
import { useLocalSearchParams } from 'expo-router';
import {
  type Context,
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { getMarketHistory } from '../../server/history';
import { marketDiagnostic } from '../../server/marketDiagnostic';
import { useSignedIn } from '../../session/signedIn';
import { useShown } from '../../ui/useShown';
import type { Range } from '../hero/heroTables';
import { roundThemeOf } from '../marketClass';
import { marketResolution } from '../marketResolution';
import { usePage } from '../page';
import { fetchPriceHistory } from '../round/cryptoMarket';
import { type ChartReads, type ChartReadsState, createChartReads } from './chartReads';

export type ChartMode = 'Odds' | 'Price';

type Wanted = { conditionId: string; range: string; targets: readonly string[] };
/**
 * Infers the reply type from the reader itself, so the exported states keep up with what the
 * loaders return.
 */
type Value<Reads> = Reads extends ChartReads<Wanted, infer V> ? V : never;

/**
 * The last report sent, shared by all charts. Only a repeat straight after it is held back: the
 * reports A, A, B, A are sent as A, B, A.
 */
let lastHistoryLine = '';

const chances = createChartReads({
  load: getMarketHistory,
  // The status, times and values are matched to the targets by place. A target without a value is
  // reported with zero points.
  report({ conditionId, range, targets }: Wanted, { status, observedAtMs, values }) {
    const series = targets.map((target, at) => ({
      conditionId: target,
      status: status[at],
      observedAtMs: observedAtMs[at],
      observedAtSource: values[at]?.observedAtSource,
      pointCount: values[at]?.points.length ?? 0,
    }));
    const line = JSON.stringify([conditionId, range, series]);
    if (line === lastHistoryLine) return;
    lastHistoryLine = line;
    marketDiagnostic('history.state', { conditionId, range, series });
  },
});

const coinPrices = createChartReads({
  load: fetchPriceHistory,
  // Speaks up only when the price is unavailable or stale. A coin's read has a single target,
  // hence the first place in each list.
  report({ conditionId, range }: Wanted, { status, observedAtMs, values, unavailable }) {
    if (!unavailable && status[0] !== 'stale') return;
    const [value] = values;
    const series = {
      conditionId,
      status: status[0],
      observedAtMs: observedAtMs[0],
      pointCount: value?.points.length ?? 0,
    };
    marketDiagnostic('price-history.state', { conditionId, range, series: [series] });
  },
});

export type Chances = ChartReadsState<Value<typeof chances>>;
export type CoinPrices = ChartReadsState<Value<typeof coinPrices>>;

type Chart = {
  range: Range;
  onRange: (range: Range) => void;
  mode: ChartMode;
  onMode: (mode: ChartMode) => void;
  /** By the record, which phones read at times of their own: a live result reaches all at once. */
  isOver: boolean;
};

type ChartReplies = {
  /** The markets whose chances are drawn: the leading rungs, or the page's own. */
  targets: readonly string[];
  /** In the order of the targets. */
  chances: Chances | null;
  /** Only while a coin's price is looked at. */
  coinPrices: CoinPrices | null;
};

const ChartContext = createContext<Chart | null>(null);
const RepliesContext = createContext<ChartReplies | null>(null);

/**
 * The contexts start as null, so a component used outside the provider fails here at once with a
 * clear message.
 */
function useOnPage<T>(context: Context<T | null>): T {
  const value = useContext(context);
  if (!value) throw new Error('A chart belongs on a market’s page.');
  return value;
}

/** What the person has chosen to see. */
export const useChart = () => useOnPage(ChartContext);
/** What has been read for it; this changes with every read that begins or ends. */
export const useChartReplies = () => useOnPage(RepliesContext);

/**
 * Stands in for a read when nothing is wanted, so that the hooks below run in the same order
 * either way.
 */
const NOTHING = { state: () => null, subscribe: () => () => {}, follow: () => () => {} };

/**
 * The want is a new object at every draw, so its JSON decides whether the read stays the same.
 * Another range, target or session version gives another read, and the effect stops following the
 * old one before it follows the new. Without focus nothing is followed, but the held state can
 * still be shown.
 */
function useReplies<Reply extends { points: readonly unknown[]; observedAtMs: number }>(
  reads: ChartReads<Wanted, Reply>,
  wanted: Wanted | null,
): ChartReadsState<Reply> | null {
  const { focused } = usePage();
  const { version } = useSignedIn();
  const key = JSON.stringify(wanted);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for what is wanted.
  const held = useMemo(() => (wanted ? reads.of(version, wanted) : NOTHING), [reads, version, key]);
  useEffect(() => (focused ? held.follow() : undefined), [held, focused]);
  return useShown<ChartReadsState<Reply> | null>(held.subscribe, held.state);
}

/** What the page's chart shows, and the reads behind it; its notices stand outside the hero. */
export function ChartProvider({ children }: { children: ReactNode }) {
  const { conditionId, view, marketClass } = usePage();
  const { chart: asked } = useLocalSearchParams<{ chart?: string }>();
  const [range, onRange] = useState<Range>('1W');
  const isOver = useMemo(() => marketResolution(view).status === 'resolved', [view]);
  // The route's parameter counts only at the first draw, and only if it is exactly one of the two
  // modes. Null means that nothing has been chosen yet.
  const [chosen, onMode] = useState<ChartMode | null>(
    asked === 'Odds' || asked === 'Price' ? asked : null,
  );
  // Until a mode is chosen, it follows the class of the market and changes along with it.
  const mode = chosen ?? (roundThemeOf(marketClass) ? 'Price' : 'Odds');
  const { coin, upOrDown, coinMarket } = marketClass;

  // A statement without a market of its own gives an empty list, which flatMap drops.
  const ladderIds = view.statements.flatMap((statement) => statement.conditionId ?? []);
  const ownIds = conditionId ? [conditionId] : [];
  // Sorting gives the same rungs in another order the same string, so the list of targets keeps
  // its identity: 0xB and 0xA become "0xa,0xb".
  const targetsKey = (ladderIds.length > 0 ? ladderIds : ownIds).sort().join().toLowerCase();
  // Splitting an empty string gives one empty entry, which the filter removes, so no ids means no
  // targets.
  const targets = useMemo(() => targetsKey.split(',').filter(Boolean), [targetsKey]);
  const serverRange = range.toUpperCase();
  // An upOrDown market is read as LIVE whatever range is chosen.
  const chancesNow = useReplies(
    chances,
    conditionId ? { conditionId, targets, range: upOrDown ? 'LIVE' : serverRange } : null,
  );
  // Leaving the Price mode makes this false, and the coin's read gives way to null.
  const showsCoin = coinMarket && !upOrDown && mode === 'Price';
  const coinPricesNow = useReplies(
    coinPrices,
    conditionId && showsCoin && coin ? { conditionId, targets: [coin], range: serverRange } : null,
  );
  // A finished read draws the provider again, but this value stays the same object. The setters
  // never change, so they needn't be listed.
  const chart = useMemo(() => ({ range, onRange, mode, onMode, isOver }), [range, mode, isOver]);
  const replies = useMemo(
    () => ({ targets, chances: chancesNow, coinPrices: coinPricesNow }),
    [targets, chancesNow, coinPricesNow],
  );
  return (
    <ChartContext value={chart}>
      <RepliesContext value={replies}>{children}</RepliesContext>
    </ChartContext>
  );
}
