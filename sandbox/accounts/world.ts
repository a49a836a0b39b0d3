import { randomBytes } from 'node:crypto';

export type Account = {
  userId: string;
  email: string | null;
  provider: 'email' | 'google' | 'twitter';
  createdAt: number;
  handle: string | null;
  displayName: string | null;
  avatarUrl: string | null;
  bio?: string | null;
  publicVisibility: boolean;
  leaderboardMember: boolean;
  topics: string[];
  restricted: boolean;
  deleted: boolean;
  wallets: { evm: string; solana: string };
  referralCode: string;
  referredBy: string | null;
};

export type SignInSession = { userId: string; refreshToken: string };

export type AccountsWorld = {
  signingSecret: string;
  byId: Record<string, Account>;
  sessions: Record<string, SignInSession>;
};

export const freshAccounts = (): AccountsWorld => ({
  signingSecret: randomBytes(32).toString('hex'),
  byId: {},
  sessions: {},
});
