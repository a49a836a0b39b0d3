export { Notifications as default } from '../social/Notifications';
