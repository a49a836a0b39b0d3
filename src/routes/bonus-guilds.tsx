import { PlainPage } from '../shell/PlainPage';

export default function BonusGuilds() {
  return <PlainPage title="Bonus guilds" />;
}
