import { PlainPage } from '../shell/PlainPage';

export default function AccountSettings() {
  return <PlainPage title="Account settings" />;
}
