/*
 * Gathers what the market page shows into one record. The view comes first: a seed from a list
 * fills in until the server's record arrives, and rows keep the order they opened with. The page
 * hook then adds the game, the viewer's holdings, the resolution and the ids to follow live.
 * Steady records and memoised fields keep the result the same object until a field really changes,
 * so readers of the page are not redrawn for nothing.
 */
import { router } from 'expo-router';
import { useCallback, useMemo, useReducer, useRef, useState } from 'react';
import { isConditionId } from '../lib/conditionId';
import { own } from '../lib/record';
import { boundedLiveConditionIds } from '../live/ids';
import { useMarketResults } from '../live/marketResults';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { marketSeedDetail } from '../markets/seeds';
import type { ActionDialogModel } from '../ui/ActionDialog';
import { marketClassOf } from './marketClass';
import { asSplit, marketResolution } from './marketResolution';
import type { Page } from './page';
import { createPageLive } from './pageLiveStore';
import { FIRST_ROWS, type MarketPageOutcome, type MarketPageView, pageViewOf } from './pageView';
import { useHeldResults } from './positions/heldResults';
import { heldRowsFirst } from './positions/heldSides';
import { useHeldActions } from './positions/useHeldActions';
import { useViewer } from './positions/viewer';
import { useViewerAhead } from './positions/viewerAhead';
import { MARKETS } from './samples';
import { useGame } from './sports/game';
import { boardCardFor } from './sports/sportsTabs';
import { useMarketDetail } from './useMarketDetail';
import { useServerTime } from './useServerTime';
import { useSteadyRecord } from './useSteadyRecord';

const isText = (value: unknown) => typeof value === 'string';
const ONE_OPENING_MS = 800;

/** The rows in their places of before: no news may move another button under a finger. */
function inOrderOf(earlier: MarketPageView | undefined, view: MarketPageView): MarketPageView {
  // Rows that were not there before share the place after the last one, and the stable sort leaves
  // them in the record's order. Opened as A, B and read later as C, B, A, the rows stay A, B, C.
  const places = earlier?.outcomes.map(({ seriesId }) => seriesId) ?? [];
  const placeOf = ({ seriesId }: MarketPageOutcome) => {
    const place = places.indexOf(seriesId);
    return place < 0 ? places.length : place;
  };
  return { ...view, outcomes: [...view.outcomes].sort((a, b) => placeOf(a) - placeOf(b)) };
}

/** The market that the address names, from the first list that knew it to the latest record. */
export function useMarketView(id: string, sample: string) {
  const conditionId = isConditionId(id) ? id : null;
  const reading = useMarketDetail(conditionId);
  const [reloads, countReload] = useReducer((count: number) => count + 1, 0);
  const { value: detail = null, again } = reading;
  const reload = useCallback(() => {
    countReload();
    again();
  }, [again]);
  const [seed] = useState(() => {
    const found = marketSeedDetail(id);
    // A list may leave the outcomes out, and the page would look as if there were none.
    return found && found.outcomes.length > 0 ? found : null;
  });
  const known = detail ?? seed;
  // An address with a condition id waits as undefined until something is known; any other id falls
  // back to the sample of that name.
  const recorded = useMemo(
    () => (known ? pageViewOf(known) : conditionId ? undefined : own(MARKETS, sample)),
    [known, conditionId, sample],
  );
  // The first view there is gets kept, for its row order alone; the values shown come from the
  // latest record. Setting it during render makes React render again at once, before anything is
  // drawn.
  const [opened, setOpened] = useState(recorded);
  if (!opened && recorded) setOpened(recorded);
  const view = useMemo(() => recorded && inOrderOf(opened, recorded), [opened, recorded]);
  const takeAhead = useViewerAhead(conditionId !== null && !view);
  return { id, conditionId, reading, detail, view, reloads, reload, takeAhead };
}

export type ShownMarket = ReturnType<typeof useMarketView> & { view: MarketPageView };

export function useMarketPage(
  { id, conditionId, reading, detail, view: recorded, reloads, takeAhead }: ShownMarket,
  ask: (dialog: ActionDialogModel) => void,
): Page {
  const focused = useLivePriceFocus();
  const [live] = useState(createPageLive);
  const [expanded, toggleExpanded] = useReducer((isExpanded: boolean) => !isExpanded, false);
  const game = useGame(conditionId, recorded.gameKey);
  // Counts further readings of the positions apart from the page's reloads: both make the viewer
  // read again, but the page record carries reloads alone.
  const [rereads, reread] = useReducer((count: number) => count + 1, 0);
  const read = useViewer({
    conditionId,
    detail,
    readAt: reading.readAt,
    game,
    focused,
    reloads: reloads + rereads,
    takeAhead,
  });
  const { holdings } = read;
  const view = useMemo(
    () => ({ ...recorded, outcomes: heldRowsFirst(recorded.outcomes, holdings) }),
    [recorded, holdings],
  );
  // Taken from the recorded view, so a change in holdings does not work it out again.
  const marketClass = useMemo(() => marketClassOf(recorded), [recorded]);
  const markets = [conditionId, ...holdings.map((holding) => holding.conditionId)];
  const results = useMarketResults(markets.filter(isText), focused);
  const oracle = results.get(conditionId?.toLowerCase() ?? '') ?? null;
  // Without a closing time the test is now >= now + 1, which is false. The answer is not passed to
  // marketResolution below; as a dependency it makes that run again once the close has passed.
  const isPastClose = useServerTime((now) => now >= (recorded.closesAtMs ?? now + 1));
  const isSplit = Boolean(boardCardFor(game?.board, conditionId)?.split);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a market ends by the clock as well.
  const resolution = useMemo(() => {
    const told = marketResolution(view, oracle);
    return isSplit ? asSplit(told) : told;
  }, [view, oracle, isSplit, isPastClose]);
  const known = { view, resolution, board: game?.board ?? null, results };
  const viewer = useHeldResults(read, known, { live, focused, reread });
  const followedIds = useFollowedIds({ conditionId, focused, game, view, expanded });

  // Minus infinity lets the first tap through. After that, taps within 800 ms of the last opening
  // are dropped, and the absolute difference keeps a clock set far back from blocking new ones.
  const openedAt = useRef(Number.NEGATIVE_INFINITY);
  const openPost = useCallback((postId: string) => {
    const now = Date.now();
    if (Math.abs(now - openedAt.current) < ONE_OPENING_MS) return;
    openedAt.current = now;
    router.push({ pathname: '/post/[id]', params: { id: postId } });
  }, []);

  // Fields are compared by identity, so a value built anew at each render would make a new page
  // each time. The held actions need the page and are therefore added in a second step.
  const page = useSteadyRecord({
    id,
    conditionId,
    focused,
    detail,
    view,
    marketClass,
    resolution,
    live,
    game,
    viewer,
    followedIds,
    expanded,
    toggleExpanded,
    reloads,
    openPost,
  });
  const held = useHeldActions(page, ask);
  return useSteadyRecord({ ...page, held });
}

/** What is shown first is followed first: there is a most that one screen may follow. */
function useFollowedIds({
  conditionId,
  focused,
  game,
  view: { statements, outcomes },
  expanded,
}: Pick<Page, 'conditionId' | 'focused' | 'game' | 'view' | 'expanded'>): readonly string[] {
  const wanted = [
    conditionId,
    ...statements.map((statement) => statement.conditionId),
    ...outcomes.slice(0, expanded ? undefined : FIRST_ROWS).map((row) => row.id),
    ...(game?.followedIds ?? []),
  ].filter(isText);
  // The ids are joined into text so that equal lists give the same key, and with it the same
  // array. A page out of focus, or one without a condition id, follows nothing.
  const key = conditionId && focused ? boundedLiveConditionIds(wanted).join() : '';
  return useMemo(() => (key ? key.split(',') : []), [key]);
}
