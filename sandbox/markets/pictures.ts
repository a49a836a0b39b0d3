/*
 * Draws and serves the pictures of markets: an emoji or a coin on a tinted square. `pictureUrl`
 * writes the address, and the route checks its two parts, draws the picture and keeps it in a
 * bounded cache. One hook remembers the origin of the latest request for `pictureUrl` to use;
 * another rewrites picture addresses in outgoing text to the origin of the request being answered.
 */
import { readFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import sharp from 'sharp';
import { createBoundedCache } from '../../src/lib/boundedCache';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';

const SIZE = 320;
/**
 * Resolving the package's own file finds its folder wherever it is installed.
 */
const EMOJI = join(dirname(require.resolve('@lobehub/fluent-emoji-3d/package.json')), 'assets');
const APP_PICTURES = join(__dirname, '../../assets/murn');

/**
 * Spreading goes by code point, so an emoji outside the basic plane stays whole: '🏀' gives
 * '1f3c0', and 'BTC' gives '0042-0054-0043'.
 */
const codeOf = (emoji: string): string =>
  [...emoji].map((letter) => (letter.codePointAt(0) ?? 0).toString(16).padStart(4, '0')).join('-');

/** A coin goes by its symbol and wears the app's own picture. */
const COIN_PICTURES = new Map(
  ['BTC', 'ETH', 'SOL', 'XRP'].map((symbol) => [
    codeOf(symbol),
    join(APP_PICTURES, `m-thumb-${symbol.toLowerCase()}.png`),
  ]),
);

/** The parts of a picture's address. */
export type PictureParts = { emoji: string; tint: string };

/**
 * Matches these paths under whatever host they were stored with; the group keeps the path, so only
 * the origin is replaced.
 */
const KEPT_PICTURE =
  /https?:\/\/[^/"\s]+(\/uploads\/[0-9a-f-]{36}|\/(?:banner-)?pictures\/[0-9a-f-]+\/[0-9a-f]{6}\.png)/g;

/**
 * The emoji part becomes a file name in `readEmoji` and the tint goes into the SVG. Allowing just
 * hex digits and hyphens keeps dots, slashes and quotes out of both.
 */
export const arePictureParts = ({ emoji, tint }: PictureParts): boolean =>
  /^[0-9a-f-]{1,80}$/.test(emoji) && /^[0-9a-f]{6}$/.test(tint);

/**
 * A code without a file rejects, which the route turns into a 404.
 */
export const readEmoji = (code: string): Promise<Buffer> =>
  readFile(COIN_PICTURES.get(code) ?? join(EMOJI, `${code}.webp`));

/** The address under which somebody last reached the sandbox: a phone and a browser use their own. */
const origins = new WeakMap<Sandbox, string>();

/**
 * `tint` comes with its leading '#', which has no place in the address. The local origin serves
 * until a first request has come in.
 */
export const pictureUrl = (sandbox: Sandbox, emoji: string, tint: string): string =>
  `${origins.get(sandbox) ?? 'http://localhost:8080'}/pictures/${codeOf(emoji)}/${tint.slice(1)}.png`;

export function pictureEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const drawn = createBoundedCache<string, Promise<Buffer>>({ max: 1000 });
  app.addHook('onRequest', async (request) => {
    origins.set(sandbox, `${request.protocol}://${request.host}`);
  });
  // Accounts and posts keep whole addresses, from when the sandbox may have had another port.
  app.addHook('onSend', async (request, _reply, payload) =>
    typeof payload === 'string'
      ? payload.replace(KEPT_PICTURE, `${request.protocol}://${request.host}$1`)
      : payload,
  );
  app.get<{ Params: PictureParts }>('/pictures/:emoji/:tint.png', async ({ params }, reply) => {
    const { emoji, tint } = params;
    if (!arePictureParts(params)) throw new Refusal(404, 'NOT_FOUND');
    const key = `${emoji}/${tint}`;
    const picture = drawn.get(key) ?? draw(emoji, tint);
    // The promise is stored before the drawing is done, so requests that arrive meanwhile wait for
    // the same one.
    drawn.set(key, picture);
    try {
      const bytes = await picture;
      return reply.type('image/png').header('Cache-Control', 'public, max-age=86400').send(bytes);
    } catch {
      // A failed drawing must leave the cache, or its rejection would answer later requests for
      // the same picture.
      drawn.delete(key);
      throw new Refusal(404, 'NOT_FOUND');
    }
  });
}

async function draw(emoji: string, tint: string): Promise<Buffer> {
  // The emoji is 224 pixels wide, which leaves 48 on either side.
  const object = await sharp(await readEmoji(emoji))
    .resize(Math.round(SIZE * 0.7))
    .toBuffer();
  // The shadow's centre lies at 86% of 320, about pixel 275, just below the foot of a square emoji
  // that ends at 272.
  const sky = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}">
    <defs>
      <linearGradient id="sky" x1="0" y1="0" x2="0.6" y2="1">
        <stop offset="0" stop-color="#ffffff"/><stop offset="1" stop-color="#${tint}"/>
      </linearGradient>
      <radialGradient id="shade"><stop offset="0" stop-color="#1d293d" stop-opacity="0.22"/>
        <stop offset="1" stop-color="#1d293d" stop-opacity="0"/></radialGradient>
    </defs>
    <rect width="100%" height="100%" fill="url(#sky)"/>
    <ellipse cx="50%" cy="86%" rx="31%" ry="6%" fill="url(#shade)"/>
  </svg>`;
  return sharp(Buffer.from(sky))
    .composite([{ input: object, gravity: 'center' }])
    .png()
    .toBuffer();
}
