/*
 * Draws one card for each market in the order given, keyed by condition id, with one shared style
 * object.
 */
import { LiveMarketCard } from '../../markets/LiveMarketCard';
import type { LiveMarket } from '../../markets/types';
import { openMarket } from '../openMarket';

const wide = { width: 'auto' } as const;

export const SearchCards = ({ markets }: { markets: readonly LiveMarket[] }) =>
  markets.map((market) => (
    <LiveMarketCard key={market.conditionId} market={market} onOpen={openMarket} style={wide} />
  ));
