/*
 * Watches the coin's prices over the market's window while the page is focused, and reports them
 * with the state of reading. The bucket and the activity arrive through separate callbacks of one
 * watch; hasPrices links them, so that loading means a read without prices yet. A change of
 * window, focus, scope or poll interval ends the watch and starts another.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { sameValue } from '../../lib/sameValue';
import { chance } from '../../platform/chance';
import type { BucketVariant, CryptoBucket, CryptoBucketWindow } from '../../rounds/cryptoBucket';
import { useRoundScope } from '../../rounds/useUpDownRound';
import { retainedCryptoBucket, watchCryptoBucket } from '../../rounds/watchBucket';
import type { ChartRateLimit } from '../../server/chartRateLimit';
import { HISTORY_SLOW_AFTER_MS } from '../../server/watchAnalytics';
import { type ChartFeedback, rateLimitFeedback, retainedChartRateLimit } from '../chart/chartReads';
import { type MarketClass, roundThemeOf } from '../marketClass';
import { usePage } from '../page';

const HOUR = 3_600_000;
const ROUND_POLL_MS = 2_000;

type Activity = {
  /** The first prices are on their way. */
  loading: boolean;
  /**
   * Stays true once a read has ended, also while later ones run.
   */
  loaded: boolean;
  slow: boolean;
  feedback: ChartFeedback | null;
};

export type RoundPrices = Activity & { bucket: CryptoBucket | null };

const IDLE: Activity = { loading: false, loaded: false, slow: false, feedback: null };

function variantOf({ window, roundLength }: MarketClass): BucketVariant | null {
  // Without a round length, only a window of exactly one hour has a variant; others give null and
  // are not watched.
  return roundLength ?? (window && window.endMs - window.startMs === HOUR ? '1h' : null);
}

/** The coin's price over the time that the page's up-or-down market is about. */
export function useRoundPrices(): RoundPrices {
  const { conditionId, focused, marketClass } = usePage();
  const scope = useRoundScope();
  const { coin: symbol, window: time } = marketClass;
  const variant = variantOf(marketClass);
  // Taken out as numbers, so that a new window object with the same times doesn't restart the
  // watch.
  const { startMs, endMs } = time ?? {};
  const window = useMemo(
    (): CryptoBucketWindow | null =>
      conditionId && symbol && variant && startMs && endMs
        ? { conditionId, symbol, variant, startMs, endMs }
        : null,
    [conditionId, symbol, variant, startMs, endMs],
  );
  const pollIntervalMs = roundThemeOf(marketClass) ? ROUND_POLL_MS : undefined;
  // Retained prices are there at the first render, before the effect runs.
  const [bucket, setBucket] = useState(() => window && retainedCryptoBucket(window, scope));
  const [activity, setActivity] = useState(IDLE);
  // A ref, so that a rate limit outlives one watch and is handed to the next without causing a
  // render.
  const lastLimit = useRef<ChartRateLimit>(null);

  useEffect(() => {
    if (!window || !focused) return;
    const scopeKey = JSON.stringify([window, scope]);
    // Belongs to this watch alone: a new one begins without prices, even if an older bucket is
    // still shown.
    let hasPrices = false;
    return watchCryptoBucket({
      window,
      cacheScope: scope,
      pollIntervalMs,
      slowAfterMs: HISTORY_SLOW_AFTER_MS,
      initialRateLimit: lastLimit.current,
      chance,
      onChange(next) {
        // Set outside React's state, so that onActivity reads it without waiting for a render.
        hasPrices = next.points.length > 0;
        setBucket(next);
      },
      onActivity(retrieving, slow, limit) {
        // A report without a limit doesn't simply erase the last one; retainedChartRateLimit
        // decides what is left of it.
        lastLimit.current = limit ?? retainedChartRateLimit(lastLimit.current);
        setActivity((was) => {
          const next = {
            loading: retrieving && !hasPrices,
            loaded: was.loaded || !retrieving,
            slow,
            feedback: rateLimitFeedback(was.feedback, scopeKey, [limit], retrieving),
          };
          // Returning the old object spares a render when a poll changes nothing.
          return sameValue(was, next) ? was : next;
        });
      },
    });
  }, [window, focused, scope, pollIntervalMs]);
  return { ...activity, bucket };
}
