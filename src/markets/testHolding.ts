/*
 * Builds a complete held position for tests from a map of venue to share count. The value at 0.5 a
 * share and the unrealized profit of 0.1 a share follow from the sum, and each venue becomes one
 * part under agg. Both partials are spread last and win over the defaults, but nothing is computed
 * again from them; an agg given inside change replaces the whole nested record.
 */
import type { AggPosition } from '../server/records/insights';
import type { Holding } from './holding';

type Venues = Record<string, number>;

/** A held position for tests, on the venues named with their shares; name what matters to yours. */
export function testHolding(
  venues: Venues,
  change: Partial<Holding> = {},
  agg: Partial<AggPosition> = {},
): Holding {
  const shares = Object.values(venues).reduce((sum, size) => sum + size, 0);
  return {
    positionId: null,
    conditionId: '0xab',
    question: 'Will it rain?',
    outcome: 'Yes',
    currentSharesBalance: shares,
    currentPrice: 0.5,
    avgEntryPrice: 0.4,
    currentValueUsd: shares * 0.5,
    totalPnlUsd: null,
    unrealizedPnlUsd: shares * 0.1,
    realizedPnlUsd: null,
    agg: {
      id: 'position',
      targetMarketId: 'target',
      status: 'active',
      redeemStatus: 'ineligible',
      winner: null,
      payoutEligible: false,
      question: 'Will it rain?',
      outcome: 'Yes',
      image: null,
      shares,
      averageEntryPrice: 0.4,
      currentPrice: 0.5,
      valueUsd: shares * 0.5,
      unrealizedPnlUsd: shares * 0.1,
      priceSource: 'book',
      bookQuality: 'good',
      venues: Object.entries(venues).map(([venue, size]) => ({
        venue,
        venueMarketId: `${venue}-market`,
        venueMarketOutcomeId: `${venue}-outcome`,
        size,
      })),
      ...agg,
    },
    ...change,
  };
}
