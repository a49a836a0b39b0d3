/*
 * Builds recipes for the rank badges, the venue marks and the app's own icons, keyed by the file
 * name each is to have. Badges and marks are worked out from tables, so a row added to `TIERS`
 * brings five badges. Both set their text through `letters`, which knows just the characters of
 * its own table. A badge is a plain object whose `draw` names a drawer in `draw/picture.mjs`.
 */
import { letters } from './draw/letters.mjs';
import { VENUES } from './objects.mjs';
import { flat, glow, stack, svg } from './skies.mjs';

/**
 * Corners are spaced evenly round (50, 50) and start at the top, hence the quarter turn back. A
 * different `inner` doubles the corners and pulls in the odd ones: (8, 45, 0, 37) gives 16
 * corners, 22.5 degrees apart, at 45 and 37 by turns.
 */
function polygon(points, radius, turn = 0, inner = radius) {
  const count = inner === radius ? points : points * 2;
  return Array.from({ length: count }, (_, i) => {
    const angle = (Math.PI * 2 * i) / count - Math.PI / 2 + turn;
    const reach = inner !== radius && i % 2 ? inner : radius;
    return `${i ? 'L' : 'M'}${(50 + Math.cos(angle) * reach).toFixed(2)} ${(50 + Math.sin(angle) * reach).toFixed(2)}`;
  })
    .join('')
    .concat('Z');
}
const SHIELD = 'M50 8C61 15 73 18 85 18C88 50 76 76 50 92C24 76 12 50 15 18C27 18 39 15 50 8Z';

// Each tier has its own outline and colour; the level stands on it as its numeral.
const TIERS = {
  novice: [polygon(40, 40), '#a8b7c9', '#d3dde9', '#5b6f89'],
  casual: [polygon(4, 46, 0), '#4fb583', '#8fe0b5', '#0f5c3a'],
  seasoned: [polygon(6, 43, 0), '#3f93ea', '#8cc6ff', '#0c3f7d'],
  veteran: [SHIELD, '#7c5cf0', '#b7a2ff', '#361a94'],
  elite: [polygon(8, 45, 0, 37), '#ef5d86', '#ffa6bf', '#8a1238'],
  master: [polygon(12, 46, 0, 40), '#f09a1a', '#ffd05c', '#7c4300'],
  oracle: [polygon(8, 47, 0, 35), '#9bc400', '#d9ff3d', '#2c4a00'],
};

/**
 * `level` must be 1 to 5: beyond that the numeral is undefined and `letters` throws. `grow`
 * shrinks about the centre, as a bare scale would pull the face towards (0, 0).
 */
function badge([outline, rim, face, ink], level) {
  const grow = (scale) => `translate(50 50) scale(${scale}) translate(-50 -50)`;
  return {
    draw: 'puff',
    width: 168,
    pad: 0.02,
    layers: [
      {
        art: flat(
          `<path d="${outline}" fill="${rim}" stroke="${rim}" stroke-width="7" stroke-linejoin="round"/>`,
        ),
        round: 0.04,
        gloss: 0.8,
      },
      {
        art: flat(
          `<path transform="${grow(0.78)}" d="${outline}" fill="${face}" stroke="${face}" stroke-width="7" stroke-linejoin="round"/>`,
        ),
        round: 0.03,
        cast: 0.3,
      },
      {
        art: flat(
          letters(['I', 'II', 'III', 'IV', 'V'][level - 1], {
            x: 50,
            y: 50,
            width: 38,
            height: 34,
            color: ink,
            weight: 2.6,
          }),
        ),
        round: 0.012,
        gloss: 0.3,
      },
    ],
  };
}

/**
 * Seven tiers by five levels make 35 entries, from `novice-1.png` to `oracle-5.png`.
 */
export const ranks = Object.fromEntries(
  Object.entries(TIERS).flatMap(([tier, look]) =>
    [1, 2, 3, 4, 5].map((level) => [`${tier}-${level}.png`, badge(look, level)]),
  ),
);

const initials = (name) =>
  letters(name, {
    x: 8,
    y: 8,
    width: name.length > 1 ? 10.5 : 7.5,
    height: 8,
    color: '#ffffff',
    weight: 2.2,
  });
/**
 * The mark is drawn 16 units wide; the one venue that becomes a PNG has it scaled by 3.5 to fill
 * 56.
 */
export const venues = Object.fromEntries(
  Object.entries(VENUES).map(([venue, [name, color]]) => {
    const mark = `<circle cx="8" cy="8" r="8" fill="${color}"/>${initials(name)}`;
    return venue === 'probable'
      ? ['probable.png', svg(56, 56, `<g transform="scale(3.5)">${mark}</g>`)]
      : [`${venue}.svg`, svg(16, 16, mark)];
  }),
);

const ground = glow(1024, 1024, ['#b9dcfb', '#8fc0f0', '#5b9fe6'], { x: 0.5, y: 0.2, reach: 0.95 });
const haze = glow(
  1024,
  1024,
  [
    ['#f6ffd0', 0.85],
    ['#f6ffd0', 0, 1],
  ],
  { reach: 0.46 },
);
const whale = (width) => ({ art: { draw: 'murn', pose: 'hello' }, width });

/**
 * The adaptive icon's whale is 600 wide so that it stays within the 683 that a crop leaves of
 * 1024.
 */
export const app = {
  'icon.png': stack(1024, 1024, { art: ground }, { art: haze }, whale(780)),
  // Launchers crop to the middle two thirds.
  'adaptive-icon.png': stack(1024, 1024, whale(600)),
  'splash.png': stack(1024, 1024, { art: haze, fade: 0.8 }, whale(700)),
  'notification-icon.png': { draw: 'silhouette', pose: 'front', width: 96 },
  'favicon.png': stack(
    96,
    96,
    { art: svg(96, 96, '<rect width="96" height="96" rx="22" fill="#7ab1e8"/>') },
    whale(82),
  ),
};
