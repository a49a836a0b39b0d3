import { PlainPage } from '../../shell/PlainPage';

export default function GuildEditor() {
  return <PlainPage title="Edit guild" />;
}
