/** The size in which the promotions' art is drawn; cards keep the height. */
export const PROMO_WIDTH = 369;
export const PROMO_HEIGHT = 151;
export const PROMO_RADIUS = 24;
