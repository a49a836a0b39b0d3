import { PlainPage } from '../shell/PlainPage';

export default function Markets() {
  return <PlainPage title="Markets" />;
}
