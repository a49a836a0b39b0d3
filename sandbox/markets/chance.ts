import { DAY, MINUTE } from './calendar';
import { seedOf } from './random';
import { logistic, logit, walk } from './walk';

const LONGEST = 45 * DAY;
const SWING = 1.6;
const CALM = 0.72;
const RIPPLE = 0.02;

/** How far opinion about something has drifted at a moment, in log odds. */
export function drift(subject: string, atMs: number): number {
  const seed = seedOf(subject);
  return SWING * walk(seed, atMs, LONGEST, CALM) + RIPPLE * walk(seed + 1, atMs, 4 * MINUTE);
}

/** Log odds that speak for the later result as the end comes near. */
export function hindsight(won: boolean, atMs: number, endsAtMs: number, lastsMs: number): number {
  const part = Math.min(1, Math.max(0, 1 - (endsAtMs - atMs) / lastsMs));
  return (won ? 7 : -7) * part ** 2;
}

export const wandering = (subject: string, chance: number) => (atMs: number) =>
  logistic(logit(chance) + drift(subject, atMs));

export const settling =
  (chanceAt: (atMs: number) => number, won: boolean, endsAtMs: number, lastsMs: number) =>
  (atMs: number) =>
    logistic(logit(chanceAt(atMs)) + hindsight(won, atMs, endsAtMs, lastsMs));

/** Answers of which one comes true: their chances always add up to 1. */
export function sharing(
  answers: { subject: string; chance: number; won: boolean }[],
  endsAtMs: number,
  lastsMs: number,
): ((atMs: number) => number)[] {
  const weight = (answer: (typeof answers)[number], atMs: number) =>
    answer.chance *
    Math.exp(
      drift(answer.subject, atMs) + (answer.won ? hindsight(true, atMs, endsAtMs, lastsMs) : 0),
    );
  return answers.map(
    (answer) => (atMs) =>
      weight(answer, atMs) / answers.reduce((sum, other) => sum + weight(other, atMs), 0),
  );
}
