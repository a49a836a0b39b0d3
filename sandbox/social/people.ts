/*
 * Answers who follows, blocks and may see whom, from the follow and block lists in the sandbox's
 * world. There are two levels of access: opening a profile, and seeing what its owner writes and
 * trades, which also requires that the viewer has not blocked the owner.
 */
import { own } from '../../src/lib/record';
import { accountById, livingAccounts } from '../accounts/accounts';
import type { Account } from '../accounts/world';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';

export const followedBy = (sandbox: Sandbox, userId: string): string[] =>
  own(sandbox.world.social.follows, userId) ?? [];

/**
 * Only the following side is stored, so followers are found by going through everybody's list.
 */
export const followersOf = (sandbox: Sandbox, userId: string): string[] =>
  Object.entries(sandbox.world.social.follows)
    .filter(([, followed]) => followed.includes(userId))
    .map(([follower]) => follower);

export const blockedBy = (sandbox: Sandbox, userId: string): string[] =>
  own(sandbox.world.social.blocks, userId) ?? [];

/** Who blocked somebody can still look them up, to unblock them; the other way round is closed. */
function canOpen(sandbox: Sandbox, viewerId: string, account: Account | null): boolean {
  if (!account || account.deleted) return false;
  // Comes before the visibility check, so people can open their own account while it is hidden,
  // though not once it is deleted.
  if (account.userId === viewerId) return true;
  return account.publicVisibility && !blockedBy(sandbox, account.userId).includes(viewerId);
}

/** Whether what somebody writes and trades is shown to the viewer. */
export const canSee = (sandbox: Sandbox, viewerId: string, userId: string): boolean =>
  canOpen(sandbox, viewerId, accountById(sandbox, userId)) &&
  !blockedBy(sandbox, viewerId).includes(userId);

export function personFor(sandbox: Sandbox, viewerId: string, account: Account | null): Account {
  // An account that is absent, deleted, hidden or closed to the viewer gives the same 404, so the
  // answer does not tell which.
  if (!account || !canOpen(sandbox, viewerId, account)) throw notFound();
  return account;
}

/**
 * Uses the stricter check, so people the viewer has blocked are left out here although personFor
 * still opens them.
 */
export const peopleFor = (sandbox: Sandbox, viewerId: string): Account[] =>
  livingAccounts(sandbox).filter(({ userId }) => canSee(sandbox, viewerId, userId));

/** Either one has blocked the other. */
export const areApart = (sandbox: Sandbox, one: string, other: string): boolean =>
  blockedBy(sandbox, one).includes(other) || blockedBy(sandbox, other).includes(one);
