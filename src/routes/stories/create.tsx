export { CreateStory as default } from '../../stories/composer/CreateStory';
