import { PlainPage } from '../../shell/PlainPage';

export default function ResultScreen() {
  return <PlainPage title="Receipt" />;
}
