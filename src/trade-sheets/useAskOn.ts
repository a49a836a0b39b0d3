import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import type { BuyQuoteState } from '../money/quote';
import { isAppActive } from '../platform/appState';
import { onConnectionBack } from '../server/connection';
import { retryStep } from '../server/readRetry';

/** From here on the steps are longer than any between a quote's own tries. */
const FIRST_STEP = 2;

/** Asks on, ever more rarely, for a quote whose own tries are used up, while somebody waits for it. */
export function useAskOn(
  { status, retryable }: Pick<BuyQuoteState, 'status' | 'retryable'>,
  isAwaited: boolean,
  ask: () => void,
): void {
  const step = useRef(FIRST_STEP);
  const isOver = !isAwaited || status === 'ready';
  useEffect(() => {
    if (isOver) step.current = FIRST_STEP;
  }, [isOver]);

  const hasFailed = isAwaited && status === 'error' && retryable;
  useFocusEffect(
    useCallback(() => {
      if (!hasFailed) return;
      const askOn = () => {
        // Whoever comes back to the app is given a new quote anyway.
        if (!isAppActive()) return;
        step.current += 1;
        ask();
      };
      const timer = setTimeout(askOn, retryStep(step.current));
      const stopWaiting = onConnectionBack(askOn);
      return () => {
        clearTimeout(timer);
        stopWaiting();
      };
    }, [hasFailed, ask]),
  );
}
