export { StoryViewer as default } from '../../stories/viewer/StoryViewer';
