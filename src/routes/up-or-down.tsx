import { PlainPage } from '../shell/PlainPage';

export default function UpOrDown() {
  return <PlainPage title="Up or Down" />;
}
