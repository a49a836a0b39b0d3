/*
 * Checks the scroll arithmetic of a tab strip: its edges, paging, and bringing a tab into view.
 */
import { pagedOffset, revealingOffset, type Strip, stripEdges } from './tabStrip';

/**
 * The farthest offset is 800 − 300 = 500, and a page is 0.6 × 300 = 180.
 */
const strip = (offset: number): Strip => ({ offset, visible: 300, content: 800 });

test('edges tell on which sides the strip goes on', () => {
  expect(stripEdges(strip(1))).toEqual({ left: false, right: true, maxX: 500 });
  expect(stripEdges(strip(250))).toMatchObject({ left: true, right: true });
  expect(stripEdges(strip(500))).toMatchObject({ left: true, right: false });
  expect(stripEdges({ offset: 0, visible: 300, content: 280 })).toEqual({
    left: false,
    right: false,
    maxX: 0,
  });
});

// 100 + 180 gives 280; 450 + 180 and 100 − 180 overshoot and are held at 500 and 0.
test('an arrow pages by part of the strip and stops at its ends', () => {
  expect(pagedOffset(strip(100), 1)).toBe(280);
  expect(pagedOffset(strip(450), 1)).toBe(500);
  expect(pagedOffset(strip(100), -1)).toBe(0);
});

// Edge zones are 56 wide: 210 − 56 = 154, and 400 + 60 − 300 + 56 = 216. The last two rows would
// give −44 and 544 without the limits.
test.each([
  ['in full view', 100, { x: 200, width: 60 }, null],
  ['cut off on the left', 200, { x: 210, width: 60 }, 154],
  ['beyond the right edge', 0, { x: 400, width: 60 }, 216],
  ['first', 100, { x: 12, width: 60 }, 0],
  ['last', 0, { x: 730, width: 58 }, 500],
])('a tab %s is brought clear of the faded ends', (_, offset, tab, expected) => {
  expect(revealingOffset(strip(offset), tab)).toBe(expected);
});
