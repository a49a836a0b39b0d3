import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import {
  cancelAnimation,
  Easing,
  type FrameInfo,
  ReduceMotion,
  type SharedValue,
  useFrameCallback,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import { serverClockOffsetMs } from '../server/serverClock';
import { useReduceMotion } from '../ui/useReduceMotion';
import { liveOddsViewport, livePriceViewport, quotePlaybackStep } from './priceLine';
import type { ChartDomain, PriceLineViewport } from './types';

/** How far past its newest point a line goes on. */
export const CONTINUATION_MS = 20_000;

export const QUOTE_DRAW_MS = 1_000;

/** How a move that a new quote causes is drawn. */
export const QUOTE_DRAW = {
  duration: QUOTE_DRAW_MS,
  easing: Easing.linear,
  reduceMotion: ReduceMotion.Never,
};

const LONGEST_FRAME_MS = 1000;

/** Holds a function that tells which viewport is on screen right now. */
export type ViewportReader = RefObject<(() => PriceLineViewport) | null>;

type ClockOptions = {
  followingWindow?: ChartDomain | null;
  latestAtMs?: number | null;
  /** What the line shows: a new key makes the clock jump in place of gliding. */
  scopeKey: string;
  paused?: boolean;
  motionActive?: boolean;
  scrubAtMs?: number | null;
  viewportReader?: ViewportReader;
  enabled?: boolean;
  /** Follow the newest point, not the server's time. */
  followUpdatesOnly?: boolean;
};

/** The time at which price lines stand: shared by the lines of a chart, and moved on the UI thread. */
export function usePriceLineClock({
  followingWindow,
  latestAtMs,
  scopeKey,
  paused = false,
  motionActive = true,
  scrubAtMs,
  viewportReader,
  enabled = true,
  followUpdatesOnly = false,
}: ClockOptions): SharedValue<number> {
  const reduceMotion = useReduceMotion();
  const startMs = followingWindow?.startMs;
  const endMs = followingWindow?.endMs;
  const follows = endMs !== undefined && latestAtMs != null;
  const limit = follows ? Math.min(endMs, latestAtMs + CONTINUATION_MS) : 0;
  const mayMove = enabled && !paused && motionActive && reduceMotion === false;
  const moves = mayMove && follows && scrubAtMs == null;
  const offsetMs = followUpdatesOnly ? 0 : (serverClockOffsetMs() ?? 0);
  const runs = moves && !followUpdatesOnly && Date.now() + offsetMs < limit;
  const glides = moves && followUpdatesOnly;

  const clock = useSharedValue(
    followUpdatesOnly ? (latestAtMs ?? 0) : Math.min(Date.now() + offsetMs, limit),
  );
  const serverOffset = useSharedValue(offsetMs);
  const clockLimit = useSharedValue(limit);
  const gliding = useSharedValue(false);
  const glideSpeed = useSharedValue(0);

  const step = useCallback(
    (frame: FrameInfo) => {
      'worklet';
      const elapsed = Math.max(0, frame.timeSincePreviousFrame ?? 0);
      const atMs = clock.get();
      const now = Date.now() + serverOffset.get();
      let next = Math.min(clockLimit.get(), Math.max(atMs + elapsed, now));
      if (gliding.get()) {
        const frameMs = Math.min(elapsed, LONGEST_FRAME_MS);
        const played = quotePlaybackStep(atMs, glideSpeed.get(), clockLimit.get(), frameMs);
        glideSpeed.set(played.speed);
        next = played.atMs;
      }
      if (next !== atMs) clock.set(next);
    },
    [clock, clockLimit, serverOffset, gliding, glideSpeed],
  );
  const frames = useFrameCallback(step, false);
  useEffect(() => {
    frames.setActive(runs || glides);
    return () => frames.setActive(false);
  }, [frames, runs, glides]);

  const last = useRef<{ scopeKey: string; hadPoint: boolean }>(null);
  useLayoutEffect(() => {
    const isNewScope = last.current !== null && last.current.scopeKey !== scopeKey;
    const isFirstPoint = last.current?.hadPoint === false && latestAtMs != null;
    const jumps = isNewScope || isFirstPoint;
    last.current = { scopeKey, hadPoint: latestAtMs != null };

    const target = Math.min(latestAtMs ?? 0, endMs ?? Number.POSITIVE_INFINITY);
    // Where the clock stands is known on the UI thread; asking from here would wait for it.
    scheduleOnUI(() => {
      'worklet';
      cancelAnimation(clock);
      // A last frame may still run after the line has come to rest: it must not run ahead of it.
      clockLimit.set(followUpdatesOnly ? target : limit);
      serverOffset.set(offsetMs);
      gliding.set(glides);
      if (!glides || jumps) glideSpeed.set(0);
      const atMs = clock.get();
      const now = Date.now() + offsetMs;
      if (scrubAtMs != null) {
        clock.set(scrubAtMs);
      } else if (latestAtMs != null && followUpdatesOnly) {
        if (glides && !jumps) return;
        const draws = !glides && mayMove && !jumps && target > atMs;
        clock.set(draws ? withTiming(target, QUOTE_DRAW) : target);
      } else if (latestAtMs != null && follows) {
        if (reduceMotion !== false) clock.set(latestAtMs);
        else if (jumps) clock.set(Math.min(now, limit));
        else clock.set(Math.min(limit, runs ? Math.max(atMs, now) : atMs));
      }
    });
    return () => cancelAnimation(clock);
  }, [
    clock,
    clockLimit,
    serverOffset,
    offsetMs,
    gliding,
    glideSpeed,
    endMs,
    latestAtMs,
    limit,
    follows,
    runs,
    glides,
    mayMove,
    reduceMotion,
    scrubAtMs,
    scopeKey,
    followUpdatesOnly,
  ]);

  useLayoutEffect(() => {
    if (!enabled || !viewportReader || startMs === undefined || endMs === undefined) return;
    const viewportOf = followUpdatesOnly ? livePriceViewport : liveOddsViewport;
    const read = () => viewportOf({ startMs, endMs }, clock.get());
    viewportReader.current = read;
    return () => {
      if (viewportReader.current === read) viewportReader.current = null;
    };
  }, [clock, enabled, viewportReader, startMs, endMs, followUpdatesOnly]);

  return clock;
}
