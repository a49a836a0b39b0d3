/*
 * Checks that showDialog holds an alert back after a tap, and opens without delay once the last
 * tap is long past.
 */
import { Alert } from 'react-native';
import { showDialog } from './dialogs';
import { taps } from './taps';

test('a dialog waits until no second tap can reach it, and opens once for two', () => {
  jest.useFakeTimers();
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  for (const title of ['Sign out?', 'Sign out?']) {
    taps.begin('Sign out', { timestamp: Date.now(), pageX: 200, pageY: 600 }).end({});
    showDialog({ title });
    jest.advanceTimersByTime(300);
  }
  // By now 600 ms have passed since the first request, but the second one cancelled its timer and
  // started the wait anew.
  expect(alert).not.toHaveBeenCalled();
  jest.advanceTimersByTime(100);
  expect(alert).toHaveBeenCalledTimes(1);

  jest.advanceTimersByTime(1000);
  showDialog({ title: 'Could not share' });
  jest.advanceTimersByTime(0);
  expect(alert).toHaveBeenCalledTimes(2);
});
