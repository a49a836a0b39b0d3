/*
 * Takes up a sign-out that was left pending, runs it once by itself, and offers the same function
 * for further tries. Progress is kept apart from the push session's own transition, because either
 * can end before the other; effects bring the two together. A time limit turns a long wait into a
 * failure the user can see.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { isCurrentPushAuth, signOutWithPushCleanup } from '../push/session';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';
import { isCardStep } from './onboardingSteps';
import type { OnboardingFlow } from './useOnboardingFlow';

const SIGN_OUT_LIMIT_MS = 30_000;
const STILL_SIGNING_OUT = 'Still signing out. Check your connection and try again.';

/** Finishes a sign-out that is still pending when the start screen is shown. */
export function usePendingSignOut(flow: OnboardingFlow) {
  const { ready, identity, push, step, isMounted, latestKit, setNote, setStep } = flow;
  const [progress, setProgress] = useState<'idle' | 'running' | 'failed'>('idle');
  const underWay = ready && push.transition === 'logout';
  const signingOut = underWay || progress === 'running';

  // Numbers the tries, so that when a second one starts, the first can no longer change the
  // progress or the note.
  const attempts = useRef(0);
  const finishSignOut = useCallback(async (): Promise<boolean> => {
    const attempt = ++attempts.current;
    const isLatest = () => isMounted() && attempt === attempts.current;
    setProgress('running');
    setNote('');
    const result = await signOutWithPushCleanup(() => latestKit.current.logout()).catch(() => null);
    if (result?.status === 'completed' || result?.status === 'stale') {
      if (isLatest()) setProgress('idle');
      // True only if nobody is signed in at the end. A stale result ends the progress as well but
      // gives false, so a caller does not go on as if signed out.
      return (
        result.status === 'completed' &&
        isMounted() &&
        result.identity === null &&
        isCurrentPushAuth(result.authEpoch, null)
      );
    }
    if (isLatest()) {
      setProgress('failed');
      setNote(STILL_SIGNING_OUT);
    }
    return false;
  }, [isMounted, latestKit, setNote]);

  // Allows one automatic try per mount; without it, a return to idle with the logout still pending
  // would start another.
  const finishedOnce = useRef(false);
  useEffect(() => {
    if (finishedOnce.current || !underWay || identity === null) return;
    if (progress !== 'idle' || isCardStep(step)) return;
    finishedOnce.current = true;
    forgetLastKnownBalance(identity);
    setStep('auth');
    void finishSignOut();
  }, [underWay, identity, progress, step, finishSignOut, setStep]);

  // Passing the limit does not cancel the request: it only shows the failure, and a later answer
  // from the latest try still counts.
  const watched = step === 'auth' && signingOut && progress !== 'failed';
  useEffect(() => {
    if (!watched) return;
    const timer = setTimeout(() => {
      setProgress('failed');
      setNote(STILL_SIGNING_OUT);
    }, SIGN_OUT_LIMIT_MS);
    return () => clearTimeout(timer);
  }, [watched, setNote]);

  // Remembers that the transition was seen during this progress. Only then does its absence after
  // a failure mean that the sign-out got through, and the failure can be taken back. The note is
  // cleared only if it is still this one.
  const seenUnderWay = useRef(false);
  useEffect(() => {
    if (progress === 'idle') {
      seenUnderWay.current = false;
    } else if (underWay) {
      seenUnderWay.current = true;
    } else if (progress === 'failed' && seenUnderWay.current) {
      seenUnderWay.current = false;
      setProgress('idle');
      setNote((shown) => (shown === STILL_SIGNING_OUT ? '' : shown));
    }
  }, [progress, underWay, setNote]);

  return { signingOut, failed: progress === 'failed', finishSignOut };
}
