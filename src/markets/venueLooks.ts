/*
 * Keeps everything that sets a venue apart on screen in one table: its logo, its trade artwork and
 * its two colors. The lookups at the end read from that table, so a venue is added or changed in
 * one place. A null in the table means that the venue has no such thing, and callers have to draw
 * something else or nothing. The small builders only fill in measures that several venues share.
 */
import { own } from '../lib/record';
import type { VenueId } from '../money/venueNames';

export type VenueLogo = { source: number; style: { width: number; height: number } };

/**
 * The pictures are the numbers that require gives for bundled images, not paths. Sizes and offsets
 * are in points and belong to the picture, so a new picture needs its measures checked as well.
 */
export type TradeVenueArtwork = {
  header: number;
  card: number;
  headerWidth: number;
  headerHeight: number;
  cardWidth: number;
  cardHeight: number;
  /** Where its large balloon stands, as a part of the width; the middle where absent. */
  cardMiddle?: number;
  /** From the top of its venue card; -2 where absent. */
  cardTop?: number;
  /** From the left edge of a card 359 points wide, and the same while venues are scanned. */
  cardLeft: number;
  scanningCardLeft: number;
};

/**
 * This and the two builders must stand above the table, which uses them as soon as the module
 * loads.
 */
const HEADER = { headerWidth: 95, headerHeight: 96 };

/**
 * For venues with a single picture, used in the header and on the card alike. Its middle lies 46
 * points below the card's top, -6 + 52, level with the pictures 96 high at -2 + 48.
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
 * Logos are square; a smaller edge is passed where one should take less room than the usual 16.
 */
const logo = (source: number, edge = 16): VenueLogo => ({
  source,
  style: { width: edge, height: edge },
});

type VenueLook = {
  /** Without one, the first letter of the name is shown. */
  logo: VenueLogo | null;
  artwork: TradeVenueArtwork | null;
  /** Its part of an order's route, and of what is held. */
  routeColor: string | null;
  /**
   * Kept apart from the route color, as the two differ wherever both are set, and a venue may have
   * only the first: opinion, probable and prophetx have no holding color.
   */
  holdingColor: string | null;
};

/**
 * The Record type demands an entry for every VenueId, so a venue added there doesn't compile until
 * it has a look here, even if all its fields are null, as for novig and pred.
 */
const looks: Readonly<Record<VenueId | 'manifold', VenueLook>> = {
  polymarket: {
    logo: logo(require('../../assets/venues/polymarket.svg')),
    artwork: {
      ...HEADER,
      header: require('../../assets/murn/trade-placement/polymarket-header.png'),
      card: require('../../assets/murn/trade-placement/polymarket-card.png'),
      cardWidth: 179.33333333333334,
      cardHeight: 96,
      cardMiddle: 0.46,
      cardLeft: 141.02,
      scanningCardLeft: 191,
    },
    routeColor: '#2563eb',
    holdingColor: '#2E5CFF',
  },
  kalshi: {
    logo: logo(require('../../assets/venues/kalshi.svg')),
    artwork: {
      ...HEADER,
      header: require('../../assets/murn/trade-placement/kalshi-header.png'),
      card: require('../../assets/murn/trade-placement/kalshi-card.png'),
      cardWidth: 144,
      cardHeight: 96,
      cardLeft: 147,
      scanningCardLeft: 216,
    },
    routeColor: '#059669',
    holdingColor: '#00D295',
  },
  limitless: {
    logo: logo(require('../../assets/venues/limitless.svg')),
    artwork: balloon(require('../../assets/murn/trade-placement/limitless-balloon.png')),
    routeColor: '#84cc16',
    holdingColor: '#C4FF00',
  },
  opinion: {
    logo: logo(require('../../assets/venues/opinion.svg'), 13),
    artwork: balloon(require('../../assets/murn/trade-placement/opinion-balloon.png')),
    routeColor: '#f97316',
    holdingColor: null,
  },
  predict: {
    logo: logo(require('../../assets/venues/predict.svg')),
    artwork: balloon(require('../../assets/murn/trade-placement/predict-balloon.png')),
    routeColor: '#7c3aed',
    holdingColor: '#6E57F9',
  },
  probable: {
    logo: logo(require('../../assets/venues/probable.png'), 14),
    artwork: balloon(require('../../assets/murn/trade-placement/probable-balloon.png')),
    routeColor: '#db2777',
    holdingColor: null,
  },
  myriad: {
    logo: logo(require('../../assets/venues/myriad.svg')),
    artwork: balloon(require('../../assets/murn/trade-placement/myriad-balloon.png')),
    routeColor: '#0ea5e9',
    holdingColor: '#1d293d',
  },
  hyperliquid: {
    logo: logo(require('../../assets/venues/hyperliquid.svg')),
    artwork: balloon(require('../../assets/murn/trade-placement/hyperliquid-balloon.png')),
    routeColor: '#0f766e',
    holdingColor: '#97FCE4',
  },
  novig: {
    logo: null,
    artwork: null,
    routeColor: null,
    holdingColor: null,
  },
  prophetx: {
    logo: logo(require('../../assets/venues/prophetx.svg')),
    artwork: balloon(require('../../assets/murn/trade-placement/prophetx-balloon.png')),
    routeColor: '#eab308',
    holdingColor: null,
  },
  pred: {
    logo: null,
    artwork: null,
    routeColor: null,
    holdingColor: null,
  },
  manifold: {
    logo: null,
    artwork: {
      ...HEADER,
      header: require('../../assets/murn/rt-asset2.png'),
      card: require('../../assets/murn/trade-placement/manifold-card.png'),
      cardWidth: 185.33333333333334,
      cardHeight: 96,
      cardMiddle: 0.46,
      cardLeft: 136,
      scanningCardLeft: 197,
    },
    routeColor: null,
    holdingColor: null,
  },
};

/**
 * Matches the id exactly as written, so "Kalshi" finds nothing here; an id that isn't in the table
 * gives undefined.
 */
export const venueLook = (venue: string): VenueLook | undefined => own(looks, venue);

/**
 * Venues whose logo is null are left out instead of being mapped to null, so novig, pred and
 * manifold have no key and 9 of the 12 looks remain.
 */
export const venueLogos: Readonly<Record<string, VenueLogo>> = Object.fromEntries(
  Object.entries(looks).flatMap(([id, look]) => (look.logo ? [[id, look.logo]] : [])),
);

/**
 * Unlike venueLook this accepts any letter case. An unknown venue and a known one without artwork
 * both give null.
 */
export const tradeVenueArtwork = (venue: string): TradeVenueArtwork | null =>
  venueLook(venue.toLowerCase())?.artwork ?? null;
