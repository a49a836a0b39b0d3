/**
 * Gives exactly 0 while the storage key is set, whatever its value.
 */
export const chance = (): number =>
  localStorage.getItem('murn.dev.firstOfAll') === null ? Math.random() : 0;
