import { PlainPage } from '../shell/PlainPage';

export default function Activity() {
  return <PlainPage title="Activity" />;
}
