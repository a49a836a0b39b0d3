/** @jest-environment node */
import { checkCryptoHistory, checkMarketHistory } from '../../src/server/history';
import { createSandbox } from '../sandbox';
import { bucketOf } from './buckets';
import { HOUR, MINUTE } from './calendar';
import { gameByKey, listingsAt, marketById } from './catalogue';
import { linesOf } from './games';
import { coinHistory, marketHistory } from './histories';
import { chanceOf, setPrice, stateOf } from './marketState';
import { roundAt, roundMarket, roundOfId, roundOfSlug, roundSlug } from './rounds';
import { decideMarket, tradedOutcome } from './trading';

/**
 * The clock stands still, so `sandbox.now()` gives the same moment throughout a test, and no data
 * file is used.
 */
const sandboxAt = (now: number) => createSandbox({ dataFile: null, now: () => now });

test('every kind of market has a history that the app accepts and that ends at its price', () => {
  const sandbox = sandboxAt(Date.now());
  const now = sandbox.now();
  // Keyed by status, a later listing replaces an earlier one, which leaves one market for each
  // status.
  const seen = new Map(listingsAt(now).map((each) => [stateOf(sandbox, each.market).status, each]));
  // The catalogue has to hold all three states at whatever moment the test runs.
  expect([...seen.keys()].sort()).toEqual(['closed', 'open', 'resolved']);
  const round = roundMarket(roundAt('BTC', '5m', now));
  // Three markets and the round, in five ranges each, make twenty histories.
  for (const market of [...seen.values()].map((each) => each.market).concat(round)) {
    for (const range of ['LIVE', '1W', '1M', '3M', 'MAX']) {
      const reply = marketHistory(sandbox, market, market.conditionId, range);
      const { points } = checkMarketHistory(reply, market.conditionId, range, now);
      // The app's check must hand back as many points as it was given, so none may be dropped.
      expect(points).toHaveLength(reply.points.length);
      // A market that settled before the window opened has no points to compare.
      if (points.length)
        expect(points.at(-1)?.pct).toBeCloseTo(chanceOf(sandbox, market, now) * 100);
    }
  }
  for (const range of ['1W', 'MAX']) {
    const { points } = checkCryptoHistory(coinHistory(sandbox, 'XRP', range), 'XRP', range, now);
    // A week in steps of five minutes gives about 2016 points, and two years in steps of six hours
    // about 2920.
    expect(points.length).toBeGreaterThan(1500);
  }
});

// The first two cases begin on days when clocks in the United States change, and the 30 hours
// walked below reach past the change.
test.each([
  ['spring', '2027-03-14T00:10:00Z'],
  ['autumn', '2027-11-07T00:10:00Z'],
  ['an ordinary day', '2026-12-25T00:10:00Z'],
])('rounds follow each other without a gap: %s', (_, from) => {
  const start = Date.parse(from);
  for (const length of ['5m', '15m', '1h', '4h'] as const) {
    let last = roundAt('ETH', length, start);
    // The step is as long as the shortest round, so none is skipped: 360 moments for each length.
    for (let at = start; at < start + 30 * HOUR; at += 5 * MINUTE) {
      const round = roundAt('ETH', length, at);
      expect(round.startMs).toBeLessThanOrEqual(at);
      expect(round.endMs).toBeGreaterThan(at);
      // A new round may begin no later than the last one ended; an overlap would pass, a gap would
      // not.
      if (round.startMs !== last.startMs) expect(round.startMs).toBeLessThanOrEqual(last.endMs);
      expect(roundOfSlug(roundSlug(round), at)).toEqual(round);
      // The id is looked up in capitals with only the 'x' put back, so finding a round must not
      // depend on the case of its hex digits.
      expect(roundOfId(roundMarket(round).conditionId.toUpperCase().replace('X', 'x'), at)).toEqual(
        round,
      );
      last = round;
    }
  }
});

test('a round is won by the price its tape ends with', () => {
  const start = Date.parse('2026-12-25T10:00:00Z');
  // Twelve rounds in a row cover one hour.
  for (let turn = 0; turn < 12; turn++) {
    const round = roundAt('SOL', '5m', start + turn * 5 * MINUTE);
    const market = roundMarket(round);
    // Ten seconds past the end, the round's result has to be readable.
    const sandbox = sandboxAt(round.endMs + 10_000);
    const bucket = bucketOf(sandbox, round, market.conditionId);
    expect(bucket.points.at(-1)).toEqual({ atMs: round.endMs, usd: bucket.closePrice });
    // An unchanged price counts as up.
    const up = Number(bucket.closePrice) >= Number(bucket.openPrice);
    expect(tradedOutcome(sandbox, market.conditionId, 0)?.won).toBe(up);
    // A millisecond before the end the chance must already lean towards the side that wins.
    expect(chanceOf(sandbox, market, round.endMs - 1) > 0.5).toBe(up);
  }
});

test('the lines of a game never contradict each other', () => {
  const now = Date.now();
  const played = listingsAt(now).flatMap(({ market }) => {
    const game = market.sports && gameByKey(market.sports.gameKey, now);
    return game && game.endsAtMs < now ? [game] : [];
  });
  // Without enough finished games the loop below would pass while checking little or nothing.
  expect(played.length).toBeGreaterThan(20);
  for (const game of played) {
    // Totals for a part of the game are left out, since they count a different score.
    const overs = game.totals.filter(({ sports }) => !sports?.linePeriod);
    const results = overs.map((market) => market.winner());
    // Sorting must change nothing: 0, 0, 1 passes and 0, 1, 0 fails. Once side 1 wins a line, it
    // has to win each one after it.
    expect(results).toEqual(results.toSorted());
    const ids = linesOf(game).map(({ conditionId }) => conditionId);
    expect(new Set(ids).size).toBe(ids.length);
  }
});

test('prices and results can be set, and one answer of a question excludes the others', () => {
  const sandbox = sandboxAt(Date.now());
  const now = sandbox.now();
  const ladder = listingsAt(now).find((each) => each.inLists && each.ladder?.exclusive)?.ladder;
  const [first, second] = ladder?.rungs ?? [];
  if (!ladder || !first || !second) throw new Error('There is no question with several answers.');
  // Read before the price is set, to show below that the past keeps its value.
  const before = chanceOf(sandbox, first, now - HOUR);
  setPrice(sandbox, first, 0.8);
  expect(chanceOf(sandbox, first, now)).toBeCloseTo(0.8);
  expect(chanceOf(sandbox, first, now - HOUR)).toBe(before);

  // The 1 picks the second answer of the question, so the first has to lose without being named.
  expect(decideMarket(sandbox, ladder.conditionId, 1)).toBe(true);
  expect(tradedOutcome(sandbox, first.conditionId, 0)).toMatchObject({
    won: false,
    tradeable: false,
  });
  expect(tradedOutcome(sandbox, second.conditionId, 0)).toMatchObject({ won: true, ask: null });
  // Unknown ids are answered with false or null; neither call may throw.
  expect(decideMarket(sandbox, '0xnone', 0)).toBe(false);
  expect(marketById(`0x${'f'.repeat(64)}`, now)).toBeNull();
});
