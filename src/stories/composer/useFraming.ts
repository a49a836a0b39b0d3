/*
 * Keeps the photo's zoom and offset in one shared value that gestures, the whole-photo toggle and
 * a resized stage all write to. Fingers may pull the photo past its limits; `settle` brings it
 * back when a gesture ends.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  ReduceMotion,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useReduceMotion } from '../../ui/useReduceMotion';
import { coverSize, FILLED, type Frame, type Size, settle, wholeZoom, zoomAround } from './framing';

/**
 * Reanimated's own reduced-motion check is off, since `isMoving` has already decided whether to
 * animate.
 */
const GLIDE = { duration: 180, reduceMotion: ReduceMotion.Never };

/** Drags and pinches the photo into place; `frame` is where it stands. */
export function useFraming(photo: Size, stage: Size) {
  // Anything but an explicit false counts as reduced motion, so the photo then jumps into place.
  const isMoving = useReduceMotion() === false;
  const cover = useMemo(() => coverSize(photo, stage), [photo, stage]);
  const frame = useSharedValue<Frame>(FILLED);
  const [isWhole, setWhole] = useState(false);

  // A window of another size keeps the picture, not the points.
  const framedOn = useRef(stage.width);
  // Offsets are in points, so they scale with the stage: from 360 wide to 180, an x of 40 becomes
  // 20.
  useEffect(() => {
    const scale = stage.width / framedOn.current;
    framedOn.current = stage.width;
    const { zoom, x, y } = frame.get();
    frame.set(settle({ zoom, x: x * scale, y: y * scale }, cover, stage));
  }, [frame, cover, stage]);

  const gesture = useMemo(() => {
    const rest = () => {
      'worklet';
      const to = settle(frame.get(), cover, stage);
      frame.set(isMoving ? withTiming(to, GLIDE) : to);
    };
    const drag = Gesture.Pan()
      .averageTouches(true)
      .onChange(({ changeX, changeY }) => {
        const { zoom, x, y } = frame.get();
        frame.set({ zoom, x: x + changeX, y: y + changeY });
      })
      .onFinalize(rest);
    const pinch = Gesture.Pinch()
      .onChange(({ scaleChange, focalX, focalY }) => {
        // Focal points count from the top left corner, `zoomAround` from the middle: on a 360 ×
        // 640 stage, (200, 300) becomes (20, -20).
        const at = { x: focalX - stage.width / 2, y: focalY - stage.height / 2 };
        frame.set(zoomAround(frame.get(), scaleChange, at));
      })
      .onFinalize(rest);
    return Gesture.Simultaneous(drag, pinch);
  }, [frame, cover, stage, isMoving]);

  return {
    frame,
    cover,
    gesture,
    isWhole,
    toggleWhole() {
      const to = { ...FILLED, zoom: isWhole ? 1 : wholeZoom(cover, stage) };
      frame.set(isMoving ? withTiming(to, GLIDE) : to);
      setWhole(!isWhole);
    },
  };
}

export const useFrameStyle = (frame: SharedValue<Frame>) =>
  useAnimatedStyle(() => {
    const { zoom, x, y } = frame.get();
    return { transform: [{ translateX: x }, { translateY: y }, { scale: zoom }] };
  });
