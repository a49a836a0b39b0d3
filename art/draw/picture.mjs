/*
 * Turns a recipe into the bytes of a picture file. `makePicture` picks the format by the file's
 * ending, and `drawPicture` picks the drawer by the recipe's `draw`. A stack goes back through
 * `drawPicture` for each of its layers, so stacks can hold any drawer's work, other stacks
 * included. Whale recipes read finished poses from the folder `poses`, so the results of
 * `drawPose` must be saved there first. Intermediate pictures are uncompressed PNGs, since they
 * are decoded again at once.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import sharp from 'sharp';
import { drawClouds } from './cloud.mjs';
import { drawForm } from './form.mjs';
import { mix, mixColor, rgb, smooth } from './light.mjs';
import { lineIcon } from './line.mjs';
import { murn } from './murn.mjs';
import { drawPuff } from './puff.mjs';

const { resolve } = createRequire(import.meta.url);
const CLEAR = { r: 0, g: 0, b: 0, alpha: 0 };

// Gives an object's greys a colour and leaves its colours and its white as they are.
async function dye(object, color) {
  const { data, info } = await sharp(object)
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  const deep = rgb(color);
  for (let i = 0; i < data.length; i += 4) {
    // The spread between the strongest and weakest channel tells grey from colour: up to 30 is
    // dyed fully, from 70 on not at all.
    const [high, low] = [
      Math.max(...data.subarray(i, i + 3)),
      Math.min(...data.subarray(i, i + 3)),
    ];
    const grey = 1 - smooth(30, 70, high - low);
    const tone = smooth(60, 215, high);
    // Dark greys become a deep shade, middle ones approach the colour, and from 215 up the result
    // is white. At tone 0.5 the light end has moved just 0.125 towards white.
    const dyed = mixColor(
      [deep[0] * 0.55, deep[1] * 0.55, deep[2] * 0.7],
      mixColor(deep, [255, 255, 255], tone ** 3),
      tone,
    );
    for (let c = 0; c < 3; c++) data[i + c] = mix(data[i + c], dyed[c], grey);
  }
  return sharp(data, { raw: info }).png({ compressionLevel: 0 }).toBuffer();
}

// Fits an object into a frame, leaving `pad` of the frame free on each side.
async function frame(object, { width, height = width, pad = 0, fit = 'contain' }) {
  // For width 168 and pad 0.02 the inside is 161; of the 7 left over, 3 go to the left and 4 to
  // the right.
  const inner = [Math.round(width * (1 - 2 * pad)), Math.round(height * (1 - 2 * pad))];
  // Trimming first makes `pad` count from the artwork itself and not from empty space around it.
  const body = await sharp(object)
    .trim({ threshold: 1 })
    .resize(...inner, { fit, background: CLEAR })
    .png({ compressionLevel: 0 })
    .toBuffer();
  const [left, top] = [Math.floor((width - inner[0]) / 2), Math.floor((height - inner[1]) / 2)];
  return sharp(body)
    .extend({
      left,
      top,
      right: width - inner[0] - left,
      bottom: height - inner[1] - top,
      background: CLEAR,
    })
    .png({ compressionLevel: 0 })
    .toBuffer();
}

// Places one picture on another, centred at (x, y); what reaches over the edge is cut off.
async function place(part, poses, canvas) {
  const { art, turn = 0, blur = 0, fade = 1, flip = false } = part;
  const width = Math.round(part.width ?? canvas.width);
  // A part with a width alone gets a square box; without either it covers the canvas.
  const height = Math.round(part.height ?? part.width ?? canvas.height);
  const { x = canvas.width / 2, y = canvas.height / 2 } = part;
  let image = sharp(await drawPicture({ ...art, width, height }, poses));
  // sharp applies operations in an order of its own, so a step that must follow another starts
  // from a rendered buffer.
  if (flip) image = sharp(await image.flop().png({ compressionLevel: 0 }).toBuffer());
  if (turn)
    image = sharp(
      await image.rotate(turn, { background: CLEAR }).png({ compressionLevel: 0 }).toBuffer(),
    );
  if (blur) {
    // Room of three times the blur lets the soft edge run out before the picture ends.
    const room = Math.ceil(blur * 3);
    const wide = await image
      .extend({ top: room, bottom: room, left: room, right: room, background: CLEAR })
      .png({ compressionLevel: 0 })
      .toBuffer();
    image = sharp(await sharp(wide).blur(blur).png({ compressionLevel: 0 }).toBuffer());
  }
  if (fade < 1)
    image = sharp(
      await image
        .ensureAlpha()
        .linear([1, 1, 1, fade], [0, 0, 0, 0])
        .png({ compressionLevel: 0 })
        .toBuffer(),
    );
  // Turning and blurring enlarge the picture, so its size is read back here before it is centred.
  const { data, info } = await image
    .png({ compressionLevel: 0 })
    .toBuffer({ resolveWithObject: true });
  const left = Math.round(x - info.width / 2);
  const top = Math.round(y - info.height / 2);
  // sharp refuses an overlay larger than its canvas. A part 60 wide, centred at 10 on a canvas of
  // 100, starts at -20: its first 20 columns are cut off and 40 are placed at 0.
  const cut = {
    left: Math.max(0, -left),
    top: Math.max(0, -top),
    width: Math.min(info.width, canvas.width - left) - Math.max(0, -left),
    height: Math.min(info.height, canvas.height - top) - Math.max(0, -top),
  };
  // A part wholly outside gives an empty list, which `stack` spreads into nothing.
  if (cut.width <= 0 || cut.height <= 0) return [];
  return [
    {
      input: await sharp(data).extract(cut).png({ compressionLevel: 0 }).toBuffer(),
      left: Math.max(0, left),
      top: Math.max(0, top),
    },
  ];
}

/**
 * Keys are the values of a recipe's `draw`. `line` has no entry: such recipes work just for `.svg`
 * files, which `makePicture` answers before it comes here.
 */
const drawers = {
  async emoji(recipe) {
    const object = readFileSync(resolve(`@lobehub/fluent-emoji-3d/assets/${recipe.code}.webp`));
    return frame(recipe.dye ? await dye(object, recipe.dye) : object, recipe);
  },
  murn: (recipe, poses) => frame(readFileSync(`${poses}/${recipe.pose}.png`), recipe),
  // A puff is blown up in a square of the longer side and then fitted into the frame.
  puff: async (recipe) =>
    frame(
      await drawPuff({ size: Math.max(recipe.width, recipe.height ?? 0), layers: recipe.layers }),
      recipe,
    ),
  svg: ({ svg, width, height = width }) =>
    sharp(Buffer.from(svg))
      .resize(width, height, { fit: 'fill' })
      .png({ compressionLevel: 0 })
      .toBuffer(),
  // The higher density renders the vector large before it is scaled to size, which keeps its edges
  // sharp.
  crypto: ({ name, width }) =>
    sharp(resolve(`cryptocurrency-icons/svg/color/${name}.svg`), { density: 300 })
      .resize(width, width)
      .png({ compressionLevel: 0 })
      .toBuffer(),
  // Android keeps only the transparency of a notification icon, so the face is cut out of it.
  async silhouette({ pose, width }, poses) {
    const shape = await frame(readFileSync(`${poses}/${pose}.png`), { width, pad: 0.04 });
    const pixels = await sharp(shape).ensureAlpha().raw().toBuffer();
    for (let i = 0; i < pixels.length; i += 4) {
      // Green tells the face from the skin: the ink's green is 36, the back's 248 before shading.
      if (pixels[i + 1] < 110) pixels[i + 3] = 0;
      pixels.fill(255, i, i + 3);
    }
    return sharp(pixels, { raw: { width, height: width, channels: 4 } })
      .png({ compressionLevel: 0 })
      .toBuffer();
  },
  clouds: drawClouds,
  async stack({ width, height = width, layers, mask }, poses) {
    const parts = [];
    // Layers are awaited one by one, as their order in the list is their order from bottom to top.
    for (const part of layers) parts.push(...(await place(part, poses, { width, height })));
    if (mask) {
      // `dest-in` keeps what lies below where the mask is opaque, so the mask has to come last.
      parts.push({
        input: await drawPicture({ ...mask, width, height }, poses),
        blend: 'dest-in',
      });
    }
    return sharp({ create: { width, height, channels: 4, background: CLEAR } })
      .composite(parts)
      .png({ compressionLevel: 0 })
      .toBuffer();
  },
};

// The whale is a solid and takes seconds to draw, so each pose is drawn once and shared.
export const POSES = {
  hello: { look: 0.42, nod: 0.12 },
  front: { look: 0, nod: 0.1 },
  away: { look: -0.62, nod: 0.22 },
};
/**
 * A name missing from `POSES` does not fail: `murn` then uses its default look and nod.
 */
export const drawPose = (pose) => drawForm(murn(POSES[pose]), 640);

function drawPicture(recipe, poses) {
  return drawers[recipe.draw](recipe, poses);
}

export async function makePicture(file, recipe, poses) {
  if (file.endsWith('.svg')) return Buffer.from(recipe.svg ?? lineIcon(recipe));
  const image = sharp(await drawPicture(recipe, poses));
  // JPEG has no transparency, so clear parts are laid on white.
  if (file.endsWith('.jpg'))
    return image.flatten({ background: '#ffffff' }).jpeg({ quality: 84, mozjpeg: true }).toBuffer();
  // A palette would show as grain in a full-size sky.
  if (recipe.smooth) return image.png({ compressionLevel: 9, adaptiveFiltering: true }).toBuffer();
  return image.png({ palette: true, quality: 92, effort: 3, dither: 1 }).toBuffer();
}
