import { Notice } from '../ui/Notice';

export const BlockedNotice = () => (
  <Notice title="This account is blocked. Manage blocked accounts in Profile settings." />
);
