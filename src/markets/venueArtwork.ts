/*
 * Holds the pictures of each trading venue for the trade header and the venue card, with their
 * sizes and positions, and finds them by the venue's id in any letter case. Venues with a picture
 * for each place are written out in full; the others share one balloon picture and one set of
 * measures.
 */
import { own } from '../lib/record';

export type TradeVenueArtwork = {
  header: number;
  card: number;
  headerWidth: number;
  headerHeight: number;
  cardWidth: number;
  cardHeight: number;
  /** From the top of its venue card; -2 where absent. */
  cardTop?: number;
  /** From the left edge of a card 359 points wide, and the same while venues are scanned. */
  cardLeft: number;
  scanningCardLeft: number;
};

/**
 * The same header size for every entry, whatever the size of its card picture.
 */
const HEADER = { headerWidth: 95, headerHeight: 96 };

/**
 * Uses one picture for both places. At 104 points high and -6 from the top its middle lies at 46,
 * the same as for the pictures 96 high at the default of -2.
 */
const balloon = (picture: number): TradeVenueArtwork => ({
  ...HEADER,
  header: picture,
  card: picture,
  cardWidth: 128,
  cardHeight: 104,
  cardTop: -6,
  cardLeft: 149,
  scanningCardLeft: 211,
});

/**
 * The left edges are set by hand for each picture and may let it run past the card: polymarket
 * while scanning ends at 191 + 179.33, about 370 of 359 points.
 */
const venues: Record<string, TradeVenueArtwork> = {
  polymarket: {
    ...HEADER,
    header: require('../../assets/murn/trade-placement/polymarket-header.png'),
    card: require('../../assets/murn/trade-placement/polymarket-card.png'),
    cardWidth: 179.33333333333334,
    cardHeight: 96,
    cardLeft: 141.02,
    scanningCardLeft: 191,
  },
  kalshi: {
    ...HEADER,
    header: require('../../assets/murn/trade-placement/kalshi-header.png'),
    card: require('../../assets/murn/trade-placement/kalshi-card.png'),
    cardWidth: 144,
    cardHeight: 96,
    cardLeft: 147,
    scanningCardLeft: 216,
  },
  manifold: {
    ...HEADER,
    header: require('../../assets/murn/rt-asset2.png'),
    card: require('../../assets/murn/trade-placement/manifold-card.png'),
    cardWidth: 185.33333333333334,
    cardHeight: 96,
    cardLeft: 136,
    scanningCardLeft: 197,
  },
  limitless: balloon(require('../../assets/murn/trade-placement/limitless-balloon.png')),
  predict: balloon(require('../../assets/murn/trade-placement/predict-balloon.png')),
  opinion: balloon(require('../../assets/murn/trade-placement/opinion-balloon.png')),
  probable: balloon(require('../../assets/murn/trade-placement/probable-balloon.png')),
  myriad: balloon(require('../../assets/murn/trade-placement/myriad-balloon.png')),
  hyperliquid: balloon(require('../../assets/murn/trade-placement/hyperliquid-balloon.png')),
  prophetx: balloon(require('../../assets/murn/trade-placement/prophetx-balloon.png')),
};

/**
 * The id is lowered first, as the keys are in lower case; a venue without artwork gives null.
 */
export const tradeVenueArtwork = (venue: string): TradeVenueArtwork | null =>
  own(venues, venue.toLowerCase()) ?? null;
