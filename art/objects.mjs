/*
 * Builds a table from picture file names to recipes, which say what to draw, how wide and in which
 * layers. Small builders make single things such as an emoji, a coin or a medal; others place
 * these on a canvas with stack, back to front; the table at the end calls them while the module
 * loads. A constant must therefore stand above the first statement that runs code needing it,
 * though a function body may name one declared further down. The builders keep no state between
 * calls, so one recipe can serve several pictures.
 */
import { letters } from './draw/letters.mjs';
import { flat, glow, stack, svg } from './skies.mjs';
import { balloon } from './teams.mjs';

/**
 * Options are spread last, so they can add fields or replace earlier ones: emoji(BASKETBALL, 134,
 * { height: 149 }) gives width 134 and height 149. Without options nothing is added.
 */
const emoji = (code, width = 256, options) => ({ draw: 'emoji', code, width, ...options });
/**
 * A missing width is handed on as undefined, which makes emoji use its default of 256. The dye
 * stands after the caller's options, so no caller can change it. BALLOT is declared below, which
 * works because it is read only when ballot is called.
 */
const ballot = (width, options) => emoji(BALLOT, width, { ...options, dye: '#3f8fef' });
const murn = (pose, width = 256, options) => ({ draw: 'murn', pose, width, ...options });

const BALLOT = '1f5f3-fe0f';
const CLAPPER = '1f3ac';
const FOOTBALL = '1f3c8';
const BASKETBALL = '1f3c0';
const TROPHY = '1f3c6';
const GEM = '1f48e';
const STAR = '2b50';
const PHONE = '1f4f1';
const GIFT = '1f381';

// A thick coin: rim, sunk face, and what `mark` draws raised on it.
function coin({ rim, face, mark }, width = 256) {
  // The face of radius 39 lies on the rim of radius 48 and leaves a ring 9 wide. The mark is whole
  // SVG markup, drawn around 50, 50. A coin takes no options, so the table sets a height by
  // spreading the result into a new object.
  return {
    draw: 'puff',
    width,
    layers: [
      { art: flat(`<circle cx="50" cy="50" r="48" fill="${rim}"/>`), round: 0.035, gloss: 0.7 },
      {
        art: flat(`<circle cx="50" cy="50" r="39" fill="${face}"/>`),
        round: 0.02,
        gloss: 0.4,
        cast: 0.3,
      },
      { art: flat(mark), round: 0.016, cast: 0.35, gloss: 0.6 },
    ],
  };
}
const sign = (text, color = '#ffffff', size = 40) =>
  letters(text, { x: 50, y: 50, width: size, height: size, color, weight: 2.3 });

/**
 * The strokes are drawn around 0, 0, so that the turn of 12 degrees happens about the sign's own
 * middle before it moves to 50, 50. Up and down it reaches 23 plus half the stroke, 26.5, inside
 * the face's 39.
 */
const BITCOIN = {
  rim: '#f28a12',
  face: '#ffa62e',
  mark: '<g transform="translate(50 50) rotate(12)" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"><path d="M-9 -16V16H4A8.4 8.4 0 0 0 4 -1H-9M-9 -16H2A7.5 7.5 0 0 1 2 -1M-14 -16H-9M-14 16H-9M-4 -16V-23M4 -16V-23M-4 16V23M4 16V23"/></g>',
};
const ETHER = {
  rim: '#5269d6',
  face: '#7d95f5',
  mark: '<g fill="#fff"><path d="M50 20L69 51L50 62L31 51Z"/><path d="M32 57L50 68L68 57L50 82Z"/></g>',
};
/**
 * The bars have 6 units between them, of which the outline takes 1.5 on either side, leaving 3.
 * The middle bar sets its own fill and stroke to override the white it would inherit from the
 * group.
 */
const SOLANA = {
  rim: '#7a35e0',
  face: '#a468ff',
  mark: '<g fill="#fff" stroke="#fff" stroke-width="3" stroke-linejoin="round"><path d="M38 32H70L62 40H30Z"/><path d="M30 46H62L70 54H38Z" fill="#c9ffe9" stroke="#c9ffe9"/><path d="M38 60H70L62 68H30Z"/></g>',
};
/**
 * The lower curve mirrors the upper about y 50. They come closest at 44 and 56, so a stroke of 7.5
 * leaves 4.5 units of face between them.
 */
const RIPPLE = {
  rim: '#23292f',
  face: '#4a545e',
  mark: '<path d="M32 31L41 40Q50 48 59 40L68 31M32 69L41 60Q50 52 59 60L68 69" fill="none" stroke="#fff" stroke-width="7.5" stroke-linecap="round"/>',
};
// Stands for coins as well as for all other money.
const VOLUME = {
  ...BITCOIN,
  mark: '<path d="M35 66V55M50 66V44M65 66V33" fill="none" stroke="#fff" stroke-width="10" stroke-linecap="round"/>',
};
const DOLLAR = { rim: '#a8d400', face: '#caf800', mark: sign('$', '#2c5200', 44) };

// A pale balloon whose knot shows behind a round photo laid over it.
const shell = {
  draw: 'puff',
  width: 384,
  layers: [
    {
      art: flat(
        '<path d="M44.5 95Q50 91 55.5 95L52.5 87H47.5Z" fill="#86b7e6" stroke="#86b7e6" stroke-width="2.5" stroke-linejoin="round"/>',
      ),
      round: 0.015,
    },
    {
      art: flat('<ellipse cx="50" cy="49" rx="39.5" ry="40.5" fill="#a4cdf4"/>'),
      round: 0.12,
      gloss: 0.9,
    },
  ],
  pad: 0.045,
};
// `frame` trims a picture to its content, so the shell carries its own room around it.
const aroundPhoto = stack(400, 400, { art: shell, x: 200, y: 214, width: 376 });

/**
 * One width serves for both sides, so the result is square. A canvas of another size than 192 must
 * pass its own, as venueFace does with 96 and tile with 480.
 */
const backdrop = (inner, outer, width = 192) =>
  glow(width, width, [inner, outer], { x: 0.4, y: 0.25, reach: 0.85 });
const face = (code, inner, outer) =>
  stack(192, 192, { art: backdrop(inner, outer) }, { art: emoji(code), width: 138, y: 100 });
/**
 * The letters are bare markup, so they are wrapped in an svg of the canvas's size before stack
 * places them. The colours come from the caller and not from VENUES, so a change there leaves
 * these faces as they are.
 */
const venueFace = (text, inner, outer) =>
  stack(
    96,
    96,
    { art: backdrop(inner, outer, 96) },
    {
      art: svg(
        96,
        96,
        letters(text, { x: 48, y: 48, width: 46, height: 42, color: '#ffffff', weight: 2.3 }),
      ),
    },
  );

// An interest: one object large, two of its kind behind it.
const tile = (inner, outer, [front, left, right]) =>
  stack(
    480,
    480,
    { art: backdrop(inner, outer, 480) },
    { art: left, width: 150, x: 96, y: 128, turn: -18, blur: 2, fade: 0.85 },
    { art: right, width: 130, x: 392, y: 112, turn: 16, blur: 3, fade: 0.8 },
    { art: front, width: 290, x: 244, y: 288, turn: -6 },
  );

const avatar = (art) => stack(256, 256, { art, width: 196 });

/**
 * The ribbon comes first so that the disc hides its lower ends: the straps stop at y 40, while the
 * disc, centred at 62 with radius 35, starts at 27. A mark must be drawn around 50, 62, not 50, 50
 * as on a coin, and fit the inner radius of 27.
 */
const medal = (inner, outer, mark) => ({
  draw: 'puff',
  width: 256,
  layers: [
    { art: flat(`<path d="M32 4H47L56 40H38ZM68 4H53L44 40H62Z" fill="#4b9bf0"/>`), round: 0.015 },
    {
      art: flat(`<circle cx="50" cy="62" r="35" fill="${outer}"/>`),
      round: 0.04,
      cast: 0.3,
      gloss: 0.7,
    },
    { art: flat(`<circle cx="50" cy="62" r="27" fill="${inner}"/>`), round: 0.02, cast: 0.25 },
    { art: flat(mark), round: 0.014, cast: 0.35 },
  ],
});
/**
 * Ten points around 50, 62, the middle of a medal, in turn about 19 and 9.5 away from it. The grey
 * bonus star doubles the path and then shifts it, so y 43 becomes 86 - 70.5 = 15.5 and 77.3
 * becomes 84.1, which leaves nearly equal room above and below.
 */
const STAR_PATH =
  'M50 43L55.6 54.3L68 56.1L59 64.9L61.1 77.3L50 71.4L38.9 77.3L41 64.9L32 56.1L44.4 54.3Z';

/**
 * Here the mark is path data alone, put into a d attribute; coin, medal and shield take whole
 * elements instead, and the two kinds cannot be exchanged.
 */
const disc = (inner, mark) => ({
  draw: 'puff',
  width: 288,
  layers: [
    { art: flat(`<circle cx="50" cy="50" r="47" fill="${inner}"/>`), round: 0.08, gloss: 0.8 },
    {
      art: flat(
        `<path d="${mark}" fill="none" stroke="#fff" stroke-width="11" stroke-linecap="round" stroke-linejoin="round"/>`,
      ),
      round: 0.025,
      cast: 0.3,
    },
  ],
});
const DONE = disc('#3ecf63', 'M30 52L44 66L71 36');
const FAILED = disc('#f4595b', 'M35 35L65 65M65 35L35 65');

/**
 * Outer comes before inner, the reverse of medal and backdrop; a swap raises no error and only
 * exchanges the colours. The inner outline is the outer one drawn in by about 10 units: the right
 * side goes from 87 to 77, the tip from 95 to 83.
 */
const shield = (outer, inner, mark) => ({
  draw: 'puff',
  width: 320,
  layers: [
    {
      art: flat(
        `<path d="M50 5C62 14 74 17 87 17C90 52 78 80 50 95C22 80 10 52 13 17C26 17 38 14 50 5Z" fill="${outer}"/>`,
      ),
      round: 0.05,
      gloss: 0.8,
    },
    {
      art: flat(
        `<path d="M50 17C59 23 68 25.5 77 26C78 51 69 72 50 83C31 72 22 51 23 26C32 25.5 41 23 50 17Z" fill="${inner}"/>`,
      ),
      round: 0.025,
      cast: 0.25,
    },
    { art: flat(mark), round: 0.018, cast: 0.35 },
  ],
});
const TICK = (color) =>
  `<path d="M36 51L46.5 61.5L65 40" fill="none" stroke="${color}" stroke-width="8.5" stroke-linecap="round" stroke-linejoin="round"/>`;

// Venues are balloons with an initial in their colour, never anyone's own mark.
export const VENUES = {
  polymarket: ['P', '#2e5cff'],
  kalshi: ['K', '#12b886'],
  manifold: ['M', '#5b4fe0'],
  limitless: ['L', '#2aa876'],
  predict: ['PR', '#6e57f9'],
  opinion: ['O', '#f2683c'],
  probable: ['PB', '#e0467c'],
  myriad: ['MY', '#1f9ac9'],
  hyperliquid: ['H', '#1f8f80'],
  prophetx: ['PX', '#3b4a63'],
};
/**
 * These have cards written out by hand, so the end of the table skips them and generates a balloon
 * picture for the other seven venues. A venue added to VENUES gets its picture by itself; one also
 * named here needs its own entry.
 */
const WITH_OWN_CARD = ['polymarket', 'kalshi', 'manifold'];
/**
 * The key must exist in VENUES: for an unknown one the destructuring throws while the module
 * loads.
 */
const venueBalloon = (venue) => {
  const [name, color] = VENUES[venue];
  return balloon({ name, color, alt: color });
};
// `middle` and `spread` are parts of the width: a wide picture keeps its balloons clear of the price.
const bunch = (venue, width, height, { middle = 0.5, spread = 0.27 } = {}) =>
  stack(
    width,
    height,
    {
      art: venueBalloon(venue),
      width: height * 0.46,
      x: width * (middle - spread),
      y: height * 0.42,
      turn: -14,
      blur: 2.5,
      fade: 0.7,
    },
    {
      art: venueBalloon(venue),
      width: height * 0.36,
      x: width * (middle + spread),
      y: height * 0.3,
      turn: 14,
      blur: 3,
      fade: 0.6,
    },
    { art: venueBalloon(venue), width: height * 0.9, x: width * middle, y: height * 0.54, turn: 8 },
  );
/**
 * On the 538 by 288 card the front balloon is centred at 0.46 × 538 = 247 and the right one at
 * 371. The right one is 0.36 × 288 = 104 wide, so before its turn it ends near 423 and leaves 115
 * clear; with the defaults it would end near 466.
 */
const WIDE = { middle: 0.46, spread: 0.23 };
const header = (art) => stack(285, 288, { art, width: 262, turn: -8 });

/**
 * Places are worked out from the index and not by chance, so each load gives the same markup. As
 * make.mjs redraws a picture when the digest of its recipe changes, random places would mean a new
 * drawing at every run.
 */
const confetti = (size) => {
  // The fill below cycles with a fixed 5: a sixth colour would stay unused, and removing one would
  // give some bits the fill "undefined".
  const colors = ['#caf800', '#4b9bf0', '#ffb02e', '#ff7a90', '#a468ff'];
  const bits = Array.from({ length: 26 }, (_, i) => {
    // In radians, about 137.5 degrees, so neighbours in the list land far apart and the bits do
    // not line up in spokes.
    const angle = i * 2.4;
    // The remainder runs 0, 7, 4, 1 and so on through all ten digits before it repeats, so the
    // reach varies from 0.3 to 0.453 of the size. At 542 that is 163 to 246, which keeps the bits
    // outside the disc placed 250 wide over them.
    const reach = size * (0.3 + (0.17 * ((i * 7) % 10)) / 10);
    // The ring is flattened to 0.9 of its height to fit: the highest a bit's centre can get is
    // 0.43 - 0.453 × 0.9 = 0.022 of the size from the top, and without the 0.9 it would pass the
    // edge.
    const [x, y] = [
      size / 2 + Math.cos(angle) * reach,
      size * 0.43 + Math.sin(angle) * reach * 0.9,
    ];
    // Each bit is drawn around 0, 0 so that it turns about its own middle; SVG applies the
    // rotation first and the move after it. Half a turn covers every slant of a rectangle: for i =
    // 4, 188 becomes 8.
    return `<rect x="-${size * 0.011}" y="-${size * 0.018}" width="${size * 0.022}" height="${size * 0.036}" rx="${size * 0.008}" fill="${colors[i % 5]}" transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) rotate(${(i * 47) % 180})"/>`;
  });
  return svg(size, size, bits.join(''));
};

const halo = (width) =>
  glow(
    width,
    width,
    [
      ['#ffffe6', 0.9],
      ['#f6ffc4', 0.4, 0.55],
      ['#f6ffc4', 0, 1],
    ],
    { reach: 0.5 },
  );

/**
 * The rectangles nest at 14, 20 and 38 from the edge, and their corner radii shrink along with
 * them, 92, 86 and 70, so the frame stays nearly even in thickness round the corners. The pill is
 * centred: 225 + 150 / 2 = 300.
 */
const phone = stack(600, 1200, {
  art: svg(
    600,
    1200,
    '<defs><linearGradient id="s" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#7ab1e8"/><stop offset="1" stop-color="#e9f3fb"/></linearGradient></defs><rect x="14" y="14" width="572" height="1172" rx="92" fill="#1d293d"/><rect x="20" y="20" width="560" height="1160" rx="86" fill="#0b1220"/><rect x="38" y="38" width="524" height="1124" rx="70" fill="url(#s)"/><rect x="225" y="62" width="150" height="42" rx="21" fill="#0b1220"/>',
  ),
});

/**
 * Lets a body be drawn on a 100-unit grid, which the scale of 1.28 stretches over the 128 canvas.
 */
const logo = (body) => svg(128, 128, `<g transform="scale(1.28)">${body}</g>`);
const disk = (color, body) => logo(`<circle cx="50" cy="50" r="50" fill="${color}"/>${body}`);
const crypto = (name) => ({ draw: 'crypto', name, width: 128 });

/**
 * A slash in a key puts the picture in a subfolder. The entries spread in at the end stand last,
 * so they would win over an earlier entry of the same name. Their names come from the keys of
 * VENUES, so renaming a key also renames a file: myriad gives trade-placement/myriad-balloon.png,
 * 384 by 312.
 */
export const objects = {
  'murn-glow.png': stack(
    600,
    600,
    { art: halo(600), fade: 0.8 },
    { art: murn('hello'), width: 520 },
  ),
  'welcome-bubble.png': aroundPhoto,
  'welcome-bubble-photo.png': aroundPhoto,
  'pr-bubble-shell.png': aroundPhoto,
  'public-profile/avatar-shell.png': aroundPhoto,

  'obj-hollywood.png': emoji(CLAPPER),
  'obj-football.png': emoji(FOOTBALL),
  'obj-trophy.png': emoji(TROPHY),
  'obj-blue.png': emoji(GEM),
  'obj-vote.png': ballot(),
  'obj-basketball.png': emoji(BASKETBALL),

  'avatar-pk-bg.png': backdrop('#b9defb', '#6ea9e4'),
  'avatar-pk-murn.png': avatar(murn('hello')),
  'avatar-pk-crystal.png': avatar(emoji('1f52e')),
  'avatar-pk-diamond.png': avatar(emoji(GEM)),
  'avatar-pk-clover.png': avatar(emoji('1f340')),
  'avatar-pk-whale.png': avatar(emoji('1f433')),
  'avatar-pk-star.png': avatar(emoji(STAR)),
  'avatar-pk-trophy.png': avatar(emoji(TROPHY)),
  'avatar-pk-phone.png': avatar(emoji(PHONE)),

  'avatar-a.png': face('1f98a', '#fff0dd', '#ffc48f'),
  'avatar-b.png': face('1f43c', '#e3f7d8', '#9fdc8c'),
  'avatar-o1.png': face('1f42f', '#fdf3c8', '#f6cf63'),
  'avatar-o2.png': face('1f438', '#f0e6fd', '#c4a1f4'),
  'avatar-o3.png': face('1f981', '#dff2fe', '#8fc0ee'),
  'avatar-o5.png': face('1f435', '#ffe3ea', '#f7a3b8'),

  'tile-memes.png': tile('#fdf3c8', '#f6cf63', [emoji('1f602'), emoji('1f438'), emoji('1f680')]),
  'tile2-sports.jpg': tile('#d9ebfb', '#8fbcee', [
    emoji(BASKETBALL),
    emoji(FOOTBALL),
    emoji('26bd'),
  ]),
  'tile2-politics.jpg': tile('#f0e9fd', '#bda4ec', [emoji('1f3db-fe0f'), ballot(), emoji('1f5fd')]),
  'tile2-news.jpg': tile('#e9eef5', '#a9bdd6', [emoji('1f4f0'), emoji('1f30d'), emoji('1f4a5')]),
  'tile2-memes.jpg': tile('#fdf3c8', '#f6cf63', [emoji('1f602'), emoji('1f438'), emoji('1f680')]),
  'tile2-crypto.jpg': tile('#fde9d3', '#f7b573', [coin(BITCOIN), coin(ETHER), coin(SOLANA)]),
  'tile2-celebs.jpg': tile('#ffe3ef', '#f2a3c7', [
    emoji('1f3a4'),
    emoji(CLAPPER),
    emoji('1f576-fe0f'),
  ]),
  'tile2-science.jpg': tile('#d9f7ef', '#86d7c3', [emoji('1f52c'), emoji('1f9ec'), emoji('1fa90')]),
  'iphone-mock.png': phone,
  'notif-icon3.png': stack(
    192,
    192,
    { art: backdrop('#a9d2fa', '#5a9fe6') },
    { art: murn('hello'), width: 164 },
  ),

  'home-header-sports.png': emoji(BASKETBALL, 134, { height: 149 }),
  'home-header-vote.png': ballot(238, { height: 247 }),
  'home-header-bitcoin.png': { ...coin(BITCOIN, 128), height: 142 },
  'home-promo-murn.png': murn('hello', 420),
  'home-promo-distant-murn.png': murn('away', 200),
  'murn-coin.png': coin(DOLLAR, 192),

  'bn-streaks.png': svg(
    1107,
    453,
    '<defs><linearGradient id="s" x1="0" x2="1"><stop stop-color="#fff" stop-opacity="0"/><stop offset=".6" stop-color="#fff" stop-opacity=".8"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient><filter id="b"><feGaussianBlur stdDeviation="9"/></filter></defs><g fill="url(#s)" filter="url(#b)" transform="rotate(-14 553 226)"><path d="M300 40H1200V66H300ZM420 150H1260V204H420ZM260 290H1180V312H260ZM500 380H1300V430H500Z"/></g>',
  ),
  'bn-nba-court.png': svg(
    1107,
    453,
    '<defs><linearGradient id="w" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#f6cf9b"/><stop offset="1" stop-color="#e2a15e"/></linearGradient></defs><path d="M0 330Q553 268 1107 318V453H0Z" fill="url(#w)"/><g fill="none" stroke="#fff" stroke-opacity=".85" stroke-width="6"><path d="M0 352Q553 290 1107 340"/><ellipse cx="800" cy="398" rx="210" ry="46"/><path d="M590 453L640 310M980 322L1040 453"/></g>',
  ),
  'bn-nba-player.png': stack(
    560,
    453,
    { art: murn('hello'), width: 400, x: 300, y: 236 },
    { art: emoji(BASKETBALL), width: 170, x: 110, y: 330 },
  ),
  'bn-vote-blur.png': stack(256, 256, { art: ballot(), width: 200, blur: 5 }),
  'bn-nfl-field.png': svg(
    1107,
    453,
    '<defs><linearGradient id="w" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#a6dc6b"/><stop offset="1" stop-color="#5fb243"/></linearGradient></defs><path d="M0 330Q553 268 1107 318V453H0Z" fill="url(#w)"/><g fill="none" stroke="#fff" stroke-opacity=".8" stroke-width="6"><path d="M60 453L190 318M300 453L390 303M553 453L590 297M806 453L790 300M1050 453L980 308"/></g>',
  ),
  'bn-nfl-ball.png': emoji(FOOTBALL),

  'chain-ethereum.png': crypto('eth'),
  'chain-base.png': disk(
    '#2b5cff',
    letters('B', { x: 51, y: 50, width: 40, height: 46, color: '#ffffff', weight: 2.2 }),
  ),
  'chain-polygon.png': crypto('matic'),
  'chain-bnb.png': crypto('bnb'),
  'chain-solana.png': crypto('sol'),
  'token-usdc.png': crypto('usdc'),
  'token-usdt.png': crypto('usdt'),
  'token-eth.png': crypto('eth'),
  'token-pol.png': crypto('matic'),
  'token-bnb.png': crypto('bnb'),
  'token-sol.png': crypto('sol'),

  'm-thumb-split.png': emoji('2696-fe0f'),
  'm-thumb-republicans.png': emoji('1f418'),
  'm-thumb-democrats.png': emoji('1facf'),
  'm-thumb-btc.png': coin(BITCOIN),
  'm-thumb-eth.png': coin(ETHER),
  'm-thumb-sol.png': coin(SOLANA),
  'm-thumb-xrp.png': coin(RIPPLE),
  'm-thumb-lakers.png': balloon({ name: 'LAL', color: '#552583', alt: '#FDB927' }),
  'm-thumb-voting.png': ballot(),
  'm-team-gsw.png': balloon({ name: 'GSW', color: '#1D428A', alt: '#FFC72C' }),
  'm-team-lal.png': balloon({ name: 'LAL', color: '#552583', alt: '#FDB927' }),

  'm-avatar-bg.png': backdrop('#dff2fe', '#8fc0ee'),
  'm-avatar-murn.png': murn('hello', 256, { pad: 0.02 }),
  // Every venue's but Kalshi's, so that it names none.
  'm-face1.png': stack(
    96,
    96,
    { art: backdrop('#6f92ff', '#2e5cff', 96) },
    {
      art: svg(
        96,
        96,
        '<path d="M25 62L42 45L54 56L72 34" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" stroke-linejoin="round"/>',
      ),
    },
  ),
  'm-face2.png': venueFace('K', '#45d6a8', '#0e9f74'),
  'm-face3.png': face('1f98a', '#fff0dd', '#ffc48f'),
  'm-hero-sticker1.png': emoji('2601-fe0f'),
  'm-hero-sticker2.png': emoji(STAR),

  // Cards enlarge it by a third.
  'se-browse-trending.png': stack(256, 256, { art: emoji('26bd'), width: 164 }),
  'se-browse-volume.png': coin(VOLUME),
  'se-browse-newest.png': emoji('1f680'),
  'search-browse-trending.png': emoji('1f525', 252, { height: 306 }),
  'search-browse-volume.png': emoji('1f4b0', 262, { height: 274 }),
  'search-browse-newest.png': emoji('1f4a1', 222, { height: 292 }),
  'search-browse-closing.png': emoji('23f3', 200, { height: 293 }),
  'market-politics.png': emoji('1f3db-fe0f'),
  'market-culture.png': emoji('1f3ad'),

  // Seen through a 95 by 96 window that starts 13 across and 58 down.
  'co2-envelope.png': stack(363, 651, {
    art: emoji('1f48c'),
    x: 181,
    y: 318,
    width: 256,
    turn: -6,
  }),
  'co2-venue1.png': venueFace('P', '#6f92ff', '#2e5cff'),
  'co2-venue2.png': venueFace('K', '#45d6a8', '#0e9f74'),

  'gd-avatar.png': stack(
    192,
    192,
    { art: backdrop('#eaffb0', '#b5e000') },
    { art: emoji('1f6e1-fe0f'), width: 124 },
  ),
  'gi-banner.png': stack(
    1080,
    420,
    { art: glow(1080, 420, ['#cfe6fb', '#7ab1e8'], { x: 0.5, y: 1.1, reach: 1 }) },
    {
      art: {
        draw: 'clouds',
        seed: 91,
        grain: 7,
        heaps: [
          [0.14, 0.3, 0.3, 0.12],
          [0.86, 0.28, 0.34, 0.13],
          [0.5, 0.42, 0.5, 0.1],
        ],
      },
      fade: 0.9,
    },
    { art: murn('hello'), width: 230, x: 800, y: 205 },
    { art: murn('away'), width: 96, x: 590, y: 130, blur: 1, fade: 0.9 },
    { art: emoji(TROPHY), width: 110, x: 210, y: 150, turn: -12, fade: 0.95 },
  ),
  'gi-badge-honor.png': medal(
    '#ffd257',
    '#f5a623',
    `<path d="${STAR_PATH}" fill="#fff7da" stroke="#fff7da" stroke-width="3" stroke-linejoin="round"/>`,
  ),
  'gi-badge-volume.png': medal(
    '#8fd0ff',
    '#3c8ee8',
    '<path d="M39 74V64M50 74V52M61 74V58" stroke="#fff" stroke-width="7.5" stroke-linecap="round"/>',
  ),
  'gi-badge-year.png': medal(
    '#d9fa4d',
    '#9fcc00',
    letters('1', { x: 49, y: 62, width: 20, height: 32, color: '#375800', weight: 2.8 }),
  ),

  'in-hero-coin.png': coin(DOLLAR),
  'in-hero-murn.png': murn('hello', 384),
  'in-rank-art.png': stack(
    384,
    384,
    { art: emoji(TROPHY), width: 250, x: 215, y: 200, turn: 8 },
    { art: emoji(STAR), width: 92, x: 70, y: 96, turn: -16 },
    { art: murn('away'), width: 120, x: 76, y: 288 },
  ),
  'in-cat-crypto.png': coin(BITCOIN),
  'in-cat-politics.png': ballot(),
  'in-cat-sports.png': emoji(BASKETBALL),

  'pnl2-coin.png': coin(DOLLAR, 320),
  'pnl2-murn.png': murn('hello', 384),
  'pnl2-murn-big.png': murn('hello', 640),
  'pnl2-vote.png': ballot(),
  'pnl2-streak.png': emoji('1f525'),
  'pnl2-row-balloon.png': { ...balloon({ name: '+', color: '#7ab1e8', alt: '#caf800' }) },
  'pnl2-podium.png': emoji(TROPHY),
  'rf-phone.png': emoji(PHONE),
  'rf-coin.png': coin(DOLLAR, 320),
  'rf-vote.png': ballot(),
  'rf-balloon.png': emoji('1f388'),
  'pnl-murn.png': murn('hello', 384),
  'pnl-murn-small.png': murn('away', 192),

  'pr-avatar.png': avatar(murn('hello')),
  'pr-invite-balloon.png': emoji('1f48c'),
  'pr-key-art.png': emoji('1f511'),

  'av-murn.png': avatar(murn('hello')),
  'av72.png': avatar(emoji('1f984')),
  'av73.png': avatar(emoji('1f419')),
  'av74.png': avatar(emoji('1f98b')),
  'av75.png': avatar(emoji('1f41d')),
  'av43.png': avatar(emoji('1f422')),
  'av62.png': avatar(emoji('1f989')),
  'av58.png': avatar(emoji('1f427')),

  'bonus-dollar10.png': coin({
    rim: '#f0a91f',
    face: '#ffc94a',
    mark: letters('$10', { x: 50, y: 50, width: 56, height: 30, color: '#fffbe8', weight: 2.4 }),
  }),
  'bonus-gift.png': emoji(GIFT),
  'bonus-shield.png': shield('#a8d400', '#caf800', TICK('#2c5200')),
  'bonus-shield-grey.png': shield('#a9b8ca', '#cad5e2', TICK('#ffffff')),
  'bonus-star-grey.png': {
    draw: 'puff',
    width: 256,
    layers: [
      {
        art: flat(
          `<path transform="translate(-50 -70.5) scale(2)" d="${STAR_PATH}" fill="#b4c2d3" stroke="#b4c2d3" stroke-width="6" stroke-linejoin="round"/>`,
        ),
        round: 0.06,
        gloss: 0.7,
      },
    ],
  },
  'tr-confirmation-success.png': DONE,
  'tr-confirmation-loading.png': emoji('23f3'),

  'trade-placement/scanning-header.png': header(emoji('1f52d')),
  'trade-placement/success.png': stack(
    542,
    542,
    { art: confetti(542) },
    { art: DONE, width: 250, x: 271, y: 222 },
  ),
  'trade-placement/won.png': header(emoji(TROPHY)),
  'trade-placement/resolved.png': header(emoji('1f3c1')),
  'trade-placement/failed.png': header(FAILED),
  'trade-placement/polymarket-badge.svg': svg(
    18,
    18,
    `<circle cx="9" cy="9" r="9" fill="#2e5cff"/>${letters('P', { x: 9.3, y: 9, width: 8, height: 9, color: '#ffffff' })}`,
  ),
  'trade-placement/polymarket-header.png': header(venueBalloon('polymarket')),
  'trade-placement/polymarket-card.png': bunch('polymarket', 538, 288, WIDE),
  'trade-placement/kalshi-header.png': header(venueBalloon('kalshi')),
  'trade-placement/kalshi-card.png': bunch('kalshi', 432, 288),
  'rt-asset2.png': header(venueBalloon('manifold')),
  'trade-placement/manifold-card.png': bunch('manifold', 556, 288, WIDE),
  ...Object.fromEntries(
    Object.keys(VENUES)
      .filter((venue) => !WITH_OWN_CARD.includes(venue))
      .map((venue) => [`trade-placement/${venue}-balloon.png`, bunch(venue, 384, 312)]),
  ),
};
