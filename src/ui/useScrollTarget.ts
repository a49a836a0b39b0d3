/*
 * Brings a scroll view to a requested place once the target, both heights and the view itself are
 * there, in whatever order they come. Each of these arrivals calls `attempt`, which waits for a
 * frame and then checks everything again. A key is spent once it has been scrolled to or the
 * person has touched the view; only another key moves the page after that.
 */
import { type RefObject, useCallback, useEffect, useRef } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { useLatest } from './useLatest';

/** `key` names one request; `y` is null while the wanted place is not known yet. */
export type ScrollTarget = { key: string; y: number | null };

/** Scrolls once per key to the wanted place, unless the person touches the view first. */
export function useScrollTarget(
  view: RefObject<ScrollView | null>,
  target: ScrollTarget | null | undefined,
  resting: number,
) {
  const latest = useLatest({ target, resting });
  const height = useRef({ viewport: 0, content: 0 });
  // Kept in a ref, since spending a key must not cause a redraw.
  const finalKeys = useRef<{ applied?: string; interrupted?: string }>({});
  const frame = useRef<number | null>(null);

  const attempt = useCallback(() => {
    const wanted = () => {
      const now = latest.current.target;
      const { applied, interrupted } = finalKeys.current;
      if (!now || now.y === null || now.key === applied || now.key === interrupted) return null;
      return { key: now.key, y: now.y };
    };
    // One frame at most is pending. Calls made meanwhile can be dropped, because the frame reads
    // the newest target and heights when it runs.
    if (frame.current !== null || !wanted()) return;
    frame.current = requestAnimationFrame(() => {
      frame.current = null;
      // Asked again because a touch or a new target may have come since the frame was requested.
      const now = wanted();
      const { viewport, content } = height.current;
      if (!now || !viewport || !content || !view.current) return;
      const rest = latest.current.resting;
      // A page shorter than its viewport has no room to scroll, so its end is the resting offset.
      // With resting 20, viewport 800 and content 2000, a `y` of 300 goes to 320 and one of 5000
      // to 1200.
      const end = Math.max(rest, content - viewport);
      // Marked only here, so an attempt that lacked a height leaves the key open for the next one.
      finalKeys.current.applied = now.key;
      view.current.scrollTo({ y: Math.min(Math.max(0, now.y) + rest, end), animated: true });
    });
  }, [latest, view]);

  const key = target?.key;
  const y = target?.y;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a changed target asks for a new attempt
  useEffect(attempt, [attempt, key, y, resting]);
  useEffect(
    () => () => {
      if (frame.current !== null) cancelAnimationFrame(frame.current);
      frame.current = null;
    },
    [],
  );

  const interrupt = useCallback(() => {
    const now = latest.current.target;
    if (now) finalKeys.current.interrupted = now.key;
  }, [latest]);
  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      height.current.viewport = nativeEvent.layout.height;
      attempt();
    },
    [attempt],
  );
  const onContentSizeChange = useCallback(
    (_width: number, content: number) => {
      height.current.content = content;
      attempt();
    },
    [attempt],
  );

  return { onTouchStart: interrupt, onScrollBeginDrag: interrupt, onLayout, onContentSizeChange };
}
