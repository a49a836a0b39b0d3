/*
 * Shows a plain page titled Search and keeps no state.
 */
import { PlainPage } from '../../shell/PlainPage';

export default function Search() {
  return <PlainPage title="Search" />;
}
