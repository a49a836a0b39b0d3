import { useLayoutEffect, useReducer, useRef } from 'react';
import { serverNow } from '../server/serverClock';
import { useLatest } from '../ui/useLatest';
import { useMounted } from '../ui/useMounted';
import { askedAnew, openedReview, type ReviewInput, stepReview } from './reviewSteps';
import { buildTradeVenueReview } from './venueReview';
import type { VenueReviewRow } from './venueReviewTypes';

export type ReviewControls = ReviewInput & {
  disabled: boolean;
  /** A trade is on its way or saved: nothing can be changed, and the review can't be left. */
  locked: boolean;
  /** Each answers true when it was done. */
  onSelect: (venue: string, row: VenueReviewRow | null) => boolean;
  onCancel: () => boolean;
  onConfirm: () => boolean;
  onRefresh: () => boolean;
};

/** The review's memory, and the only four ways in which it calls its owner. */
export function useVenueReview(controls: ReviewControls) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const memory = useRef(openedReview(controls));
  const step = stepReview(memory.current, controls, serverNow());
  memory.current = step.memory;
  const { view } = step;

  const latest = useLatest(controls);
  const isMounted = useMounted();
  // Taps that come before the review has drawn what the last one did.
  const busy = useRef(false);
  const requested = useRef<string | null>(null);
  useLayoutEffect(() => {
    busy.current = false;
    requested.current = null;
  });

  const isFree = () => isMounted() && !busy.current && !latest.current.locked;

  function once(act: () => boolean): boolean {
    busy.current = true;
    let done = false;
    try {
      done = act() === true;
    } finally {
      if (!done) busy.current = false;
    }
    return done;
  }

  function select(venue: string, row: VenueReviewRow | null): void {
    const { options, selectedVenue, preview, onSelect, onRefresh } = latest.current;
    if (!isFree() || !options.includes(venue)) return;
    if (venue === (requested.current ?? selectedVenue)) return;
    if (onSelect(venue, row) !== true) return;
    requested.current = venue;
    memory.current = askedAnew(memory.current, { preview, venue, reason: 'select' });
    // Back at the venue that is still on screen, where nothing else would ask for a quote.
    if (venue === selectedVenue) onRefresh();
    redraw();
  }

  const cancel = (): boolean => isFree() && once(latest.current.onCancel);

  function confirm(): void {
    const { disabled, loading, onConfirm } = latest.current;
    if (!isFree() || memory.current.wait || disabled || loading) return;
    // A press may still reach the button as it was drawn for other figures.
    if (memory.current.offer?.figures !== view.figures) return;
    if (buildTradeVenueReview(latest.current, serverNow()).canConfirm) once(onConfirm);
  }

  function refresh(): void {
    const { loading, preview, selectedVenue, onRefresh } = latest.current;
    if (!isFree() || loading || onRefresh() !== true) return;
    const wait = { preview, venue: selectedVenue, reason: 'refresh' } as const;
    memory.current = askedAnew(memory.current, wait);
    redraw();
  }

  const canConfirm =
    view.model.canConfirm && !view.loading && !controls.disabled && !controls.locked;
  return { ...view, canConfirm, select, cancel, confirm, refresh };
}
