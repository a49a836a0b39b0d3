/*
 * Serves phone-sized story pictures, drawn on request from an emoji and a tint. A face becomes an
 * address under `/story-pictures/`; the route checks its two parts, reads the emoji's image and
 * lays it over a landscape made as SVG. Nothing is stored here: the same address gives the same
 * scene again.
 */
import type { FastifyInstance } from 'fastify';
import sharp from 'sharp';
import { arePictureParts, type PictureParts, pictureUrl, readEmoji } from '../markets/pictures';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';
import type { Face } from './world';

const WIDTH = 720;
const HEIGHT = 1280;

/**
 * Borrows the address of the plain picture and swaps the first `/pictures/` in it, so the rest of
 * the path must keep fitting the route below.
 */
export const storyPictureUrl = (sandbox: Sandbox, { emoji, tint }: Face): string =>
  pictureUrl(sandbox, emoji, tint).replace('/pictures/', '/story-pictures/');

/** A picture that fills a phone, for stories that nobody photographed. */
export function storyPictureEndpoints(app: FastifyInstance): void {
  app.get<{ Params: PictureParts }>(
    '/story-pictures/:emoji/:tint.png',
    async ({ params }, reply) => {
      // Must come before the read and the drawing: the emoji picks what is read, and the tint goes
      // into the SVG text unescaped.
      if (!arePictureParts(params)) throw notFound();
      // A failed read of whatever kind is answered as not found.
      const object = await readEmoji(params.emoji).catch(() => null);
      if (!object) throw notFound();
      const picture = await draw(object, params.tint);
      return reply.type('image/png').header('Cache-Control', 'public, max-age=86400').send(picture);
    },
  );
}

async function draw(emoji: Buffer, tint: string): Promise<Buffer> {
  const size = Math.round(WIDTH * 0.66);
  const object = await sharp(emoji).resize(size).toBuffer();
  const scene = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">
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
    <ellipse cx="50%" cy="76%" rx="30%" ry="2.6%" fill="url(#shade)"/>
  </svg>`;
  // With these sizes the object is 475 wide and starts at x = 123; if square, it spans y = 504 to
  // 979, its foot within the shade.
  const left = Math.round((WIDTH - size) / 2);
  return sharp(Buffer.from(scene))
    .composite([{ input: object, left, top: Math.round(HEIGHT * 0.765) - size }])
    .png()
    .toBuffer();
}
