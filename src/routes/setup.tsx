import { PlainPage } from '../shell/PlainPage';

export default function Setup() {
  return <PlainPage title="Set up Murn" />;
}
