import { getMarket } from '../server/endpoints/markets';
import { createReading } from '../ui/reading';

/** The market that a post or a trade is about. */
export const tradedMarket = createReading(
  'traded market',
  (id: string, signal) => getMarket(id, signal),
  { freshMs: 30_000 },
);
