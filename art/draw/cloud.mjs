/*
 * Paints clouds into a small pixel field and scales the result up. A first pass turns the heaps
 * and several octaves of knobs into a density and a relief. A second pass needs both fields
 * complete, because it looks from each pixel up and to the left, towards the light, to find shadow
 * and slope. The noise depends on position and `seed` alone, so a recipe gives the same cloud
 * again.
 */
import sharp from 'sharp';
import { blend } from './form.mjs';
import { clamp, far, mixColor, rgb, smooth } from './light.mjs';

const SUNLIT = [255, 255, 255];
const UNDERSIDE = rgb('#b0cdec');

/**
 * `Math.imul` keeps the products in 32 bits; the final `>>> 0` makes the hash unsigned, so that
 * `knobs` can use its two halves as offsets from 0 up to 1.
 */
function scatter(x, y, seed) {
  let h = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(seed, 1274126177);
  h = Math.imul(h ^ (h >>> 13), 1103515245);
  return (h ^ (h >>> 16)) >>> 0;
}

// Nearness to scattered points: round knobs, as cloud tops have them.
function knobs(x, y, seed) {
  // Neighbouring cells are enough: a point two cells away is at least 1 off and would add nothing.
  const [cx, cy] = [Math.floor(x), Math.floor(y)];
  let nearest = 9;
  for (let j = -1; j <= 1; j++) {
    for (let i = -1; i <= 1; i++) {
      const h = scatter(cx + i, cy + j, seed);
      const dx = cx + i + (h & 65535) / 65536 - x;
      const dy = cy + j + (h >>> 16) / 65536 - y;
      nearest = Math.min(nearest, dx * dx + dy * dy);
    }
  }
  return 1 - Math.min(1, nearest);
}

// `heaps` are [x, y, half width, half height] in parts of the picture's width.
export async function drawClouds({
  width,
  height,
  heaps,
  seed = 1,
  grain = 3.2,
  soft = 0.5,
  lift = 1.6,
}) {
  // Work is done at most 620 wide: 1240 by 800 is computed as 620 by 400.
  const scale = Math.min(1, 620 / width);
  const [w, h] = [Math.round(width * scale), Math.round(height * scale)];
  const density = new Float32Array(w * h);
  const relief = new Float32Array(w * h);
  for (let row = 0; row < h; row++) {
    // Divided by the width, not the height, because heaps are measured in parts of the width.
    const y = row / w;
    for (let column = 0; column < w; column++) {
      const x = column / w;
      let shape = -1;
      for (const [hx, hy, rx, ry] of heaps) {
        // Below its centre a heap has 0.55 of its half height, which flattens the base.
        const dy = (y - hy) / (y > hy ? ry * 0.55 : ry);
        shape = -blend(-shape, far((x - hx) / rx, dy, 0) - 1, 0.25);
      }
      // With the default `lift` no density could arise here: detail reaches at most 0.907, and
      // -0.675 + 0.187 * 1.6 is still negative.
      if (shape < -0.75) continue;
      let detail = 0;
      let weight = 0.5;
      let step = grain;
      for (let octave = 0; octave < 5; octave++) {
        detail += weight * knobs(x * step + octave * 7.3, y * step * 1.15, seed + octave);
        weight *= 0.46;
        step *= 2.1;
      }
      relief[row * w + column] = shape * 0.5 + detail;
      density[row * w + column] = smooth(0, soft, shape * 0.9 + (detail - 0.72) * lift);
    }
  }
  const pixels = Buffer.alloc(w * h * 4);
  const reach = w / 170;
  for (let row = 0; row < h; row++) {
    for (let column = 0; column < w; column++) {
      const here = density[row * w + column];
      const at = (row * w + column) * 4;
      let shadow = 0;
      let away = reach;
      // Nine samples, from 1 to about 16.5 times `reach`; later ones stand for longer stretches
      // and weigh more.
      for (let i = 0; i < 9 && here > 0; i++) {
        const sx = Math.round(column - away * 0.45);
        const sy = Math.round(row - away * 0.9);
        shadow += density[Math.max(0, sy) * w + Math.max(0, sx)] * (away / reach) ** 0.25;
        away *= 1.42;
      }
      let facing = 0;
      // Standing higher than the ground towards the light counts as facing it.
      for (const step of [3, 8, 18]) {
        const [sx, sy] = [Math.max(0, Math.round(column - step * 0.5)), Math.max(0, row - step)];
        if (here > 0) facing += relief[row * w + column] - relief[sy * w + sx];
      }
      const light = 0.42 + Math.exp(-shadow * 0.2) * 0.6 + facing * 1.5;
      const color = mixColor(UNDERSIDE, SUNLIT, clamp(light));
      pixels[at] = color[0];
      pixels[at + 1] = color[1];
      pixels[at + 2] = color[2];
      pixels[at + 3] = 255 * here;
    }
  }
  return sharp(pixels, { raw: { width: w, height: h, channels: 4 } })
    .blur(0.6)
    .resize(width, height, { kernel: 'cubic' })
    .png({ compressionLevel: 0 })
    .toBuffer();
}
