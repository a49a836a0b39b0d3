import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Cta } from './Cta';

jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => false }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

let timestamp = 0;
const touch = (phase: 'responderGrant' | 'responderRelease') =>
  fireEvent(screen.getByRole('button'), phase, {
    nativeEvent: { timestamp, pageX: 10, pageY: 10 },
    currentTarget: { measure() {} },
    persist() {},
  });
const down = () => {
  timestamp += 1000;
  touch('responderGrant');
};
const up = () => touch('responderRelease');
const read = () => act(() => jest.advanceTimersByTime(1000));

type Show = (label: string, figures: string) => void;

test.each<[string, (show: Show) => void, number]>([
  ['that began on other figures', (show) => [down(), show('Pay', 'fee 2'), read(), up()], 0],
  ['that began on another label', (show) => [down(), show('Send', 'fee 1'), read(), up()], 0],
  ['just as the figures change', (show) => [show('Pay', 'fee 2'), down(), up()], 0],
  ['once they have been read', (show) => [show('Pay', 'fee 2'), read(), down(), up()], 1],
  ['on figures that came again', (show) => [show('Pay', 'fee 1'), down(), up()], 1],
  ['without a touch', () => fireEvent.press(screen.getByRole('button')), 1],
])('a press %s', (_name, steps, times) => {
  const onPress = jest.fn();
  const cta = (label: string, figures: string) => (
    <Cta label={label} figures={figures} onPress={onPress} />
  );
  render(cta('Pay', 'fee 1'));
  // It may have come by itself, where another button stood.
  down();
  up();
  expect(onPress).not.toHaveBeenCalled();
  read();
  steps((label, figures) => screen.rerender(cta(label, figures)));
  expect(onPress).toHaveBeenCalledTimes(times);
});
