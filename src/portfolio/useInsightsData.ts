/*
 * Connects the portfolio screen to a loader that belongs to the signed-in identity. Effects tell
 * the loader about focus, moved cash and a returning connection, and its state comes back through
 * `useSyncExternalStore`. Market results are then laid over what was read, and markets they
 * outdate trigger a refresh while the screen is focused.
 */
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { useMarketResults, useReadWhileOutdated } from '../live/marketResults';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { onConnectionBack } from '../server/connection';
import { getLeaderboard, getMe, getProfile } from '../server/endpoints/accounts';
import {
  getAggInsights,
  getAggInsightsBundle,
  getBalanceHistory,
  getLegacyBalance,
  getUserOrders,
} from '../server/endpoints/trading';
import type { InsightsTimeframe } from '../server/records/insights';
import { serverNow } from '../server/serverClock';
import { useSignedIn } from '../session/signedIn';
import {
  LAST_KNOWN_BALANCE_MAX_AGE_MS,
  lastKnownBalance,
  lastKnownBalanceRestored,
  subscribeLastKnownBalance,
} from '../wallet/lastKnownBalance';
import {
  subscribeCashMoved,
  subscribeMoneySettled,
  tradingCashMovedAt,
} from '../wallet/tradingAccount';
import { afterResults, heldMarkets } from './afterResults';
import { createInsightsLoaders } from './insightsLoader';

const { createLoader } = createInsightsLoaders({
  now: serverNow,
  getMe,
  getLegacyBalance,
  getAggInsightsBundle,
  getAggInsights,
  getBalanceHistory,
  getUserOrders,
  getProfile,
  getLeaderboard,
  lastKnownBalance,
  lastKnownBalanceRestored,
  tradingCashMovedAt,
});

const LONGEST_WAIT_MS = LAST_KNOWN_BALANCE_MAX_AGE_MS + 5001;

/** The portfolio of whoever is signed in, read while its screen is focused. */
export function useInsightsData(timeframe: InsightsTimeframe, wantClosed = false) {
  const { identity } = useSignedIn();
  // Another identity gets a loader of its own, and the effects below move over to it.
  const loader = useMemo(() => createLoader(identity), [identity]);

  useEffect(() => loader.wantClosed(wantClosed), [loader, wantClosed]);
  const isFocused = useLivePriceFocus();
  useEffect(() => {
    if (!isFocused) return;
    loader.focus(timeframe);
    // Runs on leaving the screen and also before another timeframe is focused. It is passed
    // without its object, so it must not depend on `this`.
    return loader.blur;
  }, [loader, timeframe, isFocused]);
  useEffect(() => subscribeCashMoved(loader.redraw), [loader]);
  useEffect(() => subscribeMoneySettled(loader.outdate), [loader]);
  useEffect(() => subscribeLastKnownBalance(loader.redraw), [loader]);
  useEffect(() => onConnectionBack(loader.connectionBack), [loader]);

  // `shown` must return the same object while nothing has changed; a new one on each call would
  // make React render without end.
  const shownNow = () => loader.shown(timeframe);
  const {
    data: read,
    loading,
    error,
    changesAt,
  } = useSyncExternalStore(loader.subscribe, shownNow, shownNow);
  useEffect(() => {
    // Without `changesAt` the wait is negative and no timer is set. Otherwise one redraw is due
    // when the shown state changes merely by time passing.
    const wait = (changesAt ?? 0) - serverNow();
    if (wait <= 0 || wait > LONGEST_WAIT_MS) return;
    const timer = setTimeout(loader.redraw, wait);
    return () => clearTimeout(timer);
  }, [loader, changesAt]);

  const { refresh, isCurrent } = loader;
  const markets = useMemo(() => heldMarkets(read), [read]);
  const results = useMarketResults(markets, isFocused);
  const { data, outdated } = useMemo(() => afterResults(read, results), [read, results]);
  // Joined into a string, the same markets compare as equal between renders; an empty string
  // stands for nothing to read.
  useReadWhileOutdated(isFocused ? outdated.join() : '', refresh);
  return { identity, data, loading, error, refresh, isCurrent };
}
