/*
 * Pins the order of two sources for the reduce-motion setting: the pending answer of the system
 * and a change notice. Both are held as functions, so the test decides which arrives first.
 */
import { act, renderHook } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { useReduceMotion } from './useReduceMotion';

test('a change that arrives while the system is asked wins over its answer', async () => {
  let answer = (_value: boolean) => {};
  let notice = (_value: boolean) => {};
  jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  Object.assign(AccessibilityInfo, {
    addEventListener: (_name: string, listener: (value: boolean) => void) => {
      notice = listener;
      return { remove: jest.fn() };
    },
  });

  const { result } = renderHook(useReduceMotion);
  expect(result.current).toBeNull();
  await act(async () => notice(true));
  // The notice has raised the count from 0 to 1 since the question was asked, so this false is
  // dropped.
  await act(async () => answer(false));
  expect(result.current).toBe(true);
});
