/*
 * Pins the precedence of step kinds in `stepsView` and the limits at which times and ids change
 * their form.
 */
import { elapsedLabel, type StepKind, shortId, stampOf, stepsView } from './steps';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

// Row four has its warning after an active step and still wins; row five has two failures, and the
// first one counts. The last row shows that a skipped step is not done, so "all done" is missing.
test.each<[StepKind[], string, number, boolean]>([
  [['done', 'active', 'todo'], 'Step 2 of 3', 1, false],
  [['done', 'todo', 'todo'], 'Step 2 of 3', 1, false],
  [['done', 'done'], 'Step 2 of 2 · all done', 1, false],
  [['active', 'warn', 'todo'], 'Step 2 of 3 · not confirmed', 1, true],
  [['warn', 'fail', 'fail'], 'Stopped at step 2 of 3', 1, true],
  [['done', 'skip'], 'Step 2 of 2', 1, false],
])('%j reads %s', (kinds, headline, current, opensItself) => {
  const steps = kinds.map((kind, index) => ({ kind, title: String(index) }));
  expect(stepsView(steps)).toEqual({ steps, current, headline, opensItself });
});

// Negative time is held at zero. Seconds vanish at ten minutes, and a rest of zero is left out.
test.each([
  [-5, '0 s'],
  [MINUTE - 1, '59 s'],
  [MINUTE, '1 min 0 s'],
  [10 * MINUTE - 1, '9 min 59 s'],
  [10 * MINUTE, '10 min'],
  [HOUR, '1 h'],
  [HOUR + MINUTE, '1 h 1 min'],
  [DAY, '1 d'],
  [DAY + HOUR, '1 d 1 h'],
])('%i ms read %s', (ms, label) => expect(elapsedLabel(ms)).toBe(label));

// Twelve characters stay whole; thirteen become six, an ellipsis and four.
test('only a written time is a stamp, and only a long id is shortened', () => {
  expect(stampOf('2026-01-02T03:04:05Z')).toBe(Date.UTC(2026, 0, 2, 3, 4, 5));
  for (const value of [5, null, 'soon']) expect(stampOf(value)).toBeUndefined();
  expect(shortId('123456789012')).toBe('123456789012');
  expect(shortId('1234567890123')).toBe('123456…0123');
});
