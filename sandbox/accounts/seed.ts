import { pictureUrl } from '../markets/pictures';
import { TRADERS } from '../markets/traders';
import type { Sandbox } from '../sandbox';
import { createAccount } from './accounts';

export const DEMO_EMAIL = 'demo@murn.test';
export const LEGACY_EMAIL = 'legacy@murn.test';

export function seedAccounts(sandbox: Sandbox): void {
  for (const { userId, handle, displayName, face, tint } of TRADERS) {
    const avatarUrl = pictureUrl(sandbox, face, tint);
    createAccount(sandbox, { email: null, userId, handle, displayName, avatarUrl });
  }
  createAccount(sandbox, {
    email: DEMO_EMAIL,
    handle: 'demo',
    displayName: 'Demo',
    avatarUrl: pictureUrl(sandbox, '🦉', '#b5d8f2'),
    referralCode: 'MURNDEMO',
    leaderboardMember: true,
  });
  createAccount(sandbox, { email: LEGACY_EMAIL, handle: 'legacy', displayName: 'Legacy' });
}
