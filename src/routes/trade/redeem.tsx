import { PlainPage } from '../../shell/PlainPage';

export default function RedeemSheet() {
  return <PlainPage title="Claim payout" />;
}
