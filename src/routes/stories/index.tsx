import { PlainPage } from '../../shell/PlainPage';

export default function StoryViewer() {
  return <PlainPage title="Stories" />;
}
