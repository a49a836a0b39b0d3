export { DepositScreen as default } from '../funding/coinbase/CoinbaseDepositScreen';
