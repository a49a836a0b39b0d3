/*
 * Tests how axis labels hand over from one scale to the next. Rows start settled, pass through
 * `handOffLabelRows` once or twice, and are compared with the texts and starting opacities
 * expected.
 */
import {
  handOffLabelRows,
  labelFadeProgress,
  labelRowOpacity,
  settledLabelRows,
} from './labelFade';

test('only changed labels fade, and a cut-off fade goes on from where it was', () => {
  const start = settledLabelRows(['60%', '50%', '40%']);
  const first = handOffLabelRows(start, ['70%', '55%', '40%'], 1, true);
  expect(first).toEqual([
    { text: '70%', out: '60%', outFrom: 1, inFrom: 0 },
    { text: '55%', out: '50%', outFrom: 1, inFrom: 0 },
    { text: '40%', out: null, outFrom: 0, inFrom: 1 },
  ]);
  // A quarter of the way the old labels are half gone.
  const [top, middle] = handOffLabelRows(first, ['80%', '50%', '40%'], 0.25, true) ?? [];
  // At 0.25 the 60% label has fallen from 1 to 0.5 and 70% has not begun to show, so 60% is still
  // what leaves.
  expect(top).toEqual({ text: '80%', out: '60%', outFrom: 0.5, inFrom: 0 });
  // The label on its way out is the one wanted again, so it turns back from 0.5; at 0.75 it is
  // half-way from there to 1.
  expect(middle).toEqual({ text: '50%', out: null, outFrom: 0, inFrom: 0.5 });
  expect(middle && labelRowOpacity(middle, 0.75)).toEqual({ out: 0, in: 0.75 });
});

test('labels change at once without motion or in another number', () => {
  const start = settledLabelRows(['1', '2']);
  expect(handOffLabelRows(start, ['3', '4'], 1, false)).toEqual(settledLabelRows(['3', '4']));
  expect(handOffLabelRows(start, ['3'], 1, true)).toEqual(settledLabelRows(['3']));
  expect(handOffLabelRows(start, null, 1, true)).toBeNull();
  // 50 ms is a quarter of the fade, and 2 × 0.25² is 0.125.
  expect([0, 50, 100, 500].map(labelFadeProgress)).toEqual([0, 0.125, 0.5, 1]);
});
