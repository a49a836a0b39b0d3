export { WalletHistoryCategoryPage as default } from '../../withdraw/history/WalletHistoryCategoryPage';
