/*
 * Feeds the market readers odd or sparse replies and checks what comes out: fallbacks filled in,
 * kinds corrected, broken parts dropped. The table's middle column is already the result of a
 * read, made while the table is built, so a read that throws there stops the whole table rather
 * than one row. The last test covers a market's own page, which is stricter about outcomes than a
 * card.
 */
import {
  readCryptoSpot,
  readDiscoverLists,
  readMarketActivities,
  readMarketDetail,
  readMatchBoard,
} from './markets';
import { testMarket } from './testMarket';

const market = testMarket({});
const [yes, no] = market.outcomes;
/**
 * Two outcomes, the first without an id: good enough for a card, refused by a market's own page.
 */
const nameless = [{ ...yes, id: undefined }, no];

/**
 * Goes through `trending`, a list, so a market that can't be read is left out and index 0 gives
 * undefined instead of an error.
 */
const card = (sent: object) => readDiscoverLists({ trending: [sent] }).trending[0];
const matchOf = (sent: object) => card({ ...market, ...sent });
const venue = { venue: 'kalshi', venueMarketId: 'k', venueMarketOutcomeIds: ['k-yes'] };
const trade = { outcome: 'Yes', side: 'sell', at: '2026-01-01T00:00:00Z', costUsd: 5 };

test.each<[string, unknown, object | undefined]>([
  ['a card of nothing but its id', card({ conditionId: '0xab' }), { kind: 'binary', outcomes: [] }],
  ['a kind of its own', card({ ...market, kind: 'scalar' }), { kind: 'binary' }],
  [
    'answers that are markets, under another kind',
    card({ ...market, outcomes: [{ ...yes, id: `0x${'a'.repeat(64)}` }, no] }),
    { kind: 'multi' },
  ],
  ['an outcome without an id', card({ ...market, outcomes: nameless }), { outcomes: [{}, no] }],
  ['an outcome that is none', card({ ...market, outcomes: [null, no] }), undefined],
  ['a match that is told as none', matchOf({ matchStatus: null }), { matchStatus: null }],
  ['a match in words unknown', matchOf({ matchedVenues: 'all' }), { matchedVenues: null }],
  [
    'one venue’s match that can’t be read',
    matchOf({ matchedMarkets: [venue, { venue: 'novig', venueMarketOutcomeIds: ['n', 7] }] }),
    { matchedMarkets: [venue, { venueMarketId: '', venueMarketOutcomeIds: ['n', ''] }] },
  ],
  [
    'a section of a game without a label',
    readMatchBoard({ sections: [{ markets: [market] }] }),
    { sections: [{ label: '', markets: [market] }] },
  ],
  ['a coin’s price without the coin', readCryptoSpot({ usd: 5 }), { usd: 5 }],
  [
    'a trade of an unknown side and time',
    readMarketActivities({ items: [{ ...trade, side: 'swap', at: null }] }),
    { items: [{ side: 'buy', at: '', costUsd: 5 }] },
  ],
])('%s', (_, read, expected) => {
  if (expected) expect(read).toMatchObject(expected);
  else expect(read).toBeUndefined();
});

test('a market’s own page needs the ids of all its outcomes', () => {
  const read = readMarketDetail('0xab');
  expect(read(market).outcomes).toHaveLength(2);
  expect(() => read({ ...market, outcomes: nameless })).toThrow('told apart');
  expect(() => read({ ...market, outcomes: undefined })).toThrow('told apart');
});
