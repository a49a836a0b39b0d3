/*
 * Checks when `useSaving` runs the function that a piece of work gives back: at once on a shown
 * screen, on return to a covered one, never after unmounting. The tests start work with a press
 * and settle its promise by hand, so the screen can be covered or left in between.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useEffect as mockEffect } from 'react';
import { useSaving } from './useSaving';

/**
 * Jest lifts the mock above the imports and lets its factory use outside variables only if their
 * names begin with `mock`.
 */
let mockShown = true;
jest.mock('expo-router', () => ({
  // `mockShown` is among the dependencies, so a rerender after it changes runs the effect, or its
  // cleanup, as gaining or losing focus would.
  useFocusEffect: (effect: () => () => void) =>
    mockEffect(mockShown ? effect : () => undefined, [effect, mockShown]),
}));

/** A screen whose work is ended by hand. */
function open() {
  mockShown = true;
  const screen = renderHook(() => useSaving());
  const lead = jest.fn();
  let end = (_: (() => void) | undefined) => {};
  const work = jest.fn(
    () =>
      new Promise<(() => void) | undefined>((resolve) => {
        end = resolve;
      }),
  );
  return {
    lead,
    work,
    press: () => act(() => void screen.result.current.save(work)),
    end: (next?: () => void) => act(async () => end(next)),
    show(isShown: boolean) {
      mockShown = isShown;
      screen.rerender({});
    },
    leave: screen.unmount,
    saving: () => screen.result.current.saving,
  };
}

it('leads on at once while the screen is shown, and takes one press at a time', async () => {
  const { press, end, lead, work, saving } = open();
  press();
  press();
  expect(work).toHaveBeenCalledTimes(1);
  expect(saving()).toBe(true);
  await end(lead);
  expect(lead).toHaveBeenCalledTimes(1);
  expect(saving()).toBe(false);
});

it('leads on from a covered screen when somebody comes back, once', async () => {
  const { press, end, lead, show, saving } = open();
  press();
  show(false);
  await end(lead);
  expect(lead).not.toHaveBeenCalled();
  // Shown, covered and shown again: the second return must not lead on a second time.
  for (const isShown of [true, false, true]) show(isShown);
  expect(lead).toHaveBeenCalledTimes(1);
  expect(saving()).toBe(false);

  // Work that gives back nothing has nothing to wait for, so the flag falls even while the screen
  // is covered.
  press();
  show(false);
  await end();
  expect(saving()).toBe(false);
});

it('leads nowhere from a screen that was left', async () => {
  const { press, end, lead, leave } = open();
  press();
  leave();
  await end(lead);
  expect(lead).not.toHaveBeenCalled();
});
