/*
 * Draws a landscape with an emoji standing in it and serves it as a PNG, in a tall format for
 * stories and a wide one for banners. sceneUrl builds the address from a face, and the matching
 * route reads emoji and tint back out of the path and hands them to draw. The scene name ties both
 * ends together, being the path prefix as well as the key into SCENES.
 */
import type { FastifyInstance } from 'fastify';
import sharp from 'sharp';
import { arePictureParts, type PictureParts, pictureUrl, readEmoji } from '../markets/pictures';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';
import type { Face } from './world';

/** Landscapes that nobody photographed: `size` is that of the thing standing in them. */
const SCENES = {
  story: { width: 720, height: 1280, size: 475 },
  banner: { width: 1080, height: 450, size: 290 },
};
type Scene = keyof typeof SCENES;

/**
 * Borrows the address of the plain picture and swaps one segment: /pictures/ becomes
 * /story-pictures/ for a story. The prefix must match the routes below.
 */
export const sceneUrl = (sandbox: Sandbox, scene: Scene, { emoji, tint }: Face): string =>
  pictureUrl(sandbox, emoji, tint).replace('/pictures/', `/${scene}-pictures/`);

export function sceneEndpoints(app: FastifyInstance): void {
  for (const scene of ['story', 'banner'] as const) {
    app.get<{ Params: PictureParts }>(
      `/${scene}-pictures/:emoji/:tint.png`,
      async ({ params }, reply) => {
        // Has to come first, because the emoji decides what is read and the tint is written
        // straight into the SVG text.
        if (!arePictureParts(params)) throw notFound();
        // A failed read ends in the same 404 as malformed parts.
        const object = await readEmoji(params.emoji).catch(() => null);
        if (!object) throw notFound();
        const picture = await draw(scene, object, params.tint);
        return reply
          .type('image/png')
          .header('Cache-Control', 'public, max-age=86400')
          .send(picture);
      },
    );
  }
}

async function draw(scene: Scene, emoji: Buffer, tint: string): Promise<Buffer> {
  const { width, height, size } = SCENES[scene];
  const object = await sharp(emoji).resize(size).toBuffer();
  // Later shapes cover earlier ones: sky, far hill, near hill, then the shadow. The shadow grows
  // with the emoji; at size 475 its horizontal radius is 213.75.
  const land = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <defs>
      <linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stop-color="#${tint}"/><stop offset="0.72" stop-color="#ffffff"/>
      </linearGradient>
      <linearGradient id="hill" x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stop-color="#bfe3a8"/><stop offset="1" stop-color="#7fbf7a"/>
      </linearGradient>
      <radialGradient id="shade"><stop offset="0" stop-color="#1d293d" stop-opacity="0.25"/>
        <stop offset="1" stop-color="#1d293d" stop-opacity="0"/></radialGradient>
    </defs>
    <rect width="100%" height="100%" fill="url(#sky)"/>
    <ellipse cx="12%" cy="90%" rx="80%" ry="21%" fill="url(#hill)" opacity="0.7"/>
    <ellipse cx="82%" cy="97%" rx="90%" ry="22%" fill="url(#hill)"/>
    <ellipse cx="50%" cy="76%" rx="${size * 0.45}" ry="${size * 0.07}" fill="url(#shade)"/>
  </svg>`;
  // Rounded because sharp takes whole pixels. A story gets left 123, from 122.5, and top 979 - 475
  // = 504, which puts the emoji's lower edge just below the middle of its shadow. This counts on a
  // square emoji, as resize(size) sets only the width.
  const left = Math.round((width - size) / 2);
  return sharp(Buffer.from(land))
    .composite([{ input: object, left, top: Math.round(height * 0.765) - size }])
    .png()
    .toBuffer();
}
