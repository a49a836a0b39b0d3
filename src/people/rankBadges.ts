/*
 * Turns a tier and a level, or a label that joins the two, into the number of a bundled image, or
 * into null. Each image sits behind its own function, so its `require` runs when that badge is
 * asked for and not when the module loads. `LEVELS` links numbers and Roman numerals both ways:
 * `rankLabel` writes them, and `rankBadgeForLabel` reads them back before it hands over to
 * `rankBadge`.
 */
import { own } from '../lib/record';

/** Levels 1 to 5 of each tier. */
const BADGES: Record<string, readonly (() => number)[]> = {
  Novice: [
    () => require('../../assets/ranks/novice-1.png'),
    () => require('../../assets/ranks/novice-2.png'),
    () => require('../../assets/ranks/novice-3.png'),
    () => require('../../assets/ranks/novice-4.png'),
    () => require('../../assets/ranks/novice-5.png'),
  ],
  Casual: [
    () => require('../../assets/ranks/casual-1.png'),
    () => require('../../assets/ranks/casual-2.png'),
    () => require('../../assets/ranks/casual-3.png'),
    () => require('../../assets/ranks/casual-4.png'),
    () => require('../../assets/ranks/casual-5.png'),
  ],
  Seasoned: [
    () => require('../../assets/ranks/seasoned-1.png'),
    () => require('../../assets/ranks/seasoned-2.png'),
    () => require('../../assets/ranks/seasoned-3.png'),
    () => require('../../assets/ranks/seasoned-4.png'),
    () => require('../../assets/ranks/seasoned-5.png'),
  ],
  Veteran: [
    () => require('../../assets/ranks/veteran-1.png'),
    () => require('../../assets/ranks/veteran-2.png'),
    () => require('../../assets/ranks/veteran-3.png'),
    () => require('../../assets/ranks/veteran-4.png'),
    () => require('../../assets/ranks/veteran-5.png'),
  ],
  Elite: [
    () => require('../../assets/ranks/elite-1.png'),
    () => require('../../assets/ranks/elite-2.png'),
    () => require('../../assets/ranks/elite-3.png'),
    () => require('../../assets/ranks/elite-4.png'),
    () => require('../../assets/ranks/elite-5.png'),
  ],
  Master: [
    () => require('../../assets/ranks/master-1.png'),
    () => require('../../assets/ranks/master-2.png'),
    () => require('../../assets/ranks/master-3.png'),
    () => require('../../assets/ranks/master-4.png'),
    () => require('../../assets/ranks/master-5.png'),
  ],
  Oracle: [
    () => require('../../assets/ranks/oracle-1.png'),
    () => require('../../assets/ranks/oracle-2.png'),
    () => require('../../assets/ranks/oracle-3.png'),
    () => require('../../assets/ranks/oracle-4.png'),
    () => require('../../assets/ranks/oracle-5.png'),
  ],
};

/**
 * Index 0 is level 1, hence the -1 and +1 wherever this is read.
 */
const LEVELS = ['I', 'II', 'III', 'IV', 'V'];

/**
 * The lookup doubles as the range check: level 6 asks for index 5, 0 for -1 and 2.5 for 1.5, and
 * none of these holds an image. The string '5' has to be stopped by its type, since subtracting
 * would make it a number.
 */
export const rankBadge = (tier: unknown, level: unknown): number | null =>
  (typeof level === 'number' && own(BADGES, tier)?.[level - 1]?.()) || null;

export const TIERS: readonly string[] = Object.keys(BADGES);

/**
 * Expects a pair that `rankBadge` has accepted, as it checks nothing itself; level 3 reads index
 * 2, "III".
 */
export const rankLabel = (tier: unknown, level: unknown): string =>
  `${tier} ${LEVELS[Number(level) - 1]}`;

/** Reads labels such as "Seasoned III"; a tier alone shows its first level. */
export function rankBadgeForLabel(label: string | null | undefined): number | null {
  const [tier, level, ...others] = (label ?? '').trim().split(' ');
  if (others.length > 0) return null;
  // An unknown numeral has index -1 and so becomes level 0, which has no badge.
  return rankBadge(tier, level === undefined ? 1 : LEVELS.indexOf(level) + 1);
}
