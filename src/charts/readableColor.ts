/**
 * Darkens hex colours until they stand out from a background, and measures how far apart two
 * colours look. Darkening goes through HSL and lowers lightness alone, testing each step by its
 * contrast ratio; the result is cached. Comparison goes through linear RGB to OKLab, once as is
 * and once for each of two simulated kinds of colour blindness. Text that isn't a 3- or 6-digit
 * hex colour passes through the darkening unchanged and gives no difference.
 */
export const CHART_BACKGROUND = '#d4e9f9';

const MARK_CONTRAST = 3;
const TEXT_CONTRAST = 4.5;
const LIGHTNESS_STEP = 0.02;
const DARKEST = 0.08;

/** From when on two lines can be told apart: OKLab distances times 100, and degrees of hue. */
export const APART = { normal: 15, colorBlind: 8, hue: 30, chroma: 0.08 };

type Triple = [number, number, number];
type Matrix = [Triple, Triple, Triple];

export type ColorDifference = { normal: number; colorBlind: number; hue: number | null };

function parseHex(text: string): Triple | null {
  const digits = /^#([0-9a-f]{3}|[0-9a-f]{6})$/i.exec(text.trim())?.[1];
  if (!digits) return null;
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const value = Number.parseInt(full, 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

const toHex = (color: Triple) =>
  `#${color.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;

/**
 * The callers pass different knees, but no whole channel falls between them: 10 / 255 is about
 * 0.0392, below both, and 11 / 255 is about 0.0431, above both.
 */
const linear = (channel: number, knee: number) => {
  const share = channel / 255;
  return share <= knee ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
};

function luminance([red, green, blue]: Triple): number {
  const [r, g, b] = [linear(red, 0.03928), linear(green, 0.03928), linear(blue, 0.03928)];
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

/**
 * The order of the colours doesn't matter; the result runs from 1 for equal luminance to 21 for
 * black on white.
 */
export function contrast(a: Triple, b: Triple): number {
  const [one, other] = [luminance(a), luminance(b)];
  return (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);
}

function toHsl(color: Triple): Triple {
  const [red, green, blue] = [color[0] / 255, color[1] / 255, color[2] / 255];
  const largest = Math.max(red, green, blue);
  const smallest = Math.min(red, green, blue);
  const lightness = (largest + smallest) / 2;
  const spread = largest - smallest;
  // Greys leave here, before the divisions by a spread of zero.
  if (spread === 0) return [0, 0, lightness];
  const saturation = spread / (lightness <= 0.5 ? largest + smallest : 2 - largest - smallest);
  // Starts from the case where blue is largest. In #168754 green is, so (84 - 22) / 113 + 2 gives
  // 2.55 sixths, a hue of about 0.42 turns.
  let sixths = (red - green) / spread + 4;
  if (largest === red) sixths = (green - blue) / spread + (green < blue ? 6 : 0);
  else if (largest === green) sixths = (blue - red) / spread + 2;
  return [sixths / 6, saturation, lightness];
}

function hueChannel(p: number, q: number, turn: number): number {
  const hue = turn < 0 ? turn + 1 : turn > 1 ? turn - 1 : turn;
  if (hue < 1 / 6) return p + (q - p) * 6 * hue;
  if (hue < 1 / 2) return q;
  return hue < 2 / 3 ? p + (q - p) * (2 / 3 - hue) * 6 : p;
}

function fromHsl(hue: number, saturation: number, lightness: number): Triple {
  if (saturation === 0) {
    const grey = Math.round(lightness * 255);
    return [grey, grey, grey];
  }
  // q is the largest channel and p the smallest; their mean is the lightness.
  const q =
    lightness < 0.5
      ? lightness * (1 + saturation)
      : lightness + saturation - lightness * saturation;
  const p = 2 * lightness - q;
  const channel = (turn: number) => Math.round(hueChannel(p, q, turn) * 255);
  return [channel(hue + 1 / 3), channel(hue), channel(hue - 1 / 3)];
}

function darken(text: string, background: string, ratio: number): string {
  const color = parseHex(text);
  const ground = parseHex(background);
  if (!color || !ground || contrast(color, ground) >= ratio) return text;
  const [hue, saturation, own] = toHsl(color);
  // Hue and saturation stay as they are. If no lightness above DARKEST reaches the ratio, the text
  // comes back as it was, so a caller can't take the ratio for granted.
  for (let lightness = own; lightness > DARKEST; lightness -= LIGHTNESS_STEP) {
    const darker = fromHsl(hue, saturation, lightness);
    if (contrast(darker, ground) >= ratio) return toHex(darker);
  }
  return text;
}

const darkened = new Map<string, string>();

export function darkenTo(text: string, background: string, ratio: number): string {
  const key = `${text}|${background}|${ratio}`;
  let result = darkened.get(key);
  if (result === undefined) {
    result = darken(text, background, ratio);
    darkened.set(key, result);
  }
  return result;
}

/** The colour, darkened just enough to be seen as a line, dot or outline. */
export const readableChartColor = (color: string, background = CHART_BACKGROUND) =>
  darkenTo(color, background, MARK_CONTRAST);

/** The colour, darkened just enough to be read as text. */
export const readableTextColor = (color: string, background = CHART_BACKGROUND) =>
  darkenTo(color, background, TEXT_CONTRAST);

const apply = (matrix: Matrix, [a, b, c]: Triple): Triple => [
  matrix[0][0] * a + matrix[0][1] * b + matrix[0][2] * c,
  matrix[1][0] * a + matrix[1][1] * b + matrix[1][2] * c,
  matrix[2][0] * a + matrix[2][1] * b + matrix[2][2] * c,
];

const RGB_TO_CONES: Matrix = [
  [0.4122214708, 0.5363325363, 0.0514459929],
  [0.2119034982, 0.6806995451, 0.1073969566],
  [0.0883024619, 0.2817188376, 0.6299787005],
];
const CONES_TO_LAB: Matrix = [
  [0.2104542553, 0.793617785, -0.0040720468],
  [1.9779984951, -2.428592205, 0.4505937099],
  [0.0259040371, 0.7827717662, -0.808675766],
];
/**
 * Applied to linear RGB. Each row sums to about 1, so a grey stays grey, but the negative weights
 * can push a channel below 0 or above 1, which is why the result is clamped before use.
 */
const PROTANOPIA: Matrix = [
  [0.152286, 1.052583, -0.204868],
  [0.114503, 0.786281, 0.099216],
  [-0.003882, -0.048116, 1.051998],
];
const DEUTERANOPIA: Matrix = [
  [0.367322, 0.860646, -0.227968],
  [0.280085, 0.672501, 0.047413],
  [-0.01182, 0.04294, 0.968881],
];

const each = ([a, b, c]: Triple, change: (value: number) => number): Triple => [
  change(a),
  change(b),
  change(c),
];

/**
 * The cube root must come between the two matrices. Greys give three equal cone values and so end
 * with the last two components near zero.
 */
const toLab = (color: Triple) => apply(CONES_TO_LAB, each(apply(RGB_TO_CONES, color), Math.cbrt));

const distance = (a: Triple, b: Triple) => 100 * Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);

function hueDifference(one: Triple, other: Triple): number | null {
  // Near grey the angle is mostly noise, so there is no hue to compare.
  if (Math.hypot(one[1], one[2]) < APART.chroma) return null;
  if (Math.hypot(other[1], other[2]) < APART.chroma) return null;
  const turn = Math.abs(Math.atan2(one[2], one[1]) - Math.atan2(other[2], other[1]));
  const degrees = (turn * 180) / Math.PI;
  // A difference of 350 degrees is 10 the short way round.
  return Math.min(degrees, 360 - degrees);
}

export function colorDifference(a: string, b: string): ColorDifference | null {
  const [first, second] = [parseHex(a), parseHex(b)];
  if (!first || !second) return null;
  const one = each(first, (channel) => linear(channel, 0.04045));
  const other = each(second, (channel) => linear(channel, 0.04045));
  const seenWith = (sight: Matrix) => {
    const seen = (color: Triple) =>
      toLab(each(apply(sight, color), (value) => Math.min(1, Math.max(0, value))));
    return distance(seen(one), seen(other));
  };
  const [oneLab, otherLab] = [toLab(one), toLab(other)];
  // The colour-blind value is the smaller of the two simulated distances, so a pair must hold up
  // for both kinds of sight.
  return {
    normal: distance(oneLab, otherLab),
    colorBlind: Math.min(seenWith(PROTANOPIA), seenWith(DEUTERANOPIA)),
    hue: hueDifference(oneLab, otherLab),
  };
}

/** Whether two lines can be told apart on a chart, by colour-blind people too. */
export function linesApart(a: string, b: string): boolean {
  // Compares the colours as they are drawn, after darkening, which can bring a light pair closer
  // together.
  const difference = colorDifference(readableChartColor(a), readableChartColor(b));
  if (!difference) return false;
  const { normal, colorBlind, hue } = difference;
  return (
    normal >= APART.normal && colorBlind >= APART.colorBlind && (hue === null || hue >= APART.hue)
  );
}
