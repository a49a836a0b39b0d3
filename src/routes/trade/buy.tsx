import { PlainPage } from '../../shell/PlainPage';

export default function BuySheet() {
  return <PlainPage title="Buy" />;
}
