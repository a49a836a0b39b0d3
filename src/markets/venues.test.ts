/*
 * Checks which venues are named for a market, a card and a trade, with a fixed time in place of
 * the server's clock. The builder makes verified matches that expire one millisecond after that
 * time, so each test changes just the condition it is about.
 */
import { venueDisplayName } from '../money/venueNames';
import {
  cardVenueIds,
  filledVenues,
  matchedVenueBadges,
  matchedVenueIds,
  matchedVenueNames,
} from './venues';

const NOW = 1000;
const match = (...matchedVenues: string[]) => ({
  matchStatus: 'verified',
  matchedVenues,
  matchesExpiresAtMs: NOW + 1,
});

// The id toString is also a property that plain objects inherit, so it shows that the lookup of
// names doesn't pick that up.
test('venues unknown to us go by their id', () =>
  expect(['agg', 'myprize', 'toString'].map(venueDisplayName)).toEqual([
    'Multiple venues',
    'myprize',
    'toString',
  ]));

test('a match counts while it is verified, unexpired and between venues', () => {
  const verified = match('kalshi', 'kalshi', 'polymarket');
  expect(matchedVenueIds(verified, NOW)).toEqual(['kalshi', 'polymarket']);
  expect(matchedVenueNames(verified, NOW)).toEqual(['Kalshi', 'Polymarket']);
  // At the very moment of expiry a match no longer counts.
  expect(matchedVenueIds(verified, NOW + 1)).toEqual([]);
  expect(matchedVenueIds({ ...verified, matchStatus: 'pending' }, NOW)).toEqual([]);
  // The same venue twice is one venue, and thus no match.
  expect(matchedVenueIds(match('kalshi', 'kalshi'), NOW)).toEqual([]);
  expect(matchedVenueIds(undefined, NOW)).toEqual([]);
});

test('a card shows the matches of its outcomes before those of its market', () => {
  const own = ['kalshi', 'novig', 'kalshi'];
  const market = match('opinion');
  expect(cardVenueIds(own, {}, [{}], NOW)).toEqual(['kalshi', 'novig']);
  // One matched venue is enough on a card, where polymarket is added in front.
  expect(cardVenueIds(own, market, [{}], NOW)).toEqual(['polymarket', 'opinion']);
  // As soon as one outcome has match data, the market's own is ignored: opinion is gone.
  expect(cardVenueIds(own, market, [{}, match('kalshi')], NOW)).toEqual(['polymarket', 'kalshi']);
  // A field set to null still counts as match data, so the card's own venues give way although
  // nothing is verified.
  expect(cardVenueIds(own, { matchesExpiresAtMs: null }, [], NOW)).toEqual(['polymarket']);
  // Without match data the very same array comes back, not a copy.
  expect(matchedVenueBadges(own, {}, NOW)).toBe(own);
  expect(matchedVenueBadges(own, match('kalshi'), NOW)).toEqual(['polymarket', 'kalshi']);
  expect(matchedVenueBadges(own, market, NOW)).toEqual(['polymarket']);
});

test('a trade names the venues that filled it', () => {
  // For agg only the trade's own venues count; the market's are no substitute, even when there are
  // none.
  expect(filledVenues('agg', ['kalshi'], ['novig', 'pred'])).toEqual(['novig', 'pred']);
  expect(filledVenues('agg', ['kalshi'])).toEqual([]);
  expect(filledVenues('novig', ['kalshi'])).toEqual(['novig']);
  expect(filledVenues(undefined, ['kalshi'])).toEqual(['kalshi']);
});
