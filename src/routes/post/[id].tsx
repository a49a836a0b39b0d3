import { PlainPage } from '../../shell/PlainPage';

export default function PostScreen() {
  return <PlainPage title="Post" />;
}
