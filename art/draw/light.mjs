// Everything solid in Murn is lit by this one lamp: high, a little left, in front.
const length = Math.hypot(-0.45, 0.78, 0.62);
export const LAMP = [-0.45 / length, 0.78 / length, 0.62 / length];
const HALF_LENGTH = Math.hypot(LAMP[0], LAMP[1], LAMP[2] + 1);
const HALF = [LAMP[0] / HALF_LENGTH, LAMP[1] / HALF_LENGTH, (LAMP[2] + 1) / HALF_LENGTH];

// Math.hypot guards against overflow and is many times slower.
export const far = (x, y, z) => Math.sqrt(x * x + y * y + z * z);
export const mix = (a, b, t) => a + (b - a) * t;
export const clamp = (x, low = 0, high = 1) => Math.min(high, Math.max(low, x));
export const smooth = (low, high, x) => {
  const t = clamp((x - low) / (high - low));
  return t * t * (3 - 2 * t);
};
export const mixColor = (a, b, t) => [mix(a[0], b[0], t), mix(a[1], b[1], t), mix(a[2], b[2], t)];

export function rgb(hex) {
  const value = Number.parseInt(hex.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

// A soft, slightly translucent surface: shade keeps its colour, the sky fills from above,
// and the rim glows where the surface turns away.
export function shade(color, normal, { gloss = 0.5, open = 1, glow = 0 } = {}) {
  const [nx, ny, nz] = normal;
  const facing = nx * LAMP[0] + ny * LAMP[1] + nz * LAMP[2];
  const lit = smooth(-0.75, 1, facing) * mix(0.55, 1, open);
  const sharp = clamp(nx * HALF[0] + ny * HALF[1] + nz * HALF[2]);
  const shine = gloss * (0.55 * sharp ** 60 + 0.16 * sharp ** 9) * open;
  const rim = (1 - clamp(nz)) ** 3 * (0.18 + 0.3 * clamp(ny * 0.5 + 0.5));
  const strength = mix(0.5 + glow * 0.3, 1.08, lit);
  const fill = [225, 240, 255];
  return color.map((channel, i) => {
    // Shaded parts stay saturated: each channel falls off by how far it is from full.
    const deep = channel * strength ** (1 + 0.7 * (1 - channel / 255));
    return clamp(mix(deep, fill[i], rim) + 255 * shine, 0, 255);
  });
}
