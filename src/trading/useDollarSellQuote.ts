import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { onAppActive } from '../platform/appState';
import { getBuyQuote } from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import { useLatest } from '../ui/useLatest';
import { createSellQuote, type DollarSellQuote } from './sellQuoteStore';
import type { SellMode, SellWish } from './sellSizing';

/** A quote for a sale in dollars, or of a part of what is held. Another scope begins from nothing. */
export function useDollarSellQuote(
  selection: SellWish['selection'],
  scope: string,
  heldShares: number | string | null,
  amountUsd: string,
  mode: SellMode,
  paused = false,
): DollarSellQuote & { refresh: (known?: { held?: number | string }) => void } {
  const wish = { selection, heldShares, amountUsd, mode };
  const latest = useLatest(wish);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the scope tells when the holding is another one
  const store = useMemo(
    () => createSellQuote(wish, { fetchQuote: getBuyQuote, now: serverNow }),
    [scope],
  );
  // Before the store opens, which asks at once.
  useEffect(() => store.pause(paused), [store, paused]);
  useEffect(() => {
    const close = store.open();
    const stopListening = onAppActive((active) => {
      if (active) store.renew();
    });
    return () => {
      stopListening();
      close();
    };
  }, [store]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever else changed belongs to the same wish
  useEffect(() => store.wishFor(latest.current), [store, heldShares, amountUsd, mode]);
  useSyncExternalStore(store.subscribe, store.snapshot, store.snapshot);

  return { ...store.view(), refresh: store.restart };
}
