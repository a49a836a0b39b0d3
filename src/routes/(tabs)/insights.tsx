import { PlainPage } from '../../shell/PlainPage';

export default function Insights() {
  return <PlainPage title="Insights" />;
}
