/*
 * Fetches the id and profile of whoever is signed in, then leaves the start screen, or goes on to
 * the username step if there is no handle. An effect starts the load once per sign-in, and a retry
 * calls the same function; a flag on the shared session keeps two from running at once. Answers
 * are checked against the sign-in they were asked for, and dropped if it has changed. A second
 * effect goes back to the auth step when the account is gone.
 */
import { useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { isRecord } from '../lib/record';
import { prefetchDiscover } from '../markets/discoverStore';
import {
  capturePushAuth,
  consumePendingPushTap,
  discardPendingPushTap,
  isCurrentPushGuard,
} from '../push/session';
import { getMe, getProfile } from '../server/endpoints/accounts';
import { guildJoinTarget } from '../session/linkRules';
import { readPendingGuildInvite } from '../session/pendingGuildInvite';
import type { WithdrawalReturnTarget } from '../session/withdrawalReturn';
import { useLeadOn } from '../ui/useLeadOn';
import { setLastKnownBalanceIdentity } from '../wallet/lastKnownBalance';
import { needsAccount } from './onboardingSteps';
import type { OnboardingFlow } from './useOnboardingFlow';

type LoadedAccount = { userId: string; handle: string };

/** Loads whoever has signed in, and takes them on to where they belong. */
export function useAccountLoad(flow: OnboardingFlow, returnTarget: WithdrawalReturnTarget | null) {
  const { ready, identity, push, session, isActive, step, setStep, setNote } = flow;
  const router = useRouter();
  const leadOn = useLeadOn();
  const [opening, setOpening] = useState(false);
  const [account, setAccount] = useState<LoadedAccount | null>(null);

  const leave = useCallback(
    async (isCurrent: () => boolean) => {
      // A withdrawal to return to goes before an invite, which is then not even read.
      const invite = returnTarget ? null : await readPendingGuildInvite();
      // A link may have opened a screen over this one, which would be replaced in its place.
      leadOn(() => {
        // The sign-in may have changed while the invite was read, so it is checked again right
        // before navigating.
        if (!isCurrent()) return;
        if (!returnTarget && consumePendingPushTap()) {
          router.replace('/notifications');
          return;
        }
        discardPendingPushTap();
        router.replace(returnTarget ?? '/home');
        // Pushed on top of home, so that going back from the guild lands there.
        if (invite !== null) router.push(guildJoinTarget(invite));
      });
    },
    [leadOn, returnTarget, router],
  );

  const load = useCallback(async () => {
    const guard = capturePushAuth();
    if (!isActive() || session.identity === null || session.loading || !guard) return;
    const isCurrent = () => isActive() && isCurrentPushGuard(guard);
    // The flag belongs to this session object, and a new sign-in gets a new one. A load that ends
    // late therefore frees only its own session, not the one that followed.
    session.loading = true;
    setLastKnownBalanceIdentity(session.identity);
    prefetchDiscover();
    setOpening(true);
    setStep('account');
    setNote('');
    try {
      const { userId } = await getMe();
      if (!isCurrent()) return;
      const profile: unknown = await getProfile(userId);
      if (!isCurrent()) return;
      if (!userId || !isRecord(profile)) throw new Error('The account is incomplete.');
      // A missing, blank or non-text handle becomes '' and leads to the username step.
      const handle = typeof profile.handle === 'string' ? profile.handle.trim() : '';
      setAccount({ userId, handle });
      if (handle) {
        // Opening stays true on this path, so the spinner remains until the next screen takes
        // over.
        await leave(isCurrent);
      } else {
        discardPendingPushTap();
        setStep('username');
        setOpening(false);
      }
    } catch {
      if (!isCurrent()) return;
      setAccount(null);
      setNote('We could not load your account. Check your connection and try again.');
      setOpening(false);
    } finally {
      session.loading = false;
    }
  }, [isActive, session, leave, setNote, setStep]);

  const lastLoad = useRef<string | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these can make the load possible.
  useEffect(() => {
    if (!ready) return;
    if (identity === null) {
      lastLoad.current = null;
      setAccount(null);
      return;
    }
    // A sign-in counts as new when the person or the epoch changes: 'u1:4' loads once, and 'u1:5'
    // loads again. The key is stored only after the checks below, so a run that comes during a
    // transition does not use it up.
    const key = `${identity}:${push.authEpoch}`;
    if (!isActive() || push.transition !== null || key === lastLoad.current) return;
    lastLoad.current = key;
    void load();
  }, [ready, identity, push.authEpoch, push.transition, push.phase]);

  // Without this, somebody signed out in the middle would face a "Retry" that can do nothing.
  useEffect(() => {
    if (!ready || identity !== null || !needsAccount(step)) return;
    setOpening(false);
    setStep('auth');
  }, [ready, identity, step, setStep]);

  return {
    opening,
    account,
    load,
    keepHandle: (handle: string) => setAccount((last) => last && { ...last, handle }),
  };
}

export type AccountLoad = ReturnType<typeof useAccountLoad>;
