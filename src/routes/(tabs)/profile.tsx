/*
 * Shows a plain page titled Profile and keeps no state.
 */
import { PlainPage } from '../../shell/PlainPage';

export default function Profile() {
  return <PlainPage title="Profile" />;
}
