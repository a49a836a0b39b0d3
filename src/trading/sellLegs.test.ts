/*
 * Checks that sell legs passed as text come back complete or as an empty list, and which held
 * venues a sale is offered.
 */
import { heldSellLegs, sellLegsParam } from '../markets/sellLegs';
import { parseSellLegs, sellPickerVenues } from './sellLegs';

const leg = (venue: string, shares = 1) => ({ venue, venueMarketOutcomeId: `${venue}-1`, shares });

test('legs survive their way through a route, whole or not at all', () => {
  const legs = [leg('kalshi', 2), leg('polymarket')];
  const read = (...changed: object[]) => parseSellLegs(JSON.stringify(changed), 'kalshi-1').length;
  expect(parseSellLegs(sellLegsParam(legs), 'polymarket-1')).toEqual(legs);
  expect(parseSellLegs(sellLegsParam(legs), 'opinion-1')).toEqual([]);
  // The padding is spaces, which JSON allows, so only the length limit of 4096 rejects this text.
  expect(parseSellLegs(sellLegsParam(legs).padEnd(4097), 'kalshi-1')).toEqual([]);
  expect(read(...legs, leg('limitless'))).toBe(3);
  // In order: a single leg, a venue given twice, a venue that can't be quoted for a sale, and a
  // leg of zero shares.
  expect([
    read(leg('kalshi')),
    read(...legs, leg('kalshi')),
    read(...legs, leg('all')),
    read(...legs, leg('opinion', 0)),
  ]).toEqual([0, 0, 0, 0]);
});

test('only what a venue takes is offered', () => {
  const holding = (venue: string, size: number) => ({
    venue,
    venueMarketOutcomeId: 'vo',
    size,
    availableShares: size,
  });
  const held = [
    holding('polymarket', 0.009),
    holding('pred', 5),
    holding('kalshi', 1),
    holding('opinion', 2),
  ];
  // Opinion's 2 shares come before kalshi's 1 here, while the picker below keeps the order of the
  // holdings.
  expect(heldSellLegs(held).map(({ venue }) => venue)).toEqual(['opinion', 'kalshi']);
  const picker = { venue: 'limitless', heldVenues: held };
  expect(sellPickerVenues({ ...picker, fixed: true })).toEqual(['limitless']);
  expect(sellPickerVenues({ ...picker, fixed: false })).toEqual([
    'all',
    'kalshi',
    'opinion',
    'limitless',
  ]);
});
