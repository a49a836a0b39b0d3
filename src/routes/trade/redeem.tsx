export { RedeemSheet as default } from '../../trade-sheets/payout/RedeemSheet';
