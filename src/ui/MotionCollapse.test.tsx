/*
 * Takes one collapse through closed, opening, open and closing under fake timers, and checks at
 * each stop what is mounted and how high it is.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { MotionCollapse } from './MotionCollapse';

jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => false }));

test('folds away with a motion, and holds nothing once folded away', () => {
  jest.useFakeTimers();
  const content = jest.fn(() => <Text>inside</Text>);
  const fold = (open: boolean) => <MotionCollapse open={open}>{content}</MotionCollapse>;
  const { rerender } = render(fold(false));
  expect(content).not.toHaveBeenCalled();

  rerender(fold(true));
  const text = screen.getByText('inside');
  // The test renderer lays nothing out, so the height is handed in; without it the opening motion
  // would not start.
  fireEvent(text, 'layout', { nativeEvent: { layout: { height: 120 } } });
  const heightNow = () => screen.root.props.style?.height;
  act(() => jest.advanceTimersByTime(80));
  expect(heightNow()).toBeGreaterThan(0);
  expect(heightNow()).toBeLessThan(120);
  act(() => jest.advanceTimersByTime(400));
  // Past the 240 ms the animated height is dropped, and the content sets its own.
  expect(heightNow()).toBeUndefined();

  rerender(fold(false));
  expect(screen.queryByText('inside')).not.toBeNull();
  act(() => jest.advanceTimersByTime(400));
  expect(screen.toJSON()).toBeNull();
  jest.useRealTimers();
});
