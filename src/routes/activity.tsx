export { Activity as default } from '../social/Activity';
