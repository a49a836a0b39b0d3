/*
 * Describes the whale as a solid for `drawForm`: one function gives the distance to its skin, the
 * other the colour at a point on it. Both first bring the point into the whale's own frame and
 * then use the same fins and eyes, so shape and paint stay in register. Left and right mirror each
 * other through `Math.abs(x)`.
 */
import { blend, cone, ellipsoid, turn } from './form.mjs';
import { far, mixColor, rgb, smooth } from './light.mjs';

const BACK = rgb('#caf800');
const DEEP = rgb('#7fdc1f');
const BELLY = rgb('#fbffe6');
const INK = rgb('#082416');
const BLUSH = rgb('#ffb38a');

// Murn is a small round whale. `look` turns it to the side, `nod` tips it, in radians.
export function murn({ look = 0.5, nod = 0.1 } = {}) {
  // The point is turned, not the whale; turns and shifts keep lengths, so the distances still
  // hold.
  const place = (x, y, z) => {
    const [y1, z1] = turn(y, z, nod);
    const [x2, z2] = turn(x, z1, look);
    return [x2 + 0.02, y1 + 0.06, z2];
  };
  // In its own frame the whale looks along +z; the tail rises behind it.
  const body = (x, y, z) => {
    const trunk = ellipsoid(x, y, z - 0.1, 0.66, 0.56, 0.6);
    const side = Math.abs(x);
    const stem = blend(
      cone(x, y, z, [0, -0.05, -0.35], [0, 0.22, -0.86], 0.34, 0.16),
      cone(x, y, z, [0, 0.22, -0.86], [0, 0.56, -0.98], 0.16, 0.09),
      0.12,
    );
    const [fx, fy] = turn(side - 0.2, y - 0.68, -0.45);
    const fluke = ellipsoid(fx, fy, z + 1.0, 0.25, 0.105, 0.12);
    return blend(blend(trunk, stem, 0.28), fluke, 0.1);
  };
  const fins = (x, y, z) => {
    const [fx, fy] = turn(Math.abs(x) - 0.68, y + 0.28, 0.6);
    return ellipsoid(fx, fy, z - 0.12, 0.24, 0.085, 0.15);
  };
  const eyes = (x, y, z) => ellipsoid(Math.abs(x) - 0.3, y - 0.03, z - 0.585, 0.066, 0.088, 0.06);
  return {
    distance(px, py, pz) {
      const [x, y, z] = place(px, py, pz);
      // Fins melt into the body, while a plain minimum keeps the rim of the eyes crisp.
      return Math.min(blend(body(x, y, z), fins(x, y, z), 0.07), eyes(x, y, z));
    },
    paint(px, py, pz) {
      const [x, y, z] = place(px, py, pz);
      const side = Math.abs(x);
      // The same tolerance within which `drawForm` accepts a hit.
      if (eyes(x, y, z) < 0.004) {
        const spark = far(side - 0.285, y - 0.065, 0) < 0.024;
        return { color: spark ? [255, 255, 255] : INK, gloss: 0.9 };
      }
      let color = mixColor(DEEP, BACK, smooth(-0.75, 0.15, y + z * 0.25));
      // Negative means belly. Its edge lies at y = -0.2 in the middle and drops to about -0.305 at
      // 0.5 to the side, with z at 0.
      const throat = y + 0.2 + 0.42 * side * side - 0.06 * z;
      // Blending pushes the skin out by up to 0.07 / 4 = 0.0175, so a fin's skin needs a margin.
      const isFin = fins(x, y, z) < 0.03;
      if (z > -0.3 && !isFin) color = mixColor(BELLY, color, smooth(-0.035, 0.035, throat));
      if (z > 0.2) {
        const cheek = far((side - 0.43) / 1.25, y + 0.09, 0);
        color = mixColor(BLUSH, color, smooth(0.02, 0.1, cheek) * 0.55 + 0.45);
        // The distance to a ring of radius 0.09; just its lower arc gets ink, which makes the
        // smile.
        const smile = Math.abs(far(x, y + 0.02, 0) - 0.09);
        if (y < -0.055) color = mixColor(INK, color, smooth(0.008, 0.019, smile));
      }
      return { color, gloss: 0.8, glow: throat < 0 && !isFin ? 1.5 : 1 };
    },
  };
}
