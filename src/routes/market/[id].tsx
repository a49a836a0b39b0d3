import { PlainPage } from '../../shell/PlainPage';

export default function MarketRoute() {
  return <PlainPage title="Market" />;
}
