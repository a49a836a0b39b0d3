import { PlainPage } from '../../shell/PlainPage';

export default function Community() {
  return <PlainPage title="Community" />;
}
