/*
 * Keeps a fixed cast of traders and answers how a user id is shown to others. Ids and wallets are
 * worked out from the handles when the module loads, so they are the same in each run.
 * publicSummary looks among the traders first, then among the accounts, and gives an empty profile
 * if neither knows the id.
 */
import { accountById } from '../accounts/accounts';
import { rankOf } from '../money/rank';
import { walletFor } from '../money/wallet';
import type { Sandbox } from '../sandbox';
import { conditionIdOf } from './ids';
import { pictureUrl } from './pictures';

export type Trader = {
  userId: string;
  handle: string;
  displayName: string;
  face: string;
  tint: string;
  tier: string;
  wallet: string;
};

const people: [handle: string, name: string, face: string, tint: string, tier: string][] = [
  ['mara', 'Mara Lindqvist', '👩🏼‍🚀', '#c9b8f0', 'Oracle II'],
  ['deepvalue', 'Tunde Bakare', '👨🏿‍💻', '#b9e2c4', 'Master IV'],
  ['coldbrew', 'Nina Castellano', '👩🏽‍🎤', '#f6c3d8', 'Elite III'],
  ['northside', 'Owen Price', '👨🏻‍🌾', '#f8d3a8', 'Veteran V'],
  ['pollwatcher', 'Priya Raman', '👩🏾‍🏫', '#a9d4f5', 'Master I'],
  ['lateedge', 'Jonas Weber', '🧑🏻‍🎨', '#f3dfa2', 'Seasoned IV'],
  ['hoopsmath', 'Terrence Cole', '👨🏾‍🔬', '#f5b9a6', 'Elite V'],
  ['quietwhale', 'Sofia Marques', '🐳', '#b5d8f2', 'Oracle I'],
  ['fadethis', 'Kenji Mori', '🦊', '#f8d3a8', 'Veteran II'],
  ['sundaybets', 'Ruth Adeyemi', '👩🏿‍🍳', '#c4e6dc', 'Seasoned II'],
  ['gridline', 'Emil Novak', '🧑🏼‍🚒', '#d8d3f2', 'Casual V'],
  ['longshotlu', 'Lucia Ferrer', '👩🏻‍🎨', '#f6c3d8', 'Casual III'],
  ['twosigma', 'Amir Haddad', '🦉', '#e3d5c1', 'Master II'],
];

/**
 * 42 characters is the length of an Ethereum address with its 0x. The prefix keeps a handle that
 * reads like a market's slug from getting that market's id.
 */
export const walletOf = (name: string): string => conditionIdOf(`wallet/${name}`).slice(0, 42);

/**
 * Zeros fill the handle up to 19 characters, so one of 4 letters gets 15 of them. Renaming a
 * handle changes the user id and the wallet as well, and whatever was stored under the old id no
 * longer finds its trader.
 */
export const TRADERS: Trader[] = people.map(([handle, displayName, face, tint, tier]) => ({
  userId: `did:privy:trader${handle.padEnd(19, '0')}`,
  handle,
  displayName,
  face,
  tint,
  tier,
  wallet: walletOf(handle),
}));

export type PublicSummary = {
  userId: string;
  handle: string | null;
  displayName: string | null;
  avatarUrl: string | null;
  tier?: string;
  tierVerified?: boolean;
};

/** How a person is shown to others: one of the traders, or somebody with an account. */
export function publicSummary(sandbox: Sandbox, userId: string): PublicSummary {
  const trader = TRADERS.find((each) => each.userId === userId);
  if (trader) {
    const { handle, displayName, face, tint, tier } = trader;
    const avatarUrl = pictureUrl(sandbox, face, tint);
    return { userId, handle, displayName, avatarUrl, tier, tierVerified: true };
  }
  const account = accountById(sandbox, userId);
  // An unknown id still gives a result, with null names and no tier fields, so callers need not
  // handle a missing person. Returning here also means that a wallet is asked for only once the
  // account is known.
  if (!account) return { userId, handle: null, displayName: null, avatarUrl: null };
  const { handle, displayName, avatarUrl } = account;
  const { tier, tierVerified } = rankOf(walletFor(sandbox, userId));
  return { userId, handle, displayName, avatarUrl, tier, tierVerified };
}
