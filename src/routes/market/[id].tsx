export { MarketPage as default } from '../../market-page/MarketPage';
