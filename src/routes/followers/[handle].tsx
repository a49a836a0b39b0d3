import { PlainPage } from '../../shell/PlainPage';

export default function FollowersScreen() {
  return <PlainPage title="Followers" />;
}
