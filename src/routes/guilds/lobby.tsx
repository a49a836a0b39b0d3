import { PlainPage } from '../../shell/PlainPage';

export default function Lobby() {
  return <PlainPage title="Guild lobby" />;
}
