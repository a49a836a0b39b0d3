import type { MarketSummary } from './markets';

/** An open two-way market for tests; name what matters to yours. */
export const testMarket = <Change extends Partial<MarketSummary>>(change: Change) => ({
  conditionId: '0xab',
  question: 'Will it rain?',
  slug: 'rain',
  kind: 'binary' as const,
  category: null,
  outcomes: ['Yes', 'No'].map((name) => ({ id: name, name, probability: 0.5, priceCents: 50 })),
  status: 'open' as const,
  tradeable: true,
  winner: null,
  closesAtMs: null,
  volumeUsd: null,
  volume24hUsd: null,
  liquidityUsd: null,
  imageUrl: null,
  ...change,
});
