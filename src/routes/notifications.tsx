import { PlainPage } from '../shell/PlainPage';

export default function Notifications() {
  return <PlainPage title="Notifications" />;
}
