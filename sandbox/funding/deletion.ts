import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf } from '../access';
import type { Account } from '../accounts/world';
import { micros } from '../money/amounts';
import { isOpen, walletFor } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { dropMember } from '../social/guildMembers';
import { roleOf } from '../social/guildRecords';
import { isActive } from '../social/payouts';
import { rewardAccount, rewardsLeft } from '../social/rewards';

/** Less than this can't be withdrawn, so it is given up with the account. */
const WITHDRAWABLE = micros(1);

export function deletionEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/users/:userId/account-deletion', (request) =>
    checkRecord(sandbox, callerOf(request)),
  );

  app.post('/api/users/:userId/account-deletion', (request) => {
    const account = callerOf(request);
    const { confirm, forfeitAtomic } = bodyOf(request);
    if (confirm !== 'DELETE') throw new Refusal(400, 'CONFIRMATION_REQUIRED');
    const check = checkRecord(sandbox, account);
    if (!check.canDelete) throw new Refusal(409, 'ACCOUNT_HAS_MONEY', check);
    if (forfeitAtomic !== check.forfeitAtomic) throw new Refusal(409, 'FORFEIT_CHANGED', check);
    leaveEverything(sandbox, account.userId);
    account.deleted = true;
    sandbox.changed();
    return { deleted: true };
  });
}

function checkRecord(sandbox: Sandbox, { userId }: Account) {
  const { cash, positions, operations } = walletFor(sandbox, userId);
  const held = positions.filter(({ shares, result }) => shares > 0 && result !== 'lost');
  const owned = Object.values(sandbox.world.social.guilds).filter(
    (guild) => roleOf(guild, userId) === 'owner',
  );
  const payouts = rewardAccount(sandbox, userId).payouts.filter(isActive);
  const openOperations = operations.filter(isOpen).length + payouts.length;
  const hasCash = cash >= WITHDRAWABLE;
  const blocked = hasCash || held.length + openOperations + owned.length > 0;
  return {
    userId,
    canDelete: !blocked,
    cashAtomic: String(cash),
    forfeitAtomic: String((hasCash ? 0 : cash) + Math.max(0, rewardsLeft(sandbox, userId))),
    openPositions: held.length,
    openOperations,
    ownedGuilds: owned.map(({ id, name, members }) => ({ id, name, memberCount: members.length })),
  };
}

function leaveEverything(sandbox: Sandbox, userId: string) {
  const { social } = sandbox.world;
  for (const guild of Object.values(social.guilds)) dropMember(sandbox, guild, userId);
  delete social.follows[userId];
  for (const [follower, followed] of Object.entries(social.follows)) {
    social.follows[follower] = followed.filter((id) => id !== userId);
  }
  social.stories = social.stories.filter((story) => story.userId !== userId);
}
