/*
 * Checks the cards and embeds built from a market, and the seeds that card building leaves behind.
 * Markets are made from a plain record of names and chances, and most checks reduce the outcomes
 * to name, percent and bar fill. Since toRailCard writes to the shared seeds, the test of those
 * seeds uses ids of its own, while the test of their limit creates a separate store.
 */
import type { MarketOutcome } from '../server/records/markets';
import { testMarket } from '../server/records/testMarket';
import { colors } from '../ui/theme';
import { activityEmbed } from './activityEmbed';
import { toRailCard } from './railCard';
import { createMarketSeeds, marketSeedDetail } from './seeds';
import type { LiveMarket } from './types';

/**
 * Each id comes from its name, so names that differ give ids that differ, which seeding requires.
 */
const outcomesOf = (chances: Record<string, number | null>): MarketOutcome[] =>
  Object.entries(chances).map(([name, probability]) => ({
    id: `id-${name}`,
    name,
    probability,
    priceCents: null,
  }));

const market = (chances: Record<string, number | null>, more: Partial<LiveMarket> = {}) =>
  testMarket({
    conditionId: '0xAB',
    question: 'Who wins?',
    slug: 'who',
    category: 'Sports',
    outcomes: outcomesOf(chances),
    ...more,
  }) satisfies LiveMarket;

const detail = (...input: Parameters<typeof market>) => ({
  ...market(...input),
  rules: { resolvesAtMs: null, source: null, text: null, disputed: false },
  related: [],
});

const barsOf = ({ outcomes }: Pick<ReturnType<typeof toRailCard>, 'outcomes'>) =>
  outcomes.map(({ name, percent, fill }) => [name, percent, fill]);

test('a card leads with the likeliest outcomes, an embed with the first ones', () => {
  const chances = { A: 0.1, B: null, C: 0.4567 };
  // The outcome without a chance sorts as 0 and falls off the end of the two places.
  expect(barsOf(toRailCard(market(chances)))).toEqual([
    ['C', 45.7, 0.4567],
    ['A', 10, 0.1],
  ]);
  // Both chances sort as 0, so the list order stays. A known 0 still gets the 0.02 sliver, an
  // unknown chance gets no bar.
  expect(barsOf(toRailCard(market({ A: 0, B: null }, { kind: 'multi' })))).toEqual([
    ['A', 0, 0.02],
    ['B', null, 0],
  ]);
  expect(barsOf(activityEmbed(detail(chances), ''))).toEqual([
    ['A', 10, 0.1],
    ['B', '—', 0],
  ]);
});

test('a card of a market that closed early has no time left', () => {
  const closesAtMs = Date.now() + 35 * 24 * 3_600_000;
  // Both cards have the same closing time, so only the status can remove the time left.
  const metaOf = (status: string) => toRailCard(market({ A: 0.5 }, { closesAtMs, status })).meta;
  expect(['open', 'closed'].map(metaOf)).toEqual(['Sports  ·  35d left', 'Sports']);
});

test('a decided game shows its winner in the colours of its prices', () => {
  const chances = { Lakers: 0.4, Celtics: 0.6 };
  const open = toRailCard(market(chances, { kind: 'game' }));
  const decided = toRailCard(market(chances, { kind: 'game', liveDecided: 'Lakers' }));
  expect(barsOf(decided)).toEqual([
    ['Lakers', 100, 1],
    ['Celtics', 0, 0.02],
  ]);
  expect(decided.meta).toBe('Sports  ·  Lakers won  ·  Settles after the match');
  // Each team keeps its colour when the order turns: Celtics are blue as the leader at 0.6 and
  // stay blue as the loser.
  expect(decided.outcomes.map(({ color }) => color)).toEqual([colors.red400, colors.blue500]);
  expect(open.outcomes.map(({ color }) => color)).toEqual([colors.blue500, colors.red400]);
  // "Yes won" would not say who won, so a bare side is left out of the line.
  const bare = market({ Yes: 0.9, No: 0.1 }, { kind: 'game', liveDecided: 'Yes' });
  expect(toRailCard(bare).meta).toBe('Sports  ·  Settles after the match');
});

test('an outcome that came without a name does not take its list down', () => {
  // Parsed from JSON because the type does not allow a null name.
  const unnamed = JSON.parse('{"id":"x","name":null,"probability":0.9,"priceCents":90}');
  const summary = { ...market({}), outcomes: [unnamed, ...outcomesOf({ No: 0.1 })] };
  expect(barsOf(toRailCard(summary))).toEqual([
    ['—', 90, 0.9],
    ['No', 10, 0.1],
  ]);
});

test.each<[Partial<LiveMarket>, string]>([
  [{ catalogPriceOnly: true, livePriceStatus: 'aged' }, 'Catalog prices · Live observation aged'],
  [{ catalogPriceOnly: true }, 'Catalog prices · Live unavailable'],
  [{ livePriceStatus: 'aged' }, ''],
])('%j reads "%s"', (live, meta) =>
  expect(toRailCard(market({ Yes: 0.5 }, { category: null, ...live })).meta).toBe(meta),
);

test.each<[Partial<LiveMarket>, string]>([
  [{}, '— Vol'],
  [{ liquidityUsd: 0 }, '$0 Vol'],
  [{ volume24hUsd: 2000, kind: 'multi' }, '$2k Vol'],
  [{ volume24hUsd: 2000, kind: 'multi', event: { id: 'e', title: 'E', marketCount: 2 } }, '— Vol'],
])('%j has traded %s', (volumes, tvl) =>
  expect(toRailCard(market({ Yes: 0.5 }, volumes)).tvl).toBe(tvl),
);

test('an embed names the traded market only where the question does not', () => {
  const named = (question: string, more: Partial<LiveMarket> = {}) => {
    const { title, tradedMarket } = activityEmbed(
      detail({ Yes: 0.5, No: 0.5 }, { question, lineName: 'Spain', ...more }),
      '0xab',
    );
    return [title, tradedMarket];
  };
  expect(named('Cup winner — Spain')).toEqual(['Cup winner', 'Spain']);
  // The name is found whatever its case, so it is not repeated.
  expect(named('Will SPAIN win?')).toEqual(['Will SPAIN win?', undefined]);
  // Here the question holds the name too, but a pairing of two does not tell which one was traded.
  expect(named('Spain vs. Italy')).toEqual(['Spain vs. Italy', 'Spain']);
  expect(named('Will Spain win?', { sports: {} })).toEqual(['Will Spain win?', 'Spain']);
});

test('the bars of a settled embed follow the winner', () => {
  // The winner's text matches despite its spaces and its case.
  const settled = detail({ Yes: 0.3, No: 0.7 }, { winner: ' yes ' });
  expect(barsOf(activityEmbed(settled, ''))).toEqual([
    ['Yes', 100, 1],
    ['No', 0, 0.02],
  ]);
});

test('of two answers of one name, the id tells which has won', () => {
  // By name alone both outcomes would match the winner once they are renamed below; the id '2'
  // singles out the second.
  const settled = detail({ Smith: 0.3, Jones: 0.7 }, { winner: 'Smith', winningOutcomeId: '2' });
  const outcomes = settled.outcomes.map((each, at) => ({
    ...each,
    id: `${at + 1}`,
    name: 'Smith',
  }));
  expect(barsOf(activityEmbed({ ...settled, outcomes }, '')).map(([, percent]) => percent)).toEqual(
    [0, 100],
  );
});

test('a card seeds the page it opens', () => {
  const shown = market({ Yes: 0.5 }, { conditionId: '0xSeed', closesAtMs: 9 });
  toRailCard(shown);
  // The id is found in any case, and the closing time of the list record stands in as the time of
  // resolving.
  expect(marketSeedDetail('0XSEED')).toMatchObject({
    question: 'Who wins?',
    rules: { resolvesAtMs: 9, disputed: false },
    related: [],
  });
  // Doubling the list repeats its ids, and a market whose outcome ids are not unique is not
  // seeded.
  toRailCard({ ...shown, conditionId: '0xtwin', outcomes: [...shown.outcomes, ...shown.outcomes] });
  expect(marketSeedDetail('0xtwin')).toBeNull();
});

test('the oldest seed makes room', () => {
  const { seedMarket, marketSeedDetail: find } = createMarketSeeds();
  const seed = (index: number) => seedMarket(market({ A: 0.5 }, { conditionId: `c${index}` }));
  // Ids 0 to 300 are 301 seeds and all stay, because room is made only when the count is already
  // above 300.
  for (let index = 0; index <= 300; index += 1) seed(index);
  expect(find('c0')).not.toBeNull();
  // A seed that is already known still makes room first: the count is 301, so the oldest, c0,
  // goes.
  seed(5);
  expect(find('c0')).toBeNull();
  expect(find('c1')).not.toBeNull();
  expect(find('c5')).not.toBeNull();
});
