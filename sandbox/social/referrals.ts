/*
 * Lets callers read and change their own referral code, list the living accounts they referred,
 * and see who referred them. All of it rests on two account fields, referralCode and referredBy,
 * and these routes only ever write the first. The account comes from callerOf in each route, not
 * from the path parameter.
 */
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { livingAccounts } from '../accounts/accounts';
import { publicSummary } from '../markets/traders';
import { isoTime } from '../money/amounts';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { invalid } from './input';

export function referralEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/users/:userId/referral-code', (request) => ({
    code: callerOf(request).referralCode,
  }));

  app.put('/api/users/:userId/referral-code', (request) => {
    const account = callerOf(request);
    // Codes are stored in upper case, which lets the search below compare exactly: " ab-12 "
    // becomes "AB-12" and passes. Missing text ends as an empty string and fails the pattern.
    const code = textOf(bodyOf(request).code)?.trim().toUpperCase() ?? '';
    if (!/^[A-Z0-9_-]{4,12}$/.test(code)) throw invalid();
    const holder = livingAccounts(sandbox).find(({ referralCode }) => referralCode === code);
    // Compares account objects, so sending one's current code again succeeds instead of clashing
    // with itself.
    if (holder && holder !== account) throw new Refusal(409, 'REFERRAL_CODE_TAKEN');
    account.referralCode = code;
    sandbox.changed();
    return { code };
  });

  app.get('/api/users/:userId/referrals', (request) => {
    const { userId } = callerOf(request);
    const referrals = livingAccounts(sandbox).filter(({ referredBy }) => referredBy === userId);
    return {
      // Codes are given at sign-up.
      referrals: referrals.map((account) => ({
        userId: account.userId,
        profile: publicSummary(sandbox, account.userId),
        appliedAt: isoTime(account.createdAt),
      })),
    };
  });

  app.get('/api/users/:userId/referral/status', (request) => {
    const { referredBy } = callerOf(request);
    return {
      applied: referredBy !== null,
      referredBy: referredBy && publicSummary(sandbox, referredBy),
    };
  });
}
