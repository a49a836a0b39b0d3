/*
 * Turns a distance function into a shaded picture by marching a ray straight back through the
 * solid for each pixel. The helpers above `drawForm` build such functions: negative inside, zero
 * on the skin, positive outside. The solid also supplies `paint`, which is asked for colour and
 * surface once a ray has hit, and `shade` lights the answer.
 */
import sharp from 'sharp';
import { clamp, far, shade } from './light.mjs';

/**
 * A smooth minimum: values at least `k` apart give the smaller one, and equal values come out `k /
 * 4` lower, which fills the seam.
 */
export const blend = (a, b, k) => {
  const h = clamp(0.5 + (0.5 * (b - a)) / k);
  return b + (a - b) * h - k * h * (1 - h);
};

/**
 * An estimate, not the exact distance. At the centre it would be 0 / 0, so the smallest radius
 * stands in.
 */
export function ellipsoid(x, y, z, rx, ry, rz) {
  const near = far(x / rx, y / ry, z / rz);
  const slope = far(x / (rx * rx), y / (ry * ry), z / (rz * rz));
  return slope < 1e-6 ? -Math.min(rx, ry, rz) : (near * (near - 1)) / slope;
}

/**
 * The ends `a` and `b` must differ, or the division yields NaN.
 */
export function cone(x, y, z, a, b, ra, rb) {
  const [dx, dy, dz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
  const [px, py, pz] = [x - a[0], y - a[1], z - a[2]];
  const t = clamp((px * dx + py * dy + pz * dz) / (dx * dx + dy * dy + dz * dz));
  return far(px - dx * t, py - dy * t, pz - dz * t) - (ra + (rb - ra) * t);
}

export function turn(x, y, angle) {
  const [c, s] = [Math.cos(angle), Math.sin(angle)];
  return [c * x - s * y, s * x + c * y];
}

// Draws a solid given by its distance function, seen straight on in a square from -1 to 1.
export async function drawForm({ distance, paint }, size) {
  const fine = Math.round(size * 1.5);
  const pixels = Buffer.alloc(fine * fine * 4);
  const step = 0.003;
  for (let row = 0; row < fine; row++) {
    const y = 1 - (2 * (row + 0.5)) / fine;
    for (let column = 0; column < fine; column++) {
      const x = (2 * (column + 0.5)) / fine - 1;
      let z = 1.3;
      let gap = 1;
      // Steps are 0.85 of the gap because blended and ellipsoid distances are estimates that could
      // carry a ray through the skin.
      for (let i = 0; i < 90 && z > -1.3; i++) {
        gap = distance(x, y, z);
        if (gap < 0.0012) break;
        z -= gap * 0.85;
      }
      // Looser than the 0.0012 above, for grazing rays that run out of steps; a miss stays
      // transparent.
      if (gap >= 0.004) continue;
      const nx = distance(x + step, y, z) - distance(x - step, y, z);
      const ny = distance(x, y + step, z) - distance(x, y - step, z);
      const nz = distance(x, y, z + step) - distance(x, y, z - step);
      const n = far(nx, ny, nz) || 1;
      const normal = [nx / n, ny / n, nz / n];
      let open = 0;
      // Nearby skin makes the distance less than the reach: 0.06, 0.07 and 0.14 give (1 + 0.5 +
      // 0.5) / 3, about 0.67 open.
      for (const reach of [0.06, 0.14, 0.28]) {
        open +=
          clamp(
            distance(x + normal[0] * reach, y + normal[1] * reach, z + normal[2] * reach) / reach,
          ) / 3;
      }
      const { color, ...surface } = paint(x, y, z, normal);
      const lit = shade(color, normal, { ...surface, open });
      const at = (row * fine + column) * 4;
      pixels[at] = lit[0];
      pixels[at + 1] = lit[1];
      pixels[at + 2] = lit[2];
      pixels[at + 3] = 255;
    }
  }
  return sharp(pixels, { raw: { width: fine, height: fine, channels: 4 } })
    .resize(size, size, { kernel: 'lanczos3' })
    .png({ compressionLevel: 0 })
    .toBuffer();
}
