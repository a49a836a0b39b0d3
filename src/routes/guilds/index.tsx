import { PlainPage } from '../../shell/PlainPage';

export default function GuildsList() {
  return <PlainPage title="Guilds" />;
}
