export { WalletHistoryLanding as default } from '../../withdraw/history/WalletHistoryLanding';
