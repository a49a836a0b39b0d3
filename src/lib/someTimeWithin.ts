/**
 * What a million phones learn at the same moment, they must not act on at the same moment: each
 * waits for a time of its own. `chance` gives 0 to 1.
 */
export const someTimeWithin = (ms: number, chance: () => number): number =>
  Math.round(ms * chance());
