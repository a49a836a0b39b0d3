/*
 * Plays whole pan gestures through the hook and checks both ways a release can close: distance or
 * speed.
 */
import { render, renderHook } from '@testing-library/react-native';
import { View } from 'react-native';
import { GestureDetector, type PanGesture, State } from 'react-native-gesture-handler';
import { fireGestureHandler } from 'react-native-gesture-handler/jest-utils';
import { useDragToClose } from './useDragToClose';

// With reduced motion the surface is set back directly, so its value can be read without waiting
// for an animation.
jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => true }));

test.each([
  ['a short, slow drag', { down: 119, speed: 0.1, closes: false }],
  ['a long one', { down: 121, speed: 0.1, closes: true }],
  ['a flick', { down: 20, speed: 0.7, closes: true }],
])('%s', (_name, { down, speed, closes }) => {
  const onClose = jest.fn();
  const { result } = renderHook(() =>
    useDragToClose({ distance: 120, speed: 0.6, slop: 4, comeBack: 'glide', onClose }),
  );
  const { drag, gesture } = result.current;
  render(
    <GestureDetector gesture={gesture}>
      <View />
    </GestureDetector>,
  );
  // The drag is measured from the 400 of the first event. Velocity is in points per second, and
  // the hook divides it by 1000, hence the factor.
  fireGestureHandler<PanGesture>(gesture, [
    { state: State.BEGAN, absoluteY: 400 },
    { state: State.ACTIVE, absoluteY: 410 },
    { state: State.ACTIVE, absoluteY: 400 + down },
    { state: State.END, absoluteY: 400 + down, velocityY: speed * 1000 },
  ]);
  // A closing release leaves the surface where the finger let go; the hook resets it only when it
  // stays open.
  expect(onClose).toHaveBeenCalledTimes(closes ? 1 : 0);
  // Reduced motion: back in its place at once.
  expect(drag).toHaveProperty('_value', closes ? down : 0);
});
