import { PlainPage } from '../../shell/PlainPage';

export default function SellSheet() {
  return <PlainPage title="Sell" />;
}
