import { PlainPage } from '../../shell/PlainPage';

export default function CreateStory() {
  return <PlainPage title="New story" />;
}
