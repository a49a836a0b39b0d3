/*
 * Keeps a buy quote for the selection on a sheet by tying a quote controller to React. The
 * controller is made on mount, reports through setState and is disposed on unmount. Changes of
 * selection, pauses, the app coming back and settled money are passed on to it. Effects run in the
 * order written, so the one that makes the controller has to stay first.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { BuyQuoteState, TradeSelection } from '../money/quote';
import { buyQuoteKey, initialBuyQuoteState, quoteStateAt } from '../money/quoteState';
import { onAppActive } from '../platform/appState';
import { getBuyQuote } from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import { useLatest } from '../ui/useLatest';
import { subscribeMoneySettled } from '../wallet/tradingAccount';
import { createBuyQuoteController, type QuoteInputOptions } from './buyQuoteController';

type Controller = ReturnType<typeof createBuyQuoteController>;

export type BuyQuote = BuyQuoteState & {
  refresh: () => void;
  /** Asks at once, without waiting for more typing. */
  requestNow: (
    selection: TradeSelection,
    handed?: Pick<QuoteInputOptions, 'seed' | 'adopt'>,
  ) => void;
};

export function useBuyQuote(selection: TradeSelection, paused = false): BuyQuote {
  const [state, setState] = useState(() => initialBuyQuoteState(selection));
  const controller = useRef<Controller | null>(null);
  const latest = useLatest(selection);
  const key = buyQuoteKey(selection);

  useEffect(() => {
    const own = createBuyQuoteController({ fetchQuote: getBuyQuote, onChange: setState });
    controller.current = own;
    const stopListening = onAppActive((active) => {
      if (active) own.refresh();
    });
    // What was refused for want of money may be offered by now.
    const stopHearing = subscribeMoneySettled(() =>
      own.setInput(latest.current, { immediate: true }),
    );
    return () => {
      stopListening();
      stopHearing();
      own.dispose();
      controller.current = null;
    };
  }, [latest]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells when the selection is another one
  useEffect(() => controller.current?.setInput(latest.current), [key]);

  // On mount this calls resume for a sheet that isn't paused, after the selection has been handed
  // over.
  useEffect(() => {
    if (paused) controller.current?.pause();
    else controller.current?.resume();
  }, [paused]);

  const refresh = useCallback(() => controller.current?.refresh(), []);
  // Without a controller, a request handed in for adoption would run on with no owner, so it is
  // aborted.
  const requestNow = useCallback<BuyQuote['requestNow']>((wanted, handed) => {
    if (controller.current) controller.current.setInput(wanted, { ...handed, immediate: true });
    else handed?.adopt?.abort.abort();
  }, []);
  // State can lag behind the selection by a render, so it is judged against the present selection
  // and the server's time.
  return { ...quoteStateAt(state, selection, serverNow()), refresh, requestNow };
}
