import { drawn } from './random';

const SHORTEST_MS = 2000;
const STEP = 3;
/** The trembling of pure chance; people who trade a question keep its price calmer. */
const CHANCE = 0.5;

/**
 * A random walk that can be read at any moment without having been walked there: waves of ever
 * shorter periods whose heights shrink with the period. So lists, charts, books and
 * the socket agree about every price, and a restart changes none.
 * Over a time `longestMs` it wanders by about 1.
 */
export function walk(seed: number, atMs: number, longestMs: number, calm = CHANCE): number {
  let height = 0;
  for (let period = longestMs, octave = 1; period >= SHORTEST_MS; period /= STEP, octave++) {
    height += (period / longestMs) ** calm * wave(seed + octave * 7919, atMs / period);
  }
  return height;
}

function wave(seed: number, at: number): number {
  const turn = Math.floor(at);
  const part = at - turn;
  const ease = part * part * (3 - 2 * part);
  return (drawn(seed, turn) * (1 - ease) + drawn(seed, turn + 1) * ease) * 2 - 1;
}

export const logistic = (x: number): number => 1 / (1 + Math.exp(-x));
export const logit = (p: number): number => Math.log(p / (1 - p));

/** The share of a bell curve that lies below x. */
export const normalBelow = (x: number): number => logistic(x * (1.5976 + 0.070566 * x * x));
