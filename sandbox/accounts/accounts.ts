import { own } from '../../src/lib/record';
import type { Sandbox } from '../sandbox';
import type { Account } from './world';

export function createAccount(
  sandbox: Sandbox,
  fields: Partial<Account> & Pick<Account, 'email'>,
): Account {
  const account: Account = {
    userId: `did:privy:${idText(sandbox, 25, 'abcdefghijklmnopqrstuvwxyz0123456789')}`,
    provider: 'email',
    createdAt: sandbox.now(),
    handle: null,
    displayName: null,
    avatarUrl: null,
    publicVisibility: true,
    leaderboardMember: false,
    topics: [],
    restricted: false,
    deleted: false,
    wallets: {
      evm: `0x${idText(sandbox, 40, '0123456789abcdef')}`,
      solana: idText(sandbox, 44, '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz'),
    },
    referralCode: idText(sandbox, 8, 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'),
    referredBy: null,
    ...fields,
  };
  sandbox.world.accounts.byId[account.userId] = account;
  sandbox.changed();
  return account;
}

export const accountById = (sandbox: Sandbox, userId: string): Account | null =>
  own(sandbox.world.accounts.byId, userId) ?? null;

export const livingAccounts = (sandbox: Sandbox): Account[] =>
  Object.values(sandbox.world.accounts.byId).filter((account) => !account.deleted);

export const accountByEmail = (sandbox: Sandbox, email: string): Account | null =>
  livingAccounts(sandbox).find((account) => account.email === email.trim().toLowerCase()) ?? null;

export const accountByHandle = (sandbox: Sandbox, handle: string): Account | null =>
  livingAccounts(sandbox).find(
    (account) => account.handle?.toLowerCase() === handle.trim().toLowerCase(),
  ) ?? null;

function idText(sandbox: Sandbox, length: number, letters: string): string {
  let text = '';
  while (text.length < length) text += letters[Math.floor(sandbox.random() * letters.length)];
  return text;
}
