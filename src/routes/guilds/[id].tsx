import { PlainPage } from '../../shell/PlainPage';

export default function GuildPage() {
  return <PlainPage title="Guild" />;
}
