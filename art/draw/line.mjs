import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

const { resolve } = createRequire(import.meta.url);
const INK = '#1d293d';

// Line icons share one pen, whatever set or hand they come from.
export function lineIcon({
  icon,
  path,
  color = INK,
  width = 24,
  height = width,
  view = '0 0 24 24',
  pen = 2,
  fill = 'none',
}) {
  const strokes = icon
    ? readFileSync(resolve(`lucide-static/icons/${icon}.svg`), 'utf8').replace(
        /^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g,
        '',
      )
    : path;
  // Metro takes the last width on the root for the picture's own, stroke-width included.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${view}"><g fill="${fill}" stroke="${color}" stroke-width="${pen}" stroke-linecap="round" stroke-linejoin="round">${strokes.replace(/\s*\n\s*/g, '')}</g></svg>\n`;
}
