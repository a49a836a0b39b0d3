import { PlainPage } from '../shell/PlainPage';

export default function DepositScreen() {
  return <PlainPage title="Card deposit" />;
}
