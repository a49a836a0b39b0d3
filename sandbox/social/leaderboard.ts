/*
 * Ranks the accounts that joined the leaderboard by their profit in a chosen window, and lets a
 * caller join or leave. The two membership routes only set a flag on the caller's account. The
 * ranking itself is not stored: each read works it out again from the trading records, so a change
 * of membership shows in the next answer.
 */
import type { FastifyInstance } from 'fastify';
import { callerOf } from '../access';
import { livingAccounts } from '../accounts/accounts';
import { publicSummary } from '../markets/traders';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { recordOf, type Window, windowOf, winRate } from './records';

const PLACES = 100;

export function leaderboardEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<{ Querystring: { window?: string } }>('/api/leaderboard', (request) => {
    const { userId, leaderboardMember } = callerOf(request);
    const timeframe = windowOf(request.query.window, '7d');
    const ranking = ranked(sandbox, timeframe);
    // The list and the total leave out members without trades, while the viewer is looked up in
    // the full ranking. Such a member therefore still gets their own row, with ranked false, and a
    // non-member gets null.
    const entries = ranking.filter((entry) => entry.ranked);
    return {
      entries: entries.slice(0, PLACES),
      viewer: ranking.find((entry) => entry.userId === userId) ?? null,
      viewerJoined: leaderboardMember,
      timeframe,
      total: entries.length,
    };
  });

  app.put('/api/leaderboard/membership', (request) => {
    const account = callerOf(request);
    if (account.restricted) throw new Refusal(403, 'ACCOUNT_RESTRICTED');
    if (!account.handle) throw new Refusal(409, 'HANDLE_REQUIRED');
    account.leaderboardMember = true;
    sandbox.changed();
    return { joined: true };
  });

  app.delete('/api/leaderboard/membership', (request) => {
    callerOf(request).leaderboardMember = false;
    sandbox.changed();
    return { joined: false };
  });
}

/** Members by profit; those who traded nothing come last and hold no place. */
function ranked(sandbox: Sandbox, window: Window) {
  // Having traded is the first sort key, so a member at -50 with trades stands above one at 0
  // without.
  return livingAccounts(sandbox)
    .filter(({ leaderboardMember }) => leaderboardMember)
    .map(({ userId }) => ({ userId, record: recordOf(sandbox, userId, window) }))
    .map((member) => ({ ...member, ranked: member.record.trades > 0 }))
    .sort((a, b) => Number(b.ranked) - Number(a.ranked) || b.record.pnlUsd - a.record.pnlUsd)
    .map(({ userId, record, ranked }, index) => {
      // The tier is taken out of the profile to sit beside it, and tierVerified appears only
      // together with a tier.
      const { tier, tierVerified, ...profile } = publicSummary(sandbox, userId);
      return {
        userId,
        rank: index + 1,
        ranked,
        profile,
        ...(tier && { tier, tierVerified }),
        totalPnlUsd: record.pnlUsd,
        winRatePct: winRate(record),
        marketsTraded: record.markets,
        wins: record.wins,
        losses: record.losses,
        volumeUsd: record.volumeUsd,
      };
    });
}
