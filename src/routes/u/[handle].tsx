import { PlainPage } from '../../shell/PlainPage';

export default function ProfileScreen() {
  return <PlainPage title="Profile" />;
}
