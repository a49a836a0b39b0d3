export { StoriesLayout as default } from '../../stories/StoriesLayout';
