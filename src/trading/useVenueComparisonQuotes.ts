/*
 * Hands a component the comparison quotes for its parameters. One controller lives as long as the
 * component; a change that matters reaches it through setInput, and its answers come back as state
 * that carries a key. As long as that key isn't the present one, the initial state is shown
 * instead.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { sameValue } from '../lib/sameValue';
import { getBuyQuote, getVenueComparisons } from '../server/endpoints/trading';
import { useLatest } from '../ui/useLatest';
import {
  initialVenueComparisonQuotesState,
  type VenueComparisonParams,
  type VenueComparisonQuotesState,
  venueComparisonQuotesKey,
} from './comparisonParams';
import { createVenueComparisonQuotesController } from './venueComparisonController';

type Controller = ReturnType<typeof createVenueComparisonQuotesController>;

export function useVenueComparisonQuotes(params: VenueComparisonParams): {
  quotes: VenueComparisonQuotesState['quotes'];
  refresh: () => void;
} {
  const [state, setState] = useState(() => initialVenueComparisonQuotesState(params));
  const controller = useRef<Controller | null>(null);
  const latest = useLatest(params);
  const { enabled, input, venues, preview, owner, prefetch, primaryBlocked } = params;
  const key = venueComparisonQuotesKey(params);

  // Has to stand before the effect that calls setInput: effects run in the order written, and that
  // one finds no controller otherwise.
  useEffect(() => {
    const own = createVenueComparisonQuotesController({
      fetchQuote: getBuyQuote,
      fetchComparisons: getVenueComparisons,
      // A preview that is made anew for each render must not bring about the next one.
      onChange: (next) => setState((held) => (sameValue(held, next) ? held : next)),
    });
    controller.current = own;
    return () => {
      own.dispose();
      controller.current = null;
    };
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: these tell when the parameters say something new
  useEffect(
    () => controller.current?.setInput(latest.current),
    [key, enabled, input.venue, preview, venues.join(), owner, prefetch, primaryBlocked],
  );

  const refresh = useCallback(() => controller.current?.refresh(), []);
  // Right after a change the state still belongs to the parameters before, and its prices must not
  // be drawn for the new ones.
  const isShown = enabled && state.key === key;
  return { quotes: (isShown ? state : initialVenueComparisonQuotesState(params)).quotes, refresh };
}
