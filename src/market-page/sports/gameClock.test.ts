/*
 * Checks the countdown, the live window and the end of a game against one fixed start time. The
 * current time is passed to `gameClock` as a number, so no timers need faking.
 */
import { gameClock, gameLiveMaxMs, isGameOver } from './gameClock';
import { testBoard, testLine } from './testBoard';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const startTimeMs = Date.parse('2026-01-01T20:00:00Z');
const game = {
  board: testBoard({ startTimeMs }),
  gameKey: 'nba-gsw-lal-2026-01-01',
  resolution: { status: 'open' as const, winnerName: null },
  isOver: false,
};

// Minutes are rounded down, 45.5 to 45, but never below 1, so half a minute still reads "1m". From
// a day on, minutes are dropped: 50 hours are 2 days and 2 hours.
test.each([
  [45.5 * MINUTE, '45m'],
  [0.5 * MINUTE, '1m'],
  [2 * HOUR + 5 * MINUTE, '2h 5m'],
  [50 * HOUR, '2d 2h'],
])('a start %d ms ahead counts down as %s', (leftMs, clock) => {
  const now = startTimeMs - leftMs;
  expect(gameClock(game, now)).toEqual({ live: false, period: 'Starts in', clock });
});

test('a game is live for as long as its league plays, unless it is decided', () => {
  const at = (hours: number, change = {}) =>
    gameClock({ ...game, ...change }, startTimeMs + hours * HOUR);
  expect(at(3)).toMatchObject({ live: true, period: 'Started' });
  // Exactly 3.5 hours is already outside the window for the "nba" key, since the limit itself is
  // excluded.
  expect(at(3.5)).toMatchObject({ live: false, period: expect.stringContaining('Jan') });
  expect(at(3, { isOver: true }).live).toBe(false);
  expect(at(3, { resolution: { status: 'closed', winnerName: null } }).live).toBe(false);
  expect(gameLiveMaxMs('EPL-ars-che-2026')).toBe(4 * HOUR);
  // A league without an entry falls back to six hours.
  expect(gameLiveMaxMs('curling-a-b-2026')).toBe(6 * HOUR);
});

test('the market of the whole game tells that it is over', () => {
  const pendingResult = { winner: 'Lakers' };
  // Its period is the first half, so its pending result must not end the game.
  const half = { id: '0x1', question: 'Half', sports: { linePeriod: 'h1' }, pendingResult };
  const whole = { id: '0x2', question: 'Game', pendingResult };
  expect(isGameOver(testBoard({ moneyline: [testLine(half)] }), false)).toBe(false);
  expect(isGameOver(testBoard({ moneyline: [half, whole].map(testLine) }), false)).toBe(true);
});
