// Murn's own lettering: one round pen over plain strokes, in a box ten units high.
const LETTERS = {
  A: [8, 'M0 10L4 0L8 10M1.5 6.6H6.5'],
  B: [6.8, 'M0 0V10H4.1A2.65 2.65 0 0 0 4.1 4.7H0M0 0H3.7A2.35 2.35 0 0 1 3.7 4.7'],
  C: [8.5, 'M8.5 1.43A5 5 0 1 0 8.5 8.57'],
  D: [8, 'M0 0V10H3A5 5 0 0 0 3 0Z'],
  E: [6, 'M6 0H0V10H6M0 5H5'],
  F: [6, 'M6 0H0V10M0 5H5'],
  G: [10, 'M8.5 1.43A5 5 0 1 0 10 5H6.2'],
  H: [7.2, 'M0 0V10M7.2 0V10M0 5H7.2'],
  I: [0.01, 'M0 0V10'],
  J: [5, 'M5 0V7.2A2.6 2.8 0 0 1 0 7.6'],
  K: [6.8, 'M0 0V10M6.5 0L0 6.2M2.6 3.8L6.8 10'],
  L: [5.6, 'M0 0V10H5.6'],
  M: [9, 'M0 10V0L4.5 6.8L9 0V10'],
  N: [7.2, 'M0 10V0L7.2 10V0'],
  O: [10, 'M5 0A5 5 0 1 0 5 10A5 5 0 1 0 5 0'],
  P: [6.8, 'M0 10V0H4A2.8 2.8 0 0 1 4 5.6H0'],
  Q: [10, 'M5 0A5 5 0 1 0 5 10A5 5 0 1 0 5 0M6.6 6.6L9.9 10'],
  R: [6.8, 'M0 10V0H4A2.8 2.8 0 0 1 4 5.6H0M3.6 5.6L6.8 10'],
  S: [
    6.6,
    'M6.2 1.7C5.5 .6 4.5 0 3.3 0C1.6 0 .4 1 .4 2.5C.4 5.9 6.6 4.1 6.6 7.4C6.6 9 5.2 10 3.4 10C1.9 10 .7 9.4 0 8.2',
  ],
  T: [7, 'M0 0H7M3.5 0V10'],
  U: [7.2, 'M0 0V6.4A3.6 3.6 0 0 0 7.2 6.4V0'],
  V: [8, 'M0 0L4 10L8 0'],
  W: [11.6, 'M0 0L2.9 10L5.8 1.4L8.7 10L11.6 0'],
  X: [7.4, 'M0 0L7.4 10M7.4 0L0 10'],
  Y: [7.6, 'M0 0L3.8 5.2L7.6 0M3.8 5.2V10'],
  Z: [7, 'M0 0H7L0 10H7'],
  0: [7, 'M3.5 0C1 0 0 2.2 0 5S1 10 3.5 10S7 7.8 7 5S6 0 3.5 0'],
  1: [2.8, 'M0 2.2L2.8 0V10'],
  2: [6.6, 'M.2 2.7A3.1 2.9 0 0 1 6.4 3C6.4 5.6 0 7.4 0 10H6.6'],
  3: [6.4, 'M.3 0H6L3 4A3 3 0 1 1 0 8.3'],
  4: [7, 'M5.2 10V0L0 7H7'],
  5: [6.6, 'M6 0H1.1L.6 4.6C3.8 2.8 6.6 4.4 6.6 6.8C6.6 8.8 5.2 10 3.3 10C1.8 10 .7 9.4 0 8.3'],
  6: [6.6, 'M5 0L.7 4.9M3.3 3.4A3.3 3.3 0 1 0 3.3 10A3.3 3.3 0 1 0 3.3 3.4'],
  7: [6.5, 'M0 0H6.5L2.3 10'],
  8: [
    6.6,
    'M3.3 0A2.3 2.3 0 1 0 3.3 4.6A2.3 2.3 0 1 0 3.3 0M3.3 4.6A2.7 2.7 0 1 0 3.3 10A2.7 2.7 0 1 0 3.3 4.6',
  ],
  9: [6.6, 'M1.6 10L5.9 5.1M3.3 0A3.3 3.3 0 1 0 3.3 6.6A3.3 3.3 0 1 0 3.3 0'],
  $: [
    6.6,
    'M6.2 2.4C5.6 1.5 4.6 1 3.3 1C1.6 1 .4 1.8 .4 3.1C.4 5.9 6.6 4.3 6.6 7C6.6 8.2 5.2 9 3.4 9C1.9 9 .7 8.4 0 7.5M3.3 -.8V10.8',
  ],
  '+': [7, 'M0 5H7M3.5 1.5V8.5'],
};

// Fits the text, centred, into a box of the given width and height around (x, y).
export function letters(text, { x, y, width, height, color, weight = 1.9 }) {
  // Measured between the middles of two strokes. Half a pen sticks out from either side, so a
  // quarter of `weight` is left clear.
  const gap = weight * 1.25;
  // A character without an entry, such as a space or a small letter, becomes undefined and makes
  // the next line throw.
  const glyphs = [...text].map((letter) => LETTERS[letter]);
  // Starting at `-gap` cancels the gap after the last letter. For `II` at weight 2.6 the gap is
  // 3.25 and the run 3.27.
  const run = glyphs.reduce((sum, [wide]) => sum + wide + gap, -gap);
  // The round pen reaches half its weight past the strokes on either side, hence the added
  // `weight`. The tighter side decides: `II` in a box 38 by 34 could grow 6.47 times in width but
  // 2.70 in height, so 2.70 holds.
  const scale = Math.min(height / (10 + weight), width / (run + weight));
  // Starting half a run to the left centres the text on 0, as the -5 below does for the ten units
  // of height.
  let pen = -run / 2;
  const strokes = glyphs.map(([wide, path]) => {
    const stroke = `<path transform="translate(${pen.toFixed(2)} -5)" d="${path}"/>`;
    pen += wide + gap;
    return stroke;
  });
  // The pen is scaled along with the letters: weight 2.6 at 2.70 comes out about 7 units thick.
  return `<g transform="translate(${x} ${y}) scale(${scale.toFixed(4)})" fill="none" stroke="${color}" stroke-width="${weight}" stroke-linecap="round" stroke-linejoin="round">${strokes.join('')}</g>`;
}
