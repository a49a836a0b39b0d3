import { type ColorValue, processColor } from 'react-native';

const BAND = { red: 250, green: 250, blue: 250, alpha: 0.92 };

/** Opacities of the band from its top edge, through the end of its solid part, to its lower edge. */
const STEPS = [1, 1, 0.84, 0.5, 0.16, 0] as const;

type Stops<T> = [T, T, T, T, T, T];

/**
 * The band's fill, with a veil over it when given, faded out over the taper. A plain colour seen
 * through a mask is the same as that colour in the mask's opacities, so no mask is needed.
 */
export function taperedFill(solid: number, taper: number, veil?: ColorValue) {
  const { red, green, blue, alpha } = veil === undefined ? BAND : over(channels(veil), BAND);
  const height = solid + taper;
  const start = height > 0 ? solid / height : 0;
  const step = (1 - start) / 4;
  return {
    height,
    colors: STEPS.map(
      (opacity) => `rgba(${red},${green},${blue},${round(alpha * opacity)})`,
    ) as Stops<string>,
    locations: [0, start, start + step, start + 2 * step, start + 3 * step, 1] as Stops<number>,
  };
}

type Channels = typeof BAND;

function channels(color: ColorValue): Channels {
  const argb = processColor(color);
  if (typeof argb !== 'number') return BAND;
  return {
    red: (argb >>> 16) & 255,
    green: (argb >>> 8) & 255,
    blue: argb & 255,
    alpha: (argb >>> 24) / 255,
  };
}

function over(top: Channels, below: Channels): Channels {
  const alpha = top.alpha + below.alpha * (1 - top.alpha);
  const mix = (channel: 'red' | 'green' | 'blue') =>
    Math.round((top[channel] * top.alpha + below[channel] * below.alpha * (1 - top.alpha)) / alpha);
  return { red: mix('red'), green: mix('green'), blue: mix('blue'), alpha };
}

const round = (value: number) => Math.round(value * 1000) / 1000;
