/**
 * Maps venue ids to a logo and the square it is drawn in, built once when the module loads. The
 * edge is 16 unless an entry gives its own, as opinion does with 13 and probable with 14, so style
 * and source stay together for whoever draws them.
 */
export type VenueLogo = { source: number; style: { width: number; height: number } };

const logo = (source: number, edge = 16): VenueLogo => ({
  source,
  style: { width: edge, height: edge },
});

/** Venues without a logo of their own show the first letter of their name. */
export const venueLogos: Readonly<Record<string, VenueLogo>> = {
  polymarket: logo(require('../../assets/venues/polymarket.svg')),
  kalshi: logo(require('../../assets/venues/kalshi.svg')),
  limitless: logo(require('../../assets/venues/limitless.svg')),
  predict: logo(require('../../assets/venues/predict.svg')),
  hyperliquid: logo(require('../../assets/venues/hyperliquid.svg')),
  myriad: logo(require('../../assets/venues/myriad.svg')),
  prophetx: logo(require('../../assets/venues/prophetx.svg')),
  opinion: logo(require('../../assets/venues/opinion.svg'), 13),
  probable: logo(require('../../assets/venues/probable.png'), 14),
};
