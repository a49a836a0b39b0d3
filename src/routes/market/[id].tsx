export { MarketRoute as default } from '../../market-page/MarketRoute';
