/*
 * Blows flat SVG layers up into soft, lit solids and lays them on one another. `inflate` takes a
 * layer's outline from its transparency, turns blurred nearness to the edge into height, and
 * lights the slopes with `shade`. `drawPuff` does this for the layers in turn, adds a shadow under
 * those with `cast`, and works at one and a half times the size so that the final reduction
 * smooths the edges.
 */
import sharp from 'sharp';
import { clamp, far, shade } from './light.mjs';

// Two running averages each way come close to a Gaussian and keep the precision that a relief needs.
function blur(field, size, radius) {
  let from = field;
  for (let pass = 0; pass < 4; pass++) {
    // Even passes run along the rows, odd ones down the columns.
    const [along, across] = pass % 2 ? [size, 1] : [1, size];
    const to = new Float32Array(from.length);
    for (let line = 0; line < size; line++) {
      let sum = 0;
      // The sum slides: one value enters and one leaves, so the cost does not grow with `radius`.
      // Starting at `-radius` fills the window before the first result. Values beyond the edge
      // count as zero.
      for (let i = -radius; i < size; i++) {
        if (i + radius < size) sum += from[line * across + (i + radius) * along];
        if (i - radius > 0) sum -= from[line * across + (i - radius - 1) * along];
        if (i >= 0) to[line * across + i * along] = sum / (2 * radius + 1);
      }
    }
    from = to;
  }
  return from;
}

// Blows flat artwork up into a soft solid: the further from its edge, the higher.
async function inflate(art, size, { round = 0.09, gloss = 0.5, depth = 1.1 }) {
  const flat = await sharp(Buffer.from(art)).resize(size, size).ensureAlpha().raw().toBuffer();
  const mask = new Float32Array(size * size);
  for (let i = 0; i < mask.length; i++) mask[i] = flat[i * 4 + 3] / 255;
  const near = blur(mask, size, Math.max(1, Math.round(round * size)));
  for (let i = 0; i < near.length; i++) {
    // On a straight edge the blurred mask is about 0.5, so 0.42 leaves a little height right at
    // the rim.
    const inside = clamp((near[i] - 0.42) / 0.58);
    // A quarter circle: halfway in, the height is already 0.87 of its peak. With the defaults, the
    // peak at size 100 is 19.8.
    near[i] = Math.sqrt(1 - (1 - inside) ** 2) * round * size * depth * 2;
  }
  const height = blur(near, size, Math.max(1, Math.round(size / 200)));
  const at = (x, y) => height[clamp(y, 0, size - 1) * size + clamp(x, 0, size - 1)];
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const i = (y * size + x) * 4;
      if (flat[i + 3] === 0) continue;
      // A rise to the right tilts the surface to the left. For `dy` the order is swapped, since
      // rows count downward and the lamp's y points up.
      const dx = (at(x - 1, y) - at(x + 1, y)) / 2;
      const dy = (at(x, y + 1) - at(x, y - 1)) / 2;
      const n = far(dx, dy, 1);
      const lit = shade([flat[i], flat[i + 1], flat[i + 2]], [dx / n, dy / n, 1 / n], {
        gloss,
        glow: 0.5,
      });
      // Neighbours are read from `height`, so colours can be overwritten in place; transparency
      // stays as it was.
      flat[i] = lit[0];
      flat[i + 1] = lit[1];
      flat[i + 2] = lit[2];
    }
  }
  return flat;
}

// `layers` lie on one another, each `{art, round, gloss, depth, cast}`; art is an SVG of any square size.
export async function drawPuff({ size, layers }) {
  const fine = Math.round(size * 1.5);
  const frame = { raw: { width: fine, height: fine, channels: 4 } };
  const stack = [];
  for (const layer of layers) {
    const solid = await inflate(layer.art, fine, layer);
    // The lowest layer has nothing to cast a shadow on.
    if (layer.cast && stack.length > 0) {
      const shadow = await sharp(solid, frame)
        .extractChannel(3)
        .blur(fine * 0.012)
        .linear(layer.cast, 0)
        .toColourspace('b-w')
        .raw()
        .toBuffer();
      const dark = Buffer.alloc(fine * fine * 4);
      for (let i = 0; i < shadow.length; i++) {
        dark[i * 4 + 2] = 30;
        dark[i * 4 + 3] = shadow[i];
      }
      // The shadow falls down and to the right, away from the lamp: 3 and 2 pixels for a badge 168
      // wide. `atop` keeps it on what is already drawn.
      stack.push({
        input: dark,
        ...frame,
        top: Math.round(fine * 0.012),
        left: Math.round(fine * 0.006),
        blend: 'atop',
      });
    }
    stack.push({ input: solid, ...frame });
  }
  const empty = {
    create: { width: fine, height: fine, channels: 4, background: { r: 0, g: 0, b: 0, alpha: 0 } },
  };
  // A shifted shadow would reach past the canvas, so its far edges are cut by the shift. With no
  // shift it fits as it is.
  const cut = stack.map((part) =>
    part.top
      ? sharp(part.input, frame)
          .extract({ left: 0, top: 0, width: fine - part.left, height: fine - part.top })
          .png({ compressionLevel: 0 })
          .toBuffer()
          .then((input) => ({ input, top: part.top, left: part.left, blend: part.blend }))
      : part,
  );
  const whole = await sharp(empty)
    .composite(await Promise.all(cut))
    .png({ compressionLevel: 0 })
    .toBuffer();
  return sharp(whole)
    .resize(size, size, { kernel: 'lanczos3' })
    .png({ compressionLevel: 0 })
    .toBuffer();
}
