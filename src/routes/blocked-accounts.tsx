export { BlockedAccounts as default } from '../moderation/BlockedAccounts';
