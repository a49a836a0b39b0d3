/*
 * Checks the opacity, press state and role that `InteractionPressable` gives its surface. Reduced
 * motion is on for each test, so feedback jumps to its end value and can be read without running
 * timers.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AccessibilityInfo, StyleSheet } from 'react-native';
import { InteractionPressable, type InteractionPressableProps } from './InteractionPressable';

const surface = () => screen.getByTestId('surface');
/**
 * Flattened, since the component passes its style as an array.
 */
const look = () => StyleSheet.flatten(surface().props.style);

async function show(props: InteractionPressableProps) {
  render(<InteractionPressable testID="surface" onPress={jest.fn()} {...props} />);
  // Lets the promise with the motion setting settle inside `act`, so its state change is applied
  // before the test looks.
  await act(async () => {});
}

beforeEach(() => {
  jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(true);
});

// Busy wins over disabled, hence 0.72 and not 0.52. An opacity of the caller's own is kept when it
// is lower: 0.4 against 0.52 gives 0.4.
test.each<[string, InteractionPressableProps, number]>([
  ['at rest', {}, 1],
  ['disabled', { disabled: true }, 0.52],
  ['disabled by its state alone', { accessibilityState: { disabled: true } }, 0.52],
  ['disabled and already fainter', { disabled: true, style: { opacity: 0.4 } }, 0.4],
  ['busy and disabled', { disabled: true, accessibilityState: { busy: true } }, 0.72],
])('%s, it has its own opacity', async (_, props, opacity) => {
  await show(props);
  expect(look().opacity).toBeCloseTo(opacity);
});

test('dims at once and without shrinking while motion is reduced, until it is disabled', async () => {
  const states: boolean[] = [];
  const style = ({ pressed }: { pressed: boolean }) => {
    states.push(pressed);
    return {};
  };
  await show({ style });
  fireEvent(surface(), 'pressIn', { nativeEvent: {} });
  expect(look().opacity).toBeCloseTo(0.86);
  // The default feedback is `scale`, so only the reduced motion keeps the transform away.
  expect(look().transform).toBeUndefined();
  expect(states.at(-1)).toBe(true);

  // No `pressOut` is sent: disabling alone must end the press.
  screen.rerender(
    <InteractionPressable testID="surface" onPress={jest.fn()} style={style} disabled />,
  );
  expect(states.at(-1)).toBe(false);
  expect(look().opacity).toBeCloseTo(0.52);
});

test('is a button only when it can be pressed', async () => {
  await show({ onPress: undefined });
  expect(surface().props.accessibilityRole).toBeUndefined();
  // Being disabled doesn't take the role away; a handler for long presses is enough to earn it.
  screen.rerender(<InteractionPressable testID="surface" onLongPress={jest.fn()} disabled />);
  expect(surface().props).toMatchObject({
    accessibilityRole: 'button',
    accessibilityState: { disabled: true },
  });
});
