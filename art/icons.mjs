/*
 * Lists the app's small vector icons as recipes under their file names. There are two kinds:
 * `line` names an icon of the shared line set, or brings a path for it, and leaves the drawing to
 * `lineIcon`; `shape` wraps ready-made figures into finished SVG text at once. `makePicture` tells
 * them apart by the `svg` field, which the first kind lacks. The helpers before the list fix the
 * sizes and colours that recur, so that many entries need no more than a name and a preset.
 */
import { letters } from './draw/letters.mjs';

/**
 * Reaches the recipes that name it. The two inbox figures below write the same grey out in their
 * own text and have to be changed by hand.
 */
const MID = '#62748e';
const WHITE = '#ffffff';
/**
 * The dark ink for signs on lime, such as the plus in its circle and the letter on the token; it
 * equals `INK` in `draw/murn.mjs`.
 */
const LIME_INK = '#082416';

/**
 * What `options` leaves out comes from `lineIcon`: dark ink, 24 pixels, a pen of 2. The pen is
 * measured in units of the view, not in pixels, so at width 16 it is 2 * 16 / 24, about 1.3 pixels
 * thick. That is why some small icons ask for a heavier pen: 3 at width 12 gives 1.5. A wrong icon
 * name goes unnoticed here and fails when the picture is made and its file is read.
 */
const line = (icon, options) => ({ draw: 'line', icon, ...options });
/**
 * The view box equals the size, so coordinates in `svg` are pixels at natural size. The root sets
 * `fill="none"`, which figures inherit: one without a fill or stroke of its own stays invisible.
 * `more` is put straight after an attribute and must therefore begin with a space. The text is
 * final: `makePicture` returns it as it stands, and a width added to the recipe would not change
 * the file.
 */
const shape = (width, height, svg, more = '') => ({
  draw: 'svg',
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" fill="none"${more}>${svg}</svg>\n`,
});
/**
 * Half the size serves as centre and radius alike, so the disc touches all four sides: size 10
 * gives a radius of 5 round (5, 5). A stroke would be cut off at the edges.
 */
const dot = (color, size = 10) =>
  shape(size, size, `<circle cx="${size / 2}" cy="${size / 2}" r="${size / 2}" fill="${color}"/>`);
/**
 * Presets are spread into each recipe and not changed, so many icons can share one. To add to a
 * preset, spread it first and put the extra options after it, since later keys win.
 */
const small = { width: 16 };
/**
 * For icons in the muted grey; without it `lineIcon` would use its dark ink.
 */
const quiet = { width: 16, color: MID };

/**
 * With no icon name, `lineIcon` draws `path` instead. The ball is laid out on the same grid of 24
 * as the line set, so it takes the same pen: a radius of 10 plus half the pen reaches from 1 to
 * 23. Two entries below share this one recipe, and a change here shows in both.
 */
const BASKETBALL = line(undefined, {
  ...small,
  path: '<circle cx="12" cy="12" r="10"/><path d="M2 12h20M12 2v20M5 5c3.6 3.4 3.6 10.6 0 14M19 5c-3.6 3.4-3.6 10.6 0 14"/>',
});

/**
 * Bare figures without a root, to be wrapped by `shape` at 12 by 9. Fill and stroke share one
 * colour, so the stroke merely thickens the crown and rounds its points. With its half unit of
 * stroke it spans 0.6 to 11.4 across and 0.2 to 8.7 down, which just fits that box; a heavier
 * stroke would be clipped.
 */
const CROWN =
  '<path d="M1.1 2.2L3.5 4.1L6 .7L8.5 4.1L10.9 2.2L10.1 7.4Q10 8.2 9.2 8.2H2.8Q2 8.2 1.9 7.4Z" fill="#375800" stroke="#375800" stroke-width="1" stroke-linejoin="round"/>';

// The two walls of a podium block, a lit and a shaded one; callers lay its top over their upper edge.
function pedestal(width, height, id) {
  // The walls meet in the middle and begin `slant` below the top of the picture, which leaves that
  // strip empty for the block's top. At width 118.3 the walls meet at 59.15 and the strip is about
  // 34.3 high. As `slant` follows the width alone, a taller block gets longer walls under the same
  // strip.
  const [middle, slant] = [width / 2, width * 0.29];
  // Gradients run over the height of a wall, not of the picture. In the block 118.3 by 188.3 the
  // walls are about 154 high, so the middle colour sits near y = 119, and from there they fade
  // until nothing is left at the foot. `id` is the prefix of both gradient names and must differ
  // between blocks: were two placed in one document with the same names, `url(#...)` could pick up
  // the other block's colours.
  return shape(
    width,
    height,
    `<defs><linearGradient id="${id}l" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#f4f8fc"/><stop offset=".55" stop-color="#e9f0f7"/><stop offset="1" stop-color="#dfe6ec" stop-opacity="0"/></linearGradient><linearGradient id="${id}r" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#c3d8ec"/><stop offset=".55" stop-color="#d0dfed"/><stop offset="1" stop-color="#dfe6ec" stop-opacity="0"/></linearGradient></defs><path d="M0 ${slant}H${middle}V${height}H0Z" fill="url(#${id}l)"/><path d="M${middle} ${slant}H${width}V${height}H${middle}Z" fill="url(#${id}r)"/>`,
  );
}

// Charts stretch these to the size of their plot.
const STRETCHED = ' preserveAspectRatio="none"';
/**
 * `path` is given in a box of 310 by 120 with y growing downward, so a falling y is a rising line.
 * Running from x = 1 to 309 leaves room for half of the pen's 2 units at both ends. Stretching
 * acts on the pen as well: at 620 by 120 steep stretches look twice as thick while level ones keep
 * their width.
 */
const curve = (color, path) =>
  shape(
    310,
    120,
    `<path d="${path}" stroke="${color}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`,
    STRETCHED,
  );
/**
 * The line lies at 0.5 because its stroke, 1 thick by default, then covers the single row exactly;
 * at 0 half of it would be cut off. `dash` is a list of drawn and empty lengths: `3 4` repeats
 * after 7 units, while a list that adds up to zero, such as `0`, gives an unbroken line in SVG.
 * Dashes stretch with the width too, so at 620 they are 6 and 8 long.
 */
const rule = (opacity, dash) =>
  shape(
    310,
    1,
    `<path d="M0 .5H310" stroke="#1d293d" stroke-opacity="${opacity}" stroke-dasharray="${dash}"/>`,
    STRETCHED,
  );

// The name in one round pen: m, u, r, n.
const WORDMARK =
  '<path d="M2.5 17.5V7.8M2.5 11A3.3 3.3 0 0 1 9.1 11V17.5M9.1 11A3.3 3.3 0 0 1 15.7 11V17.5M20.6 7.8V14.1A3.5 3.5 0 0 0 27.6 14.1V7.8M27.6 14V17.5M32.5 17.5V7.8M32.5 11.6Q32.5 7.8 35.6 7.8M39.4 17.5V7.8M39.4 11A3.2 3.2 0 0 1 45.8 11V17.5" stroke="#1d293d" stroke-width="2.7" stroke-linecap="round" stroke-linejoin="round"/>';

/**
 * Keys are paths of the files, some in a folder, and have to end in `.svg`: for another ending
 * `makePicture` would look for a `line` drawer, which does not exist. A repeated key would
 * silently replace the earlier entry. Several keys hold the same drawing, as the four message
 * bubbles do, so changing one leaves the others alone. A `view` smaller than the usual 24 crops
 * the empty margin and enlarges the sign: 18 units shown at 9 pixels halve a pen of 3.6 to 1.8.
 */
export const icons = {
  'icon-x.svg': shape(
    20,
    20,
    '<path d="M3 3L17 17M17 3L10.9 9.2M8.6 11.5L3 17" stroke="#0a0a0a" stroke-width="2.4" stroke-linecap="round"/>',
  ),
  'icon-google.svg': shape(
    20,
    20,
    '<g stroke-width="3.4"><path d="M15.4 5.1A7.3 7.3 0 0 0 3.9 6.1" stroke="#ea4335"/><path d="M3.9 6.1A7.3 7.3 0 0 0 3.9 13.9" stroke="#fbbc05"/><path d="M3.9 13.9A7.3 7.3 0 0 0 14.9 15.4" stroke="#34a853"/><path d="M14.9 15.4A7.3 7.3 0 0 0 17.3 10H10.3" stroke="#4285f4"/></g>',
  ),
  'icon-plus-circle.svg': shape(
    32,
    32,
    `<circle cx="16" cy="16" r="15" fill="#caf800" stroke="#ffffff" stroke-width="2"/><path d="M16 10.5V21.5M10.5 16H21.5" stroke="${LIME_INK}" stroke-width="2.6" stroke-linecap="round"/>`,
  ),
  'icon-check-sm.svg': line('check', { width: 12, color: LIME_INK, pen: 3 }),
  'apple-pay-mark.svg': shape(
    44,
    20,
    `<path d="M8 6.3C6.4 5.1 2.6 5.6 2.6 10.2C2.6 13.6 5 16.4 6.5 16.4C7.2 16.4 7.4 16 8.2 16C9 16 9.3 16.4 10 16.4C11.4 16.4 12.8 14.2 13.2 12.8C11 11.8 10.9 8.6 12.9 7.5C11.6 5.6 9.4 5.7 8 6.3ZM8 5C8 3.4 9 2.4 10.4 2.2C10.5 3.8 9.4 4.9 8 5Z" fill="#0a0a0a"/>${letters('P', { x: 20, y: 9.4, width: 7, height: 11, color: '#0a0a0a', weight: 1.7 })}<path d="M31.6 8.6V14.6M31.6 11.6A2.9 2.9 0 1 0 25.8 11.6A2.9 2.9 0 1 0 31.6 11.6M34.6 8.6L37.4 14.5M40.2 8.6L37.4 14.5Q36.3 17.7 34.3 17.4" stroke="#0a0a0a" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"/>`,
  ),
  'token-musd.svg': shape(
    32,
    32,
    `<circle cx="16" cy="16" r="16" fill="#caf800"/>${letters('M', { x: 16, y: 16, width: 17, height: 15, color: LIME_INK })}`,
  ),

  'home-coin-plus.svg': shape(
    16,
    16,
    `<circle cx="8" cy="8" r="7.2" fill="#1d293d" stroke="#ffffff" stroke-width="1.6"/><path d="M8 5.2V10.8M5.2 8H10.8" stroke="${WHITE}" stroke-width="1.7" stroke-linecap="round"/>`,
  ),
  'icon-carousel.svg': line('layout-grid', small),
  'icon-basketball.svg': BASKETBALL,
  'icon-bank.svg': line('landmark', small),
  'icon-bitcoin.svg': line('bitcoin', small),
  'icon-earth.svg': line('clapperboard', small),

  'm-tab-home.svg': line('house'),
  'm-tab-people.svg': line('users-round'),
  'm-tab-chart.svg': line('chart-no-axes-column'),
  'm-tab-profile.svg': line('circle-user-round'),
  'm-tab-search.svg': line('search'),

  'm-icon-generic.svg': line('activity'),
  'm-icon-back.svg': line('chevron-left', { width: 12, view: '5 5 14 14' }),
  'm-icon-bookmark.svg': line('link'),
  'm-icon-share-top.svg': line('share'),
  'm-icon-chevron-right.svg': line('chevron-right', small),
  'm-icon-bubble.svg': line('message-circle', quiet),
  'm-icon-share.svg': line('share', quiet),
  'm-icon-dots.svg': line('ellipsis', quiet),
  'm-icon-check.svg': line('check', { ...small, color: LIME_INK, pen: 2.5 }),
  'm-bubble-tail.svg': shape(
    22.5,
    18.5,
    '<path d="M10 0C10.5 7 7.2 13.5 .7 16.6C-.3 17.1 0 18.5 1.1 18.5C10.5 18.4 18.6 14.3 22.5 7V0Z" fill="#e5f4e9"/>',
  ),
  'm-dot-red.svg': dot('#f1393c'),
  'm-dot-blue.svg': dot('#2b7fff'),
  'm-dot-gray.svg': dot('#90a1b9'),
  'm-icon-rules.svg': line('scroll-text', small),
  'm-icon-lobby.svg': line('users-round', small),
  'm-icon-plus-lg.svg': line('plus'),
  'm-icon-arrow-up.svg': line('arrow-up', small),
  'm-live-dot.svg': shape(
    12,
    12,
    '<circle cx="6" cy="6" r="6" fill="#00c950" fill-opacity=".22"/><circle cx="6" cy="6" r="3" fill="#00c950"/>',
  ),
  'm-icon-plus-add.svg': line('plus', { width: 12 }),
  'm-fact-volume.svg': line('chart-column'),
  'm-fact-traders.svg': line('users-round'),
  'm-fact-resolves.svg': line('calendar-check'),
  'm-fact-source.svg': line('globe'),
  'm-result-yes.svg': shape(
    16,
    16,
    `<circle cx="8" cy="8" r="8" fill="#29bc50"/><path d="M4.7 8.3L7 10.6L11.3 5.9" stroke="${WHITE}" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/>`,
  ),
  'm-result-no.svg': shape(
    16,
    16,
    `<circle cx="8" cy="8" r="8" fill="#f1393c"/><path d="M5.5 5.5L10.5 10.5M10.5 5.5L5.5 10.5" stroke="${WHITE}" stroke-width="1.8" stroke-linecap="round"/>`,
  ),

  'm-chart-grid-top.svg': rule(0.14, '0'),
  'm-chart-grid.svg': rule(0.2, '3 4'),
  'm-chart-line-a.svg': curve(
    '#2b7fff',
    'M1 84C30 80 40 92 66 74S108 62 130 66S170 38 196 42S240 18 262 24S296 12 309 10',
  ),
  'm-chart-line-b.svg': curve(
    '#f1393c',
    'M1 40C28 44 44 30 70 46S112 60 134 54S176 82 200 76S242 98 266 90S296 102 309 104',
  ),
  'm-chart-line-c.svg': curve(
    '#90a1b9',
    'M1 108C34 106 48 112 76 108S120 98 146 104S196 112 220 106S270 110 309 112',
  ),
  'm-chart-dot1.svg': dot('#2b7fff', 12),
  'm-chart-dot2.svg': dot('#f1393c', 12),

  'tr-close.svg': line('x', small),
  'tr-clock.svg': line('clock', small),
  'tr-swipe-arrow.svg': line('arrow-right', { width: 18, color: WHITE, pen: 2.4 }),
  'tr-comment-collapse.svg': line('chevron-up', { width: 18, color: MID }),
  'rt-check.svg': line('check', { width: 20, pen: 2.4 }),

  'se-vector.svg': shape(
    5.03,
    9.04,
    '<path d="M4.3 2.8C4 2.1 3.4 1.75 2.55 1.75C1.5 1.75 .75 2.25 .75 3.05C.75 4.95 4.35 4 4.35 5.95C4.35 6.8 3.55 7.3 2.5 7.3C1.55 7.3 .85 6.85 .65 6.05M2.5 .5V1.75M2.5 7.3V8.54" stroke="#fff" stroke-width="1" stroke-linecap="round"/>',
  ),
  'se-vector-inner.svg': shape(
    13.54,
    12.97,
    '<path d="M4.75 .6A6.15 6.15 0 0 0 4.75 12.37M8.79 .6A6.15 6.15 0 0 1 8.79 12.37" stroke="#fff" stroke-width="1.15" stroke-linecap="round"/>',
  ),
  'se-bell.svg': line('bell'),
  'se-magnifier.svg': line('search', { width: 20 }),

  'nt-unread-dot.svg': dot('#f1393c', 8),
  'nt-bubble.svg': line('message-circle', quiet),
  'nt-share.svg': line('share', quiet),

  'co-crown.svg': shape(
    28,
    22,
    '<path d="M3 6.5L8.8 11L14 3L19.2 11L25 6.5L23 18Q22.8 19.5 21.3 19.5H6.7Q5.2 19.5 5 18Z" fill="#ffc933" stroke="#ffffff" stroke-width="2" stroke-linejoin="round"/><circle cx="14" cy="15" r="1.8" fill="#ff8904"/>',
  ),
  'co2-plus.svg': line('plus', { width: 20 }),
  'co2-crown.svg': shape(12, 9, CROWN),
  'co2-pedestal1.svg': pedestal(118.3, 188.3, 'a'),
  'co2-pedestal2.svg': pedestal(86.8, 138.2, 'b'),
  'co2-pedestal3.svg': pedestal(86.8, 138.2, 'c'),
  'co2-bubble.svg': line('message-circle', quiet),
  'co2-copy.svg': line('copy', small),
  'co2-share.svg': line('share', small),
  'co2-copy18.svg': line('copy', { width: 18 }),
  'co2-share18.svg': line('share', { width: 18 }),
  'co2-inbox-a.svg': shape(
    19,
    19,
    '<rect x="1" y="1" width="17" height="17" rx="4.5" stroke="#62748e" stroke-width="1.75"/>',
  ),
  'co2-inbox-b.svg': shape(
    10,
    6,
    '<path d="M.9 1H2.3C2.9 1 3.2 1.3 3.4 1.9C3.7 3.2 4.2 4 5 4S6.3 3.2 6.6 1.9C6.8 1.3 7.1 1 7.7 1H9.1" stroke="#62748e" stroke-width="1.75" stroke-linecap="round"/>',
  ),
  'co2-cat-all.svg': line('layout-grid', small),
  'co2-cat-sports.svg': BASKETBALL,
  'co2-cat-politics.svg': line('landmark', small),
  'co2-cat-crypto.svg': line('bitcoin', small),
  'co2-cat-culture.svg': line('clapperboard', small),

  'gd-icon-chevron.svg': line('chevron-down', small),
  'lo-send.svg': line('send-horizontal', { width: 20 }),
  'gi-edit.svg': line('pencil', { width: 18 }),
  'gi-leave.svg': line('log-out', { width: 18 }),
  'gi-copy.svg': line('copy', { width: 18 }),
  'gi-share.svg': line('share', { width: 18 }),
  'gc-avatar-placeholder.svg': shape(
    68,
    68,
    '<circle cx="34" cy="34" r="34" fill="#f3f4f6"/><path d="M22.5 42.5V31.5L28 35.5L34 26L40 35.5L45.5 31.5V42.5Q45.5 44.5 43.5 44.5H24.5Q22.5 44.5 22.5 42.5Z" fill="#cad5e2" stroke="#cad5e2" stroke-width="2.5" stroke-linejoin="round"/>',
  ),
  'gc-close.svg': line('x', { width: 14, view: '4 4 16 16' }),
  'gc-camera.svg': shape(
    32,
    32,
    `<circle cx="16" cy="16" r="15" fill="#1d293d" stroke="${WHITE}" stroke-width="2"/><path d="M12.9 11.8L13.8 10.4H18.2L19.1 11.8H21.2A1.5 1.5 0 0 1 22.7 13.3V19.7A1.5 1.5 0 0 1 21.2 21.2H10.8A1.5 1.5 0 0 1 9.3 19.7V13.3A1.5 1.5 0 0 1 10.8 11.8Z" stroke="${WHITE}" stroke-width="1.5" stroke-linejoin="round"/><circle cx="16" cy="16.3" r="2.4" stroke="${WHITE}" stroke-width="1.5"/>`,
  ),

  'in-tri-up.svg': shape(
    10,
    8,
    '<path d="M5 1.2L8.8 6.8H1.2Z" fill="#00a63e" stroke="#00a63e" stroke-width="1.4" stroke-linejoin="round"/>',
  ),
  'in-icon-bubble.svg': line('message-circle', quiet),
  'in-chevron-right.svg': line('chevron-right', small),
  'in-icon-share.svg': line('share', small),

  'pnl-logo.svg': shape(48, 24, WORDMARK),

  'pr-edit.svg': line('pencil', small),
  'pr-withdraw.svg': line('arrow-up', { width: 20 }),
  'pr-deposit.svg': line('arrow-down', { width: 20 }),
  'pr-copy.svg': line('copy', small),
  'pr-key.svg': line('key-round', { width: 20 }),
  'pr-help.svg': line('circle-question-mark', { width: 20 }),
  'pr-photo-placeholder.svg': line('image', { width: 32, color: '#90a1b9', pen: 1.5 }),
  'pr-plus-circle.svg': line('circle-plus', { width: 32, color: MID, pen: 1.5 }),

  'stories/studio-back.svg': line('chevron-left', { color: WHITE }),
  'stories/studio-text.svg': line('type', { color: WHITE }),
  'stories/studio-frame.svg': line('frame', { color: WHITE }),
  'stories/studio-close.svg': line('x', { color: WHITE }),
  'stories/studio-more.svg': line('ellipsis', { color: WHITE }),
  'stories/studio-pause.svg': line('pause', { color: WHITE }),
  'stories/studio-camera.svg': line('camera', { color: WHITE }),
  'stories/studio-check.svg': line('check', { color: WHITE }),

  // Callers turn it a quarter to the left to point back, where it looks like `m-icon-back`.
  'icon-arrow-left.svg': line('chevron-up', {
    width: 18.91,
    height: 22.17,
    view: '.97 -.93 22.06 25.86',
  }),
  'icon-plus.svg': line('plus', { width: 9, view: '3 3 18 18', color: WHITE, pen: 3.6 }),

  'public-profile/follow.svg': line('user-round-plus', { ...small, color: WHITE }),
  'public-profile/unfollow.svg': line('user-round-check', small),
  'profile/blocked.svg': line('ban'),
  'wallet-history/withdraw.svg': line('arrow-up'),
  'wallet-history/deposit.svg': line('arrow-down'),
  'wallet-history/gift.svg': line('gift'),
  'wallet-history/right.svg': line('chevron-right', small),
  'wallet-history/clock.svg': line('clock', small),
  'wallet-history/check.svg': line('check', small),
  'wallet-history/failed.svg': line('x', small),
};
