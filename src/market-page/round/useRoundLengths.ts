/*
 * Leads the page from a coin's round to the one of another length that runs now. A choice first
 * stores what the page already knows, then opens the target at once if its id and prices are at
 * hand; if not, it looks up the id, gives the prices a short head start and opens it. One abort
 * controller marks the search under way, and losing focus cancels it.
 */
import { router } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { createBoundedCache } from '../../lib/boundedCache';
import { seedMarket } from '../../markets/seeds';
import { showDialog } from '../../platform/dialogs';
import type { CryptoBucketWindow } from '../../rounds/cryptoBucket';
import { ROUND_LENGTH_LABEL, ROUND_LENGTHS, type RoundLength } from '../../rounds/roundLengths';
import { isFiveMinuteCoin, roundWindow } from '../../rounds/roundRules';
import { useRoundScope } from '../../rounds/useUpDownRound';
import { preloadCryptoBucket, retainedCryptoBucket } from '../../rounds/watchBucket';
import { getMarketBySlug } from '../../server/endpoints/markets';
import { serverNow } from '../../server/serverClock';
import { useLatest } from '../../ui/useLatest';
import { useChart } from '../chart/chart';
import { usePage } from '../page';
import type { RoundLengths } from './RoundLengthSwitch';

const LONGEST_PRELOAD_MS = 800;

/** The markets of rounds by their slugs. */
export const roundIdMemory = createBoundedCache<string, string>({ max: 24, byWriting: true });
export const rememberRoundId = roundIdMemory.set;

/**
 * Asks the server only for a slug that isn't remembered. A failed request stores nothing and is
 * left to the caller.
 */
async function findRound(slug: string, signal: AbortSignal): Promise<string> {
  const known = roundIdMemory.get(slug);
  if (known) return known;
  const { conditionId, market } = await getMarketBySlug(slug, signal);
  rememberRoundId(slug, conditionId);
  seedMarket(market);
  return conditionId;
}

/**
 * Resolves and never rejects, so in a race it can only end the waiting.
 */
const atMost = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** The way from a coin's round to those of other lengths that run now. */
export function useRoundLengths(): RoundLengths {
  const { id, view, detail, marketClass, focused } = usePage();
  const { mode } = useChart();
  const { coin, roundLength, window } = marketClass;
  const scope = useRoundScope();
  const [pending, setPending] = useState<RoundLength | null>(null);
  // A ref beside the state, because it is set at once: a second choice made before the next render
  // is already refused.
  const underWay = useRef<AbortController>(null);
  useEffect(() => {
    if (!focused) return;
    // Runs on loss of focus and on unmount, so that a late answer can't move a page the user has
    // left.
    return () => {
      underWay.current?.abort();
      underWay.current = null;
      setPending(null);
    };
  }, [focused]);

  async function select(length: RoundLength): Promise<void> {
    // A market without a window counts as running.
    const isRunning = !window || serverNow() < window.endMs;
    // The page's own length can be chosen once its round has ended, and then leads to the round
    // that runs now.
    if (underWay.current || !isFiveMinuteCoin(coin) || (length === roundLength && isRunning))
      return;
    // The way back to this round then needs no request for its id.
    if (view.slug) rememberRoundId(view.slug.toLowerCase(), id);
    seedMarket(detail);
    // What is left besides the slug is the round's time, which completes the bucket's window
    // below.
    const { slug, ...time } = roundWindow(coin, length, serverNow());
    const bucketOf = (conditionId: string): CryptoBucketWindow => ({
      conditionId,
      symbol: coin,
      variant: length,
      ...time,
    });
    // The route stays and gets a new id; the chart mode goes along.
    const open = (conditionId: string) => router.setParams({ id: conditionId, chart: mode });
    const known = roundIdMemory.get(slug);
    // An id alone isn't enough to skip the wait; its prices must be retained too.
    if (known && retainedCryptoBucket(bucketOf(known), scope)) return open(known);

    const reading = new AbortController();
    const { signal } = reading;
    underWay.current = reading;
    setPending(length);
    try {
      const found = await findRound(slug, signal);
      // Caught here, so that failing prices don't keep the round from opening, nor reject unheard
      // after the race is over.
      const preload = preloadCryptoBucket(bucketOf(found), scope, signal).catch(() => undefined);
      // With its prices at hand the page draws at once, but nobody waits long for that.
      await Promise.race([preload, atMost(LONGEST_PRELOAD_MS)]);
      if (!signal.aborted) open(found);
    } catch {
      // A cancelled search ends without a dialog.
      if (signal.aborted) return;
      showDialog({
        title: 'Round unavailable',
        message: "That round isn't available right now. Try again in a moment.",
      });
    } finally {
      // After a cancellation another search may own the ref, and its pending mark must not be
      // cleared by this one.
      if (underWay.current === reading) {
        underWay.current = null;
        setPending(null);
      }
    }
  }
  // Keeps onSelect the same function while it calls the newest select, so the memo below isn't
  // renewed at each render.
  const latest = useLatest(select);
  const onSelect = useCallback((length: RoundLength) => void latest.current(length), [latest]);

  return useMemo(
    () => ({
      options: ROUND_LENGTHS.map((length) => ({
        length,
        label: ROUND_LENGTH_LABEL[length].pill,
        selected: length === (pending ?? roundLength),
        pending: length === pending,
      })),
      onSelect,
    }),
    [pending, roundLength, onSelect],
  );
}
