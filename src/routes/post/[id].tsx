export { PostScreen as default } from '../../social/PostScreen';
