/*
 * Pins down how marketResolution weighs the oracle's word, the server's winner, the rows' own
 * flags and the clock. A table covers markets with two outcomes, and separate tests cover ladders,
 * markets without outcomes and the texts shown to the reader. Each case starts from the same open
 * market and changes only the fields it is about.
 */
import {
  asSplit,
  marketResolution,
  type ResolvableMarket,
  resolutionNotice,
  resultLabel,
  statusLabel,
} from './marketResolution';

/**
 * Passed in as the current time, so that the closing cases don't depend on the server clock.
 */
const NOW = 1_000_000;
/**
 * Gives an id of 0x and 64 digits, the form of a market's own id, which makes a 'multi' market
 * count as a ladder.
 */
const rung = (digit: string) => `0x${digit.repeat(64)}`;

/**
 * The change replaces whole fields: a case that passes outcomes loses both default ones.
 */
const market = (change: Partial<ResolvableMarket> = {}): ResolvableMarket => ({
  key: rung('f'),
  kind: 'binary',
  status: 'open',
  tradeable: true,
  outcomes: [
    { outcomeId: 'a', name: 'Yes', outcomeIndex: 0 },
    { outcomeId: 'b', name: 'No', outcomeIndex: 1 },
  ],
  ...change,
});
/**
 * Names that are neither yes nor no, so the word 'yes' has to be placed by outcomeIndex.
 */
const teams = [
  { outcomeId: 'a', name: 'A', outcomeIndex: 0 },
  { outcomeId: 'b', name: 'B', outcomeIndex: 1 },
];
/**
 * Both names are equal once lowercased, so the name can't pick a winner and the second row's flag
 * does.
 */
const twins = [{ name: 'A' }, { name: 'a', winner: true }];

// The columns are the case's name, the market, the oracle's word, and the expected status, results
// and winner name.
test.each<[string, ResolvableMarket, string | null, string, (boolean | null)[], string | null]>([
  ['nothing decided', market(), null, 'open', [null, null], null],
  ['a winner', market({ winner: 'Yes' }), null, 'resolved', [true, false], 'Yes'],
  ['the oracle, before the server', market(), 'Up', 'resolved', [true, false], 'Yes'],
  [
    'the oracle over the server',
    market({ winningOutcomeId: 'B' }),
    'yes',
    'resolved',
    [true, false],
    'Yes',
  ],
  ['a winning id', market({ winningOutcomeId: 'B' }), null, 'resolved', [false, true], 'No'],
  [
    'yes for the first of two names',
    market({ winner: 'yes', outcomes: teams }),
    null,
    'resolved',
    [true, false],
    'A',
  ],
  [
    'a winner that is no outcome',
    market({ winner: 'Void' }),
    null,
    'resolved',
    [null, null],
    'Void',
  ],
  [
    'two of the winner’s name',
    market({ winner: 'A', outcomes: twins }),
    null,
    'resolved',
    [false, true],
    'a',
  ],
  ['the close', market({ closesAtMs: NOW }), null, 'closed', [null, null], null],
  [
    'a game after its close',
    market({ kind: 'game', closesAtMs: NOW }),
    null,
    'open',
    [null, null],
    null,
  ],
])('%s', (_, input, live, status, results, winnerName) => {
  const resolution = marketResolution(input, live, NOW);
  // In this table trading depends on the status alone, as no case sets a flag that halts it.
  const canTrade = status === 'open';
  expect(resolution).toMatchObject({ status, results, winnerName, canTrade });
  expect(resolution.rowCanTrade).toEqual([canTrade, canTrade]);
});

// One rung has won while the other still trades, so the ladder stays open and already names its
// winner.
test('the rungs of a ladder end one by one', () => {
  const first = { id: rung('1'), name: '$1', status: 'resolved', winner: true };
  const second = { id: rung('2'), name: '$2', status: 'open', tradeable: true };
  const ladder = market({ kind: 'multi', outcomes: [first, second] });
  expect(marketResolution(ladder, null, NOW)).toMatchObject({
    status: 'open',
    results: [true, null],
    rowCanTrade: [false, true],
    canTrade: true,
    winnerName: '$1',
  });
  // A result of false ends the second rung although its own status still says 'open'. With both
  // rungs decided the ladder is resolved.
  const ended = { ...ladder, outcomes: [first, { ...second, winner: false }] };
  expect(marketResolution(ended, null, NOW).status).toBe('resolved');
  // No rung is left that trades, yet the second has no result, so the ladder is closed and not
  // resolved.
  const halted = { ...ladder, outcomes: [first, { ...second, tradeable: false }] };
  expect(marketResolution(halted, null, NOW).status).toBe('closed');
});

test('without outcomes the market’s own flag decides', () => {
  const canTrade = (tradeable: boolean) =>
    marketResolution(market({ outcomes: [], tradeable }), null, NOW).canTrade;
  expect([canTrade(true), canTrade(false)]).toEqual([true, false]);
});

test('what the page says of a market that doesn’t trade', () => {
  // Collects the status label, the notice's description and the word of the first row, in that
  // order.
  const told = (change: Partial<ResolvableMarket>, disputed = false) => {
    const view = { kind: change.kind ?? 'binary', disputed };
    const resolution = marketResolution(market(change), null, NOW);
    const notice = resolutionNotice(view, resolution);
    return [statusLabel(view, resolution), notice?.description, resultLabel(view, resolution, 0)];
  };
  expect(told({})).toEqual([undefined, undefined, undefined]);
  expect(told({ winner: 'No' })).toEqual(['Resolved', 'Outcome: No', 'Lost']);
  // A 'multi' market leaves the outcome to its rows, so neither the notice nor the row's word
  // repeats it.
  expect(told({ winner: 'No', kind: 'multi' })).toEqual(['Resolved', undefined, undefined]);
  expect(told({ status: 'closed' })).toEqual(['Awaiting result', undefined, undefined]);
  expect(told({ status: 'closed' }, true)).toEqual([
    'Result disputed',
    expect.stringContaining('under review'),
    'Under review',
  ]);
  // A closed market without a winner can be turned into a split, which brings its own label and
  // notice.
  const split = asSplit(marketResolution(market({ status: 'closed' }), null, NOW));
  expect(split).toMatchObject({ label: 'Not played', canTrade: false });
  expect(resolutionNotice({ kind: 'sport' }, split)?.description).toMatch('each share paid 50¢');
  expect(told({ tradeable: false })[1]).toBe('Trading is currently unavailable for this market.');
});
