/**
 * Describes the app's skies, clouds, hills and masks as plain data; nothing is drawn here. The
 * helpers nest: `stops` fills the gradients of `fall` and `glow`, `svg` wraps those as recipes,
 * and `stack` and `sky` hold recipes as layers, together with clouds. The table at the end maps
 * file names to recipes. Some pieces, such as CLOUDS and PROMO_MASK, are pictures of their own and
 * also parts of others, so a change to one shows in several files.
 */
const SKY = ['#7ab1e8', '#a9cdf1', '#dbe9f6', '#f4f8fc'];

/**
 * Each layer is an object with another recipe as its `art`, and options such as `fade`, `width` or
 * `x` beside it. A whole stack can be the `art` of a further one, as CLOUDS is in the home header.
 */
export const stack = (width, height, ...layers) => ({ draw: 'stack', width, height, layers });
/**
 * The viewBox equals the size, so `body` is written in the picture's own units. It goes in
 * unescaped and must be valid SVG markup.
 */
export const svg = (width, height, body) => ({
  draw: 'svg',
  width,
  height,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`,
});

// The shape of one layer, drawn on a field of 100 by 100.
export const flat = (body) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${body}</svg>`;

/**
 * Colours without a place are spread evenly by index: four land at 0, 1/3, 2/3 and 1. A lone
 * colour needs its own place, since 0 / 0 gives NaN.
 */
const stops = (colors) =>
  colors
    .map((color, i) => {
      // Defaults stand in only for missing entries, so an opacity of 0 is kept. From `'#7ab1e8',
      // '#b4d4f3', ['#fafafa', 0, 1]` come solid stops at 0 and 0.5 and a fully clear one at 1.
      const [hex, opacity = 1, at = i / (colors.length - 1)] = Array.isArray(color)
        ? color
        : [color];
      return `<stop offset="${at}" stop-color="${hex}" stop-opacity="${opacity}"/>`;
    })
    .join('');

// Top to bottom; a colour may be [colour, opacity, place].
export const fall = (width, height, colors) =>
  svg(
    width,
    height,
    `<linearGradient id="f" x1="0" y1="0" x2="0" y2="1">${stops(colors)}</linearGradient><path fill="url(#f)" d="M0 0H${width}V${height}H0Z"/>`,
  );

// Out from a point, in parts of the picture.
export const glow = (width, height, colors, { x = 0.5, y = 0.5, reach = 0.7 } = {}) =>
  svg(
    width,
    height,
    `<radialGradient id="g" cx="${x}" cy="${y}" r="${reach}">${stops(colors)}</radialGradient><path fill="url(#g)" d="M0 0H${width}V${height}H0Z"/>`,
  );

/**
 * Carries no size, and serves here only as the `art` of a layer in a sized stack. An option that
 * is not given stays absent, so its default is up to whatever draws the clouds.
 */
const clouds = (seed, heaps, options) => ({ draw: 'clouds', seed, heaps, ...options });
/**
 * The gradient is the first layer, at the full size of the picture, and the given layers follow
 * it.
 */
const sky = (width, height, colors, ...layers) => ({
  ...stack(width, height, { art: fall(width, height, colors) }, ...layers),
  smooth: true,
});

// Wide banks of cloud on a clear ground, laid faintly over the app's sky gradients.
const bank = (seed, width, height) =>
  stack(width, height, {
    art: clouds(
      seed,
      [
        [0.16, 0.2, 0.3, 0.11],
        [0.62, 0.12, 0.26, 0.08],
        [0.86, 0.3, 0.3, 0.12],
        [0.36, 0.46, 0.34, 0.13],
        [0.78, 0.62, 0.36, 0.14],
        [0.12, 0.68, 0.3, 0.11],
      ],
      { grain: 5, soft: 0.7 },
    ),
  });

const PORTRAIT = [600, 1300];

/**
 * Used in three pictures: `clouds.png`, the home header and the home promo. The last two scale it
 * to 873.6 by 484.6 and 738 by 409, which keep its ratio of about 1.8, so a new shape here needs
 * new numbers there.
 */
const CLOUDS = sky(880, 488, ['#8ebfee', '#a9cff3', '#c9e0f6'], {
  art: clouds(
    7,
    [
      [0.08, 0.2, 0.26, 0.13],
      [0.4, 0.12, 0.2, 0.07],
      [0.78, 0.2, 0.3, 0.15],
      [0.5, 0.36, 0.34, 0.14],
      [0.12, 0.46, 0.3, 0.13],
      [0.92, 0.46, 0.3, 0.14],
    ],
    { grain: 5 },
  ),
});

// The clouds start a few units in from the left and end at 204, so the mask closes before both.
const HEADER_FADE =
  '<radialGradient id="m" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="1" gradientTransform="translate(206 36) scale(206 160)"><stop offset=".3" stop-color="#fff"/><stop offset=".62" stop-color="#fff" stop-opacity=".72"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient><path fill="url(#m)" d="M0 0H393V277.951H0Z"/>';
/**
 * The fade is placed in fixed units, so it sits alike in this mask and in the 204 high one of the
 * header clouds, whose viewBox cuts the path off. Its centre is at 36 and it reaches 160 down, so
 * it is fully clear at 196.
 */
const HEADER_MASK = svg(393, 277.951, HEADER_FADE);
/**
 * Falls from solid at the top to a quarter at the bottom. It is half as wide and high as the 738
 * by 302 clouds it masks, so both must change together to keep one ratio.
 */
const PROMO_MASK = svg(
  369,
  151,
  '<linearGradient id="m" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#fff"/><stop offset=".55" stop-color="#fff" stop-opacity=".95"/><stop offset="1" stop-color="#fff" stop-opacity=".25"/></linearGradient><path fill="url(#m)" d="M0 0H369V151H0Z"/>',
);
/**
 * A path without a `fill` is black in SVG, so this is an even 5% of black.
 */
const VEIL = svg(100, 100, '<path opacity=".05" d="M0 0H100V100H0Z"/>');
/**
 * An even 5% of black, then a pale wash that leaves the middle of the top edge clear. Straight
 * down from there it starts at 0.35 * 150.17, about 53, and is solid from 150 on. The header gives
 * it the same size and offset as CLOUDS, and the two have to move together.
 */
const CLOUD_WASH = svg(
  436.7798,
  242.3161,
  '<radialGradient id="w" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="1" gradientTransform="translate(218.39 0) scale(590.49 150.17)"><stop offset=".35" stop-color="#f1f5f9" stop-opacity="0"/><stop offset="1" stop-color="#f1f5f9"/></radialGradient><path opacity=".05" d="M0 0H437V243H0Z"/><path fill="url(#w)" d="M0 0H437V243H0Z"/>',
);

/**
 * A key may hold a subfolder. The recipe's `draw` does not settle the file type: `svg` recipes
 * stand under both .svg and .png names.
 */
export const skies = {
  'sky.png': sky(
    ...PORTRAIT,
    SKY,
    {
      art: clouds(
        11,
        [
          [0.02, 0.5, 0.34, 0.12],
          [0.98, 0.78, 0.34, 0.13],
        ],
        { soft: 0.8 },
      ),
      fade: 0.75,
    },
    {
      art: clouds(4, [
        [0.16, 1.42, 0.55, 0.26],
        [0.82, 1.58, 0.6, 0.3],
        [0.45, 1.86, 0.9, 0.34],
      ]),
      fade: 0.95,
    },
  ),
  'sky-overlay.png': stack(
    ...PORTRAIT,
    {
      art: fall(...PORTRAIT, [
        ['#ffffff', 0, 0],
        ['#ffffff', 0.05, 0.45],
        ['#ffffff', 0.5, 1],
      ]),
    },
    {
      art: clouds(
        23,
        [
          [0.5, 0.1, 0.3, 0.05],
          [0.92, 0.32, 0.26, 0.07],
        ],
        { soft: 1.2 },
      ),
      fade: 0.4,
    },
  ),
  'sky-overlay2.png': stack(...PORTRAIT, {
    art: fall(...PORTRAIT, [
      ['#eaf3fb', 0.25, 0],
      ['#f4f8fc', 0.55, 0.4],
      ['#fafafa', 0.85, 1],
    ]),
  }),
  'welcome-sky.png': sky(...PORTRAIT, ['#8fbfee', '#b8d8f5', '#e3effa', '#fafafa'], {
    art: clouds(
      31,
      [
        [0.1, 0.62, 0.36, 0.13],
        [0.94, 0.95, 0.4, 0.15],
        [0.2, 1.3, 0.4, 0.14],
      ],
      { soft: 0.8 },
    ),
    fade: 0.85,
  }),
  'clouds.png': CLOUDS,

  'home-header-mask.svg': HEADER_MASK,
  'home-header-clouds.png': {
    ...stack(
      786,
      408,
      { art: CLOUDS, width: 873.6, height: 484.6, x: 444.9, y: 170.3 },
      { art: CLOUD_WASH, width: 873.6, height: 484.6, x: 444.9, y: 170.3 },
    ),
    mask: svg(393, 204, HEADER_FADE),
    smooth: true,
  },
  'home-promo-mask.svg': PROMO_MASK,
  'home-promo-clouds.png': {
    ...stack(738, 302, { art: CLOUDS, width: 738, height: 409 }, { art: VEIL }),
    mask: PROMO_MASK,
    smooth: true,
  },
  'home-promo-hills.png': svg(
    1107,
    453,
    `<defs><linearGradient id="a" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#c9ea8a"/><stop offset="1" stop-color="#8fcf5a"/></linearGradient><linearGradient id="b" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#bdf03a"/><stop offset="1" stop-color="#6fbf3c"/></linearGradient><filter id="s"><feGaussianBlur stdDeviation="1.6"/></filter></defs><g filter="url(#s)"><path d="M-20 372C140 300 300 318 470 356S820 300 1130 322V470H-20Z" fill="url(#a)"/><path d="M-20 428C200 360 420 396 640 408S960 352 1130 372V470H-20Z" fill="url(#b)"/></g>`,
  ),
  'home-promo-ground-shade.png': svg(
    1107,
    453,
    '<linearGradient id="g" x1="0" y1="0" x2="1" y2="0"><stop stop-color="#0d4a1f" stop-opacity=".5"/><stop offset=".6" stop-color="#0d4a1f" stop-opacity="0"/></linearGradient><linearGradient id="h" x1="0" y1="0" x2="0" y2="1"><stop offset=".72" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#fff"/></linearGradient><mask id="m"><path fill="url(#h)" d="M0 0H1107V453H0Z"/></mask><path mask="url(#m)" fill="url(#g)" d="M0 0H1107V453H0Z"/>',
  ),
  'home-promo-atmosphere.png': glow(
    1107,
    453,
    [
      ['#ffffff', 0.75],
      ['#ffffff', 0.25, 0.5],
      ['#ffffff', 0, 1],
    ],
    { x: 0.72, y: 0.75, reach: 0.5 },
  ),

  'bn-sky.jpg': sky(1107, 453, ['#6fabea', '#9cc8f2', '#d3e7f9'], {
    art: clouds(
      15,
      [
        [0.66, 0.12, 0.18, 0.06],
        [0.95, 0.24, 0.22, 0.1],
        [0.5, 0.34, 0.26, 0.08],
      ],
      { grain: 4.5 },
    ),
    fade: 0.9,
  }),

  'm-hero-soft.png': bank(41, 834, 651),
  'm-hero-overlay.png': bank(43, 898, 640),
  'co-podium-soft.png': bank(47, 851, 769),
  'co-podium-overlay.png': bank(53, 917, 654),
  'pnl-cloud-overlay.png': bank(59, 900, 900),
  'public-profile/sky-soft.png': bank(61, 917, 654),
  'public-profile/sky-overlay.png': bank(67, 851, 769),

  'in-rank-sky.png': sky(800, 520, ['#8fbfee', '#c9d8f0', '#f7dccb', '#f9f5f1'], {
    art: clouds(
      71,
      [
        [0.15, 0.16, 0.28, 0.09],
        [0.82, 0.24, 0.32, 0.12],
        [0.4, 0.4, 0.34, 0.1],
      ],
      { grain: 4.5, soft: 0.7 },
    ),
    fade: 0.8,
  }),
  'lb-sky-base.jpg': sky(1080, 1350, ['#6ba8e8', '#9cc8f2', '#dfe6ec'], {
    art: clouds(73, [
      [0.06, 0.4, 0.3, 0.1],
      [0.95, 0.62, 0.34, 0.13],
      [0.2, 0.98, 0.5, 0.2],
      [0.85, 1.1, 0.5, 0.2],
    ]),
    fade: 0.9,
  }),
  'pnl-sky.png': sky(1080, 810, ['#2f6db5', '#5f9bdb', '#a8cdf0'], {
    art: clouds(
      79,
      [
        [0.72, 0.16, 0.24, 0.08],
        [0.92, 0.36, 0.26, 0.12],
        [0.55, 0.55, 0.4, 0.14],
        [0.95, 0.68, 0.4, 0.16],
      ],
      { grain: 4.5 },
    ),
    fade: 0.9,
  }),
  'trade-placement/sky.png': sky(782, 546, ['#7ab1e8', '#b4d4f3', ['#fafafa', 0, 1]], {
    art: clouds(
      83,
      [
        [0.08, 0.22, 0.26, 0.1],
        [0.9, 0.16, 0.26, 0.1],
        [0.3, 0.42, 0.2, 0.06],
      ],
      { grain: 4.5, soft: 0.7 },
    ),
    fade: 0.7,
  }),
  'bonus-hills.png': svg(
    1080,
    70,
    '<linearGradient id="a" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#c6f35a"/><stop offset="1" stop-color="#8fd43f"/></linearGradient><path fill="#a9dd6c" d="M0 40C160 4 300 12 470 30S820 2 1080 24V70H0Z"/><path fill="url(#a)" d="M0 58C220 24 420 44 600 46S900 22 1080 40V70H0Z"/>',
  ),
};
