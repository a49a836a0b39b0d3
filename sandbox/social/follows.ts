/*
 * Keeps the list of people each user follows and answers questions about it: who is on it, how
 * they have traded and whom to add. The lists sit in social.follows under the follower's id, are
 * read through followedBy, and are replaced by a new array, not edited in place. Whoever replaces
 * one calls sandbox.changed() afterwards.
 */
import type { FastifyInstance } from 'fastify';
import { callerOf, limitOf } from '../access';
import { accountById } from '../accounts/accounts';
import { publicSummary } from '../markets/traders';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';
import { tell } from './notices';
import { canSee, followedBy, peopleFor } from './people';
import { recordOf, windowOf, winRate } from './records';

type Target = { Params: { targetUserId: string } };

export function followEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/users/:userId/following', (request) => {
    const { userId } = callerOf(request);
    const following = followedBy(sandbox, userId).filter((id) => canSee(sandbox, userId, id));
    return { following: following.map((id) => publicSummary(sandbox, id)) };
  });

  app.put<Target>('/api/users/:userId/following/:targetUserId', (request) => {
    const { userId } = callerOf(request);
    const { targetUserId } = request.params;
    if (targetUserId === userId) throw new Refusal(400, 'VALIDATION_FAILED');
    // An account that doesn't exist and one the caller can't see get the same answer, so the reply
    // doesn't tell them apart.
    if (!accountById(sandbox, targetUserId) || !canSee(sandbox, userId, targetUserId)) {
      throw notFound();
    }
    const followed = followedBy(sandbox, userId);
    // Repeating the request changes nothing and sends no second notice, yet still answers that the
    // user is followed.
    if (!followed.includes(targetUserId)) {
      sandbox.world.social.follows[userId] = [...followed, targetUserId];
      tell(sandbox, targetUserId, userId, {
        type: 'new_follower',
        title: 'New follower',
        did: 'follows you now',
      });
      sandbox.changed();
    }
    return { following: true };
  });

  app.delete<Target>('/api/users/:userId/following/:targetUserId', (request) => {
    unfollow(sandbox, callerOf(request).userId, request.params.targetUserId);
    return { following: false };
  });

  app.get<{ Querystring: { window?: string } }>('/api/users/:userId/follow-stats', (request) => {
    const window = windowOf(request.query.window, '30d');
    const followed = followedBy(sandbox, callerOf(request).userId);
    const records = followed.map((id) => recordOf(sandbox, id, window));
    // People whose win rate is null are left out instead of counting as zero. The others weigh the
    // same however much they traded: 40, 50 and 61 sum to 151, a third of that is 50.33, and
    // rounding to one decimal gives 50.3.
    const rates = records.map(winRate).filter((rate) => rate !== null);
    const sum = rates.reduce((total, rate) => total + rate, 0);
    return {
      following: followed.length,
      profitable: records.filter(({ pnlUsd }) => pnlUsd > 0).length,
      avgWinRatePct: rates.length === 0 ? null : Math.round((sum / rates.length) * 10) / 10,
    };
  });

  app.get<{ Querystring: { limit?: string } }>(
    '/api/users/:userId/suggested-follows',
    (request) => {
      const { userId } = callerOf(request);
      // The caller is in the set too, so nobody is suggested to themselves.
      const known = new Set([userId, ...followedBy(sandbox, userId)]);
      // Records are worked out only for accounts that are new to the caller and have a handle. The
      // cut comes after the sort, so it keeps those with the highest profit.
      const suggestions = peopleFor(sandbox, userId)
        .filter((account) => !known.has(account.userId) && account.handle)
        .map((account) => ({ account, record: recordOf(sandbox, account.userId, '30d') }))
        .filter(({ record }) => record.trades > 0)
        .sort((a, b) => b.record.pnlUsd - a.record.pnlUsd)
        .slice(0, limitOf(request.query.limit, 10))
        .map(({ account, record }) => ({
          ...publicSummary(sandbox, account.userId),
          marketsTraded: record.markets,
          winRatePct: winRate(record),
        }));
      return { suggestions };
    },
  );
}

/**
 * Needs no earlier follow: removing somebody who isn't on the list leaves the same people on it.
 * Removing the last one leaves an empty array, and the other person isn't told.
 */
export function unfollow(sandbox: Sandbox, userId: string, targetUserId: string): void {
  const rest = followedBy(sandbox, userId).filter((id) => id !== targetUserId);
  sandbox.world.social.follows[userId] = rest;
  sandbox.changed();
}
