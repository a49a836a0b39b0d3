import { getFullProfile, getReferralCode } from '../server/endpoints/accounts';
import type { MeAccount, OwnProfile } from '../server/records/people';
import { createReading } from '../ui/reading';
import { useReading } from '../ui/useReading';
import { sharedMe } from '../wallet/tradingAccount';

export type OwnAccount = MeAccount & { profile: OwnProfile };

/** Whom the server takes the person signed in for. */
export const viewer = createReading('viewer', (_: 'me') => sharedMe(), {
  freshMs: 60_000,
  steady: true,
});
export const readViewerId = async (signal?: AbortSignal) =>
  (await viewer.read('me', signal)).userId;

export const useViewerId = (): string | null => useReading(viewer, 'me').value?.userId ?? null;

export const ownAccount = createReading(
  'own account',
  async (_: 'viewer', signal): Promise<OwnAccount> => {
    const me = await sharedMe();
    return { ...me, profile: await getFullProfile(me.userId, { signal }) };
  },
);

/** Shows everywhere what the server has taken of a change. */
export const changeOwnProfile = (fields: Partial<OwnProfile>) =>
  ownAccount.change((account) => ({ ...account, profile: { ...account.profile, ...fields } }));

/** All screens that ask share one reading, so a change made on one shows on the others. */
export const useOwnAccount = () => useReading(ownAccount, 'viewer');

const ownReferralCode = createReading('own referral code', (userId: string) =>
  getReferralCode(userId),
);

/** Shows everywhere the code that the server has taken. */
export const changeReferralCode = (code: string) =>
  ownReferralCode.change((held) => ({ ...held, code }));

export const useReferralCode = (userId: string | null) => useReading(ownReferralCode, userId);
