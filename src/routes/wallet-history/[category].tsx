import { PlainPage } from '../../shell/PlainPage';

export default function WalletHistoryCategoryPage() {
  return <PlainPage title="Wallet history" />;
}
