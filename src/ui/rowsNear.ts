/** The rows from `from` up to `to`, which isn't among them. */
export type RowRange = { from: number; to: number };

const LEAST_ROWS = 10;
/** A range that moves row by row would be drawn anew too often. */
const STEP = 5;
const WINDOWS_AROUND = 2;
const WINDOWS_KEPT_FREE = 4;

type Place = {
  /** The height of each row, with the gap after it. */
  heights: readonly number[];
  /** Where one of the rows begins, from the top of the window. */
  known: { at: number; top: number };
  windowHeight: number;
};

/** The rows of a long list that are in the window or may soon be. */
export function rowsNear({ heights, known, windowHeight }: Place): RowRange {
  const around = WINDOWS_AROUND * windowHeight;
  let top = known.top - roomOf(heights, { from: 0, to: known.at });
  let from = 0;
  let to = 0;
  for (const height of heights) {
    if (top >= windowHeight + around) break;
    top += height;
    to++;
    if (top <= -around) from = to;
  }
  from = Math.max(0, Math.min(from, heights.length - LEAST_ROWS));
  from -= from % STEP;
  to = Math.max(to, from + LEAST_ROWS);
  return { from, to: Math.ceil(to / STEP) * STEP };
}

/**
 * The next rows on the way from the drawn ones to those near the window. None is passed before its
 * height is known, so that nothing above the window moves it, and only a few new ones come at once.
 */
export const towards = (near: RowRange, drawn: RowRange, knownTo: number): RowRange => ({
  from: Math.min(near.from, knownTo),
  to: Math.min(near.to, Math.max(drawn.to, knownTo + LEAST_ROWS)),
});

export const roomOf = (heights: readonly number[], { from, to }: RowRange): number =>
  heights.slice(from, to).reduce((sum, height) => sum + height, 0);

/**
 * What stands between the last drawn row and whatever follows the list: the rows that are known,
 * and enough room for a fling to end in before the next ones are drawn.
 */
export function roomBelow(
  heights: readonly number[],
  { drawnTo, knownTo, windowHeight }: { drawnTo: number; knownTo: number; windowHeight: number },
): number {
  const unknown = roomOf(heights, { from: knownTo, to: heights.length });
  const known = roomOf(heights, { from: drawnTo, to: knownTo });
  return known + Math.min(unknown, WINDOWS_KEPT_FREE * windowHeight);
}

/** The end of a list, wherever the window is. */
export const lastRows = (count: number): RowRange => ({
  from: Math.max(0, count - LEAST_ROWS),
  to: count,
});

export const firstRows: RowRange = { from: 0, to: LEAST_ROWS };
