export { AccountSettings as default } from '../profile/AccountSettings';
