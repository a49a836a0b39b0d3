/** A 32-bit number that is always the same for the same text. */
export function seedOf(text: string): number {
  let hash = 2166136261;
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  }
  return mix(hash);
}

/** From 0 up to 1, always the same for the same seed and turn. */
export const drawn = (seed: number, turn: number): number =>
  mix(seed ^ Math.imul(turn | 0, 0x9e3779b1)) / 0x1_0000_0000;

export function pick<T>(list: readonly T[], share: number): T {
  const item = list[Math.min(list.length - 1, Math.floor(share * list.length))];
  if (item === undefined) throw new RangeError('Nothing to pick from');
  return item;
}

/** The same list in an order that depends on the seed alone. */
export function shuffled<T>(list: readonly T[], seed: number): T[] {
  return list
    .map((item, index) => ({ item, rank: drawn(seed, index) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ item }) => item);
}

function mix(value: number): number {
  let hash = value >>> 0;
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return (hash ^ (hash >>> 16)) >>> 0;
}
