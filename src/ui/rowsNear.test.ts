/*
 * Checks the arithmetic that picks which rows of a long list to draw and how much room to leave
 * below them. Equal heights of 100 in a window of 800 let each expected number be worked out by
 * hand.
 */
import { firstRows, roomBelow, rowsNear, towards } from './rowsNear';

const heights = Array<number>(1000).fill(100);
const windowHeight = 800;

// Rows count from 1600 above the window to 2400 below its top. With row 500 at 0 that is 484 to
// 524, widened to steps of five: 480 to 525.
test.each([
  ['a list that begins below the window', { at: 0, top: 5000 }, firstRows],
  ['its beginning', { at: 0, top: 300 }, { from: 0, to: 25 }],
  ['far down, told by a row in the middle', { at: 500, top: 0 }, { from: 480, to: 525 }],
  ['its end', { at: 999, top: 700 }, { from: 975, to: 1000 }],
  ['beyond its end', { at: 999, top: -9000 }, { from: 990, to: 1000 }],
])('%s', (_, known, range) => {
  expect(rowsNear({ heights, known, windowHeight })).toEqual(range);
});

const atTop = { from: 0, to: 25 };
const farDown = { from: 480, to: 525 };

// With 25 rows known, the next range starts at 25 and ends ten further on, at 35, though the
// window is already near row 480.
test.each([
  ['far down, it passes no row unmeasured', farDown, atTop, 25, { from: 25, to: 35 }],
  ['and keeps those whose height is still to come', farDown, atTop, 12, { from: 12, to: 25 }],
  ['down over rows that it knows, it goes at once', farDown, atTop, 520, farDown],
  ['back up, it goes at once', atTop, farDown, 525, atTop],
])('on the way %s', (_, near, drawn, knownTo, next) => {
  expect(towards(near, drawn, knownTo)).toEqual(next);
});

// Unknown rows count for at most four windows, 3200. With 990 known, 96,500 of known rows and 1000
// of unknown ones add up to 97,500.
test.each([
  ['the rows it has passed', 1000, 97_500],
  ['some room while many rows are unknown', 25, 3_200],
  ['the room of the last rows where few are', 990, 97_500],
])('what follows a list stands off by %s', (_, knownTo, room) => {
  expect(roomBelow(heights, { drawnTo: 25, knownTo, windowHeight })).toBe(room);
});
