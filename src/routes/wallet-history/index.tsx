import { PlainPage } from '../../shell/PlainPage';

export default function WalletHistoryLanding() {
  return <PlainPage title="Wallet history" />;
}
