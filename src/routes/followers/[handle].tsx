export { FollowersScreen as default } from '../../social/FollowersScreen';
