/** From 0 to 1, and another on each phone. */
export const chance = (): number => Math.random();
