/*
 * Checks when a holding may be shown on a market page and under which outcome. Fixture builders
 * make a market whose outcomes carry each venue's own ids, and a holding spread over venues; a
 * test then alters one detail at a time. The clock is the constant `NOW`, so expiry is decided by
 * the numbers in the fixtures alone. A refused binding comes back as null, and a refused line
 * search as an empty list.
 */
import { testHolding } from '../../markets/testHolding';
import { type MarketDetail, readMarketDetail } from '../../server/records/markets';
import { bindAgg, bindLadderRow, linesFor } from './positionBinding';

const NOW = 1_000;
/**
 * Mixed case on purpose: the first test expects the bound condition id in lower case.
 */
const ID = `0x${'Ab'.repeat(32)}`;
const RUNG = `0x${'cd'.repeat(32)}`;

const market = (outcomes: object[], change: object = {}): MarketDetail =>
  readMarketDetail(ID)({
    conditionId: ID,
    question: 'Will it rain?',
    kind: 'binary',
    tradeable: true,
    outcomes,
    ...change,
  });

/** An outcome with what each venue calls it. */
const outcome = (
  id: string,
  name: string,
  matches: Record<string, string>,
  change: object = {},
) => ({
  id,
  name,
  matchStatus: 'verified',
  matchesCheckedAtMs: NOW,
  matchesExpiresAtMs: 2_000,
  matchedMarkets: Object.entries(matches).map(([venue, outcomeId]) => ({
    venue,
    venueMarketId: `${venue}-market`,
    venueMarketOutcomeIds: [outcomeId],
  })),
  ...change,
});

const yes = (change: object = {}) =>
  outcome('1', 'Yes', { polymarket: 'polymarket-outcome', kalshi: 'kalshi-outcome' }, change);
const no = (change: object = {}) => outcome('2', 'No', { polymarket: 'other' }, change);

/**
 * Gives only the `agg` part of a test holding, with `venues` mapping a venue to its shares, and
 * throws where the fixture has none.
 */
function held(venues: Record<string, number>, change: object = {}) {
  const { agg } = testHolding(venues, {}, change);
  if (!agg) throw new Error('The fixture has no position.');
  return agg;
}

test('a position is bound to the outcome that all of its venues mean', () => {
  // The 0.001 at myriad is below the 0.01 dust limit, so it needs no proof, although neither
  // outcome lists that venue.
  const bound = bindAgg(
    held({ polymarket: 2, kalshi: 1, myriad: 0.001 }),
    market([yes(), no()]),
    NOW,
  );
  expect(bound).toMatchObject({
    expiresAt: 2_000,
    position: { conditionId: ID.toLowerCase(), outcome: 'Yes', positionId: null },
  });
  // With Polymarket as the sole venue held, the outcome's own id becomes the position id.
  const native = bindAgg(held({ polymarket: 2 }), market([yes(), no()]), NOW);
  expect(native?.position.positionId).toBe('1');
});

test('a venue that lists one side alone holds the other', () => {
  const leg = held({ kalshi: 3 }, { outcome: 'No' });
  const [part] = leg.venues;
  // Neither outcome lists `kalshi-no`, so the leg can only be matched as the opposite of the
  // listed Yes.
  const other = { ...leg, venues: part ? [{ ...part, venueMarketOutcomeId: 'kalshi-no' }] : [] };
  const until = { matchesExpiresAtMs: 1_500 };
  // Both sides are needed for this proof, so the earlier expiry counts: the smaller of 2,000 and
  // 1,500.
  expect(bindAgg(other, market([yes(), no(until)]), NOW)).toMatchObject({
    expiresAt: 1_500,
    position: { outcome: 'No' },
  });
  // The leg still points to No, so a position that calls itself Yes contradicts it.
  expect(bindAgg({ ...other, outcome: 'Yes' }, market([yes(), no()]), NOW)).toBeNull();
});

// Each row spoils one thing: the holding, the Yes outcome or the market. A proof that expires
// exactly at `NOW` already counts as expired.
test.each<[string, object, object, object]>([
  ['its proof has expired', {}, { matchesExpiresAtMs: NOW }, {}],
  ['its proof was never verified', {}, { matchStatus: 'pending' }, {}],
  ['it can be claimed', { redeemStatus: 'eligible' }, {}, {}],
  ['its parts are not its shares', { shares: 9 }, {}, {}],
  ['the market is decided', {}, {}, { winner: 'Yes' }],
  ['the market does not trade', {}, {}, { tradeable: false }],
])('no position is shown when %s', (_, position, side, change) => {
  expect(bindAgg(held({ kalshi: 3 }, position), market([yes(side), no()], change), NOW)).toBeNull();
});

test('a position on a rung is bound by what the venue calls it, or by its opposite', () => {
  const rung = outcome(RUNG, 'Over 50', { kalshi: 'kalshi-outcome' });
  const ladder = market([rung, outcome('x', 'Over 60', {})], {
    kind: 'multi',
    event: { id: 'event', marketCount: 2 },
  });
  const [row] = ladder.outcomes;
  if (!row) throw new Error('The ladder has no rung.');
  const bind = (side: string, id = 'kalshi-outcome') => {
    const agg = held({ kalshi: 3 }, { outcome: side });
    const venues = agg.venues.map((part) => ({ ...part, venueMarketOutcomeId: id }));
    return bindLadderRow({ ...agg, venues }, ladder, row, NOW)?.position.outcome;
  };
  expect(bind('yes')).toBe('Yes');
  // The venue id is the one listed for Yes, which a position on No may not hold.
  expect(bind('No')).toBeUndefined();
  expect(bind('No', 'kalshi-no')).toBe('No');
});

test('a position finds the game’s line that asks the same, unless too many do', () => {
  const lines = [3, 4, 5, 6, 7].map((digit) => ({
    conditionId: `0x${String(digit).repeat(64)}`,
    question: 'Lakers  “win”?',
  }));
  const find = (count: number) => linesFor({ question: 'LAKERS WIN?' }, lines.slice(0, count), ID);
  // Case, curly quotes and the double space drop out, so both spellings become `lakers win?`.
  expect(find(2)).toEqual([lines[0]?.conditionId, lines[1]?.conditionId]);
  // Five matches exceed the limit of four, and the result is then empty instead of cut short.
  expect(find(5)).toEqual([]);
});
