export { BuySheet as default } from '../../trade-sheets/buy/BuySheet';
