import { PlainPage } from '../shell/PlainPage';

export default function BlockedAccounts() {
  return <PlainPage title="Blocked accounts" />;
}
