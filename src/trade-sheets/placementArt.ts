/**
 * Holds the pictures for trade placement and the boxes that position them in the hero. The paths
 * are written out because the React Native bundler resolves `require` only for literal strings.
 */
export const tradePlacementAssets = {
  sky: require('../../assets/murn/trade-placement/sky.png'),
  scan: require('../../assets/murn/trade-placement/scanning-header.png'),
  success: require('../../assets/murn/trade-placement/success.png'),
  won: require('../../assets/murn/trade-placement/won.png'),
  resolved: require('../../assets/murn/trade-placement/resolved.png'),
  failed: require('../../assets/murn/trade-placement/failed.png'),
  polymarketBadge: require('../../assets/murn/trade-placement/polymarket-badge.svg'),
} satisfies Record<string, number>;

/** Where each picture sits in the hero's box of 95 by 96; some reach beyond it. */
export const tradePlacementHeaderGeometry = {
  scan: { width: 95, height: 96, left: 0, top: 0 },
  success: {
    width: 180.66666666666666,
    height: 180.66666666666666,
    left: -42.8994140625,
    top: -25.8779296875,
  },
  won: { width: 115, height: 116, left: -9.8955078125, top: -12 },
  resolved: { width: 95, height: 96, left: 0, top: 0 },
  failed: { width: 95, height: 96, left: 0, top: 0 },
};

/**
 * Taken from the geometry, so `sky` and `polymarketBadge`, which have no box there, are excluded.
 * A new graphic needs an entry in both objects under the same key.
 */
export type TradeGraphic = keyof typeof tradePlacementHeaderGeometry;
