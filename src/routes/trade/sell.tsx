export { SellSheet as default } from '../../trade-sheets/sell/SellSheet';
