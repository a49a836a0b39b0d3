import { PlainPage } from '../../shell/PlainPage';

export default function RoutingScreen() {
  return <PlainPage title="Your order" />;
}
