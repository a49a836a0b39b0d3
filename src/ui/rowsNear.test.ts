import { firstRows, rowsNear } from './rowsNear';

const heights = Array<number>(1000).fill(100);
const windowHeight = 800;

test.each([
  ['a list that begins below the window', { at: 0, top: 5000 }, firstRows],
  ['its beginning', { at: 0, top: 300 }, { from: 0, to: 25 }],
  ['far down, told by a row in the middle', { at: 500, top: 0 }, { from: 480, to: 525 }],
  ['its end', { at: 999, top: 700 }, { from: 975, to: 1000 }],
  ['beyond its end', { at: 999, top: -9000 }, { from: 990, to: 1000 }],
])('%s', (_, known, range) => {
  expect(rowsNear({ heights, known, windowHeight })).toEqual(range);
});
