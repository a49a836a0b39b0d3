import { PlainPage } from '../../shell/PlainPage';

export default function JoinGuild() {
  return <PlainPage title="Join guild" />;
}
