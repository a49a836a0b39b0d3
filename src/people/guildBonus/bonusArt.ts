/**
 * Keeps the bonus pictures under short keys, which a model can carry instead of an image. Each
 * path is a literal, as Metro requires for bundling.
 */
export const BONUS_ART = {
  dollar10: require('../../../assets/murn/bonus-dollar10.png'),
  gift: require('../../../assets/murn/bonus-gift.png'),
  check: require('../../../assets/murn/tr-confirmation-success.png'),
  hills: require('../../../assets/murn/bonus-hills.png'),
  shield: require('../../../assets/murn/bonus-shield.png'),
  shieldGrey: require('../../../assets/murn/bonus-shield-grey.png'),
  starGrey: require('../../../assets/murn/bonus-star-grey.png'),
};

export const BONUS_GREEN = '#34c759';
