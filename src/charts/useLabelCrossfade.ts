/*
 * Holds the rows of axis labels and fades them when the labels change. A change is noticed during
 * render, where old and new labels are joined into rows with a progress of their own; an effect
 * then runs that progress and reduces the rows to their settled form. The epoch ties each fade to
 * its own ending.
 */
import { useEffect, useMemo, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import {
  handOffLabelRows,
  type LabelRow,
  labelFadeProgress,
  labelRowRanges,
  labelRowsFading,
  SCALE_FADE_MS,
  settledLabelRows,
} from './labelFade';
import { ANIMATION_SETTLE_SLACK_MS } from './useDrawOn';

type Fade = {
  key: string;
  rows: LabelRow[] | null;
  epoch: number;
  startedAt: number;
  progress: Animated.Value;
};

/** Axis labels that fade from one scale to the next. */
export function useLabelCrossfade(labels: string[] | null, animate: boolean) {
  // Labels are compared by text, so a new array with the same labels starts no fade.
  const key = labels?.join('|') ?? '';
  const [held, setHeld] = useState<Fade>(() => ({
    key,
    rows: settledLabelRows(labels),
    epoch: 0,
    startedAt: 0,
    progress: new Animated.Value(1),
  }));
  let fade = held;
  if (held.key !== key) {
    const startedAt = Date.now();
    // How far the fade under way has come is worked out from the time since it started. The first
    // rows have a start of 0, so their fade counts as long past.
    const reached = labelFadeProgress(startedAt - held.startedAt);
    const rows = handOffLabelRows(held.rows, labels, reached, animate);
    const progress = new Animated.Value(labelRowsFading(rows) ? 0 : 1);
    fade = { key, rows, epoch: held.epoch + 1, startedAt, progress };
    setHeld(fade);
  }

  const { rows, epoch, progress } = fade;
  const isFading = labelRowsFading(rows);
  useEffect(() => {
    if (!isFading) return;
    // A late ending of fade 1 finds epoch 2 in place and changes nothing.
    const settle = () =>
      setHeld((now) =>
        now.epoch === epoch
          ? { ...now, rows: settledLabelRows(now.rows?.map((row) => row.text) ?? null) }
          : now,
      );
    const finish = () => {
      progress.stopAnimation();
      progress.setValue(1);
      settle();
    };
    if (!animate) {
      finish();
      return;
    }
    const animation = Animated.timing(progress, {
      toValue: 1,
      duration: SCALE_FADE_MS,
      easing: Easing.inOut(Easing.quad),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    animation.start(({ finished }) => finished && settle());
    // Finishes the fade if the animation never reports its end.
    const timer = setTimeout(finish, SCALE_FADE_MS + ANIMATION_SETTLE_SLACK_MS);
    return () => {
      clearTimeout(timer);
      animation.stop();
    };
  }, [epoch, progress, isFading, animate]);

  const opacity = useMemo(
    () =>
      rows?.map((row) => {
        const ranges = labelRowRanges(row);
        // A row without a range stays put: its old text hidden at 0, its new text shown at 1.
        return {
          out: ranges.out ? progress.interpolate({ ...ranges.out, extrapolate: 'clamp' }) : 0,
          in: ranges.in ? progress.interpolate({ ...ranges.in, extrapolate: 'clamp' }) : 1,
        };
      }) ?? null,
    [rows, progress],
  );
  return { rows, opacity };
}
