import { PlainPage } from '../shell/PlainPage';

export default function WithdrawScreen() {
  return <PlainPage title="Withdraw" />;
}
