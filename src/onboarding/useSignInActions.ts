import { useRef, useState } from 'react';
import type { OAuthProvider } from '../platform/signIn';
import { type PushTransitionResult, runLoginTransition } from '../push/session';
import { buildSettings } from '../server/buildSettings';
import { useLatest } from '../ui/useLatest';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';
import type { OnboardingFlow } from './useOnboardingFlow';

export const canSignIn = Boolean(buildSettings.privyAppId);

const CODE_LENGTH = 6;
const STILL_SENDING = 'Your code is still being sent. Check your connection.';
const STILL_CHECKING = 'Your code is still being checked. Check your connection.';

const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export function useSignInActions(flow: OnboardingFlow, finishSignOut: () => Promise<boolean>) {
  const { identity, push, isActive, isMounted, isCurrentResult, latestKit, setNote, setStep } =
    flow;
  const [email, setEmail] = useState('');
  const [code, setCode] = useState('');
  const [chosen, setChosen] = useState<OAuthProvider | null>(null);
  const busy = push.transition === 'login';
  const step = useLatest(flow.step);
  /** A code was sent while its card was away. */
  const isCodeSent = useRef(false);

  /** An answer that takes its time is said to, and counts when it comes. */
  async function attempt<T>(
    action: () => Promise<T>,
    slow: string,
  ): Promise<PushTransitionResult<T>> {
    const result = await runLoginTransition(action);
    if (result.status !== 'pending' || !result.later) return result;
    if (isMounted()) setNote(slow);
    const later = await result.later;
    if (isMounted()) setNote((note) => (note === slow ? '' : note));
    return later;
  }

  async function doAuth(provider: OAuthProvider | 'email') {
    // Comes first: without its id the sign-in service never gets ready.
    if (!canSignIn) {
      setNote('Sign in is unavailable in this build. Please try again with a configured Murn app.');
      return;
    }
    if (busy) {
      if (chosen !== null) return;
      // A code is still on its way: its card comes back rather than a button that does nothing.
      const isChecking = code.length === CODE_LENGTH;
      if (provider === 'email') setStep(isChecking ? 'otp' : 'email');
      else setNote(isChecking ? STILL_CHECKING : STILL_SENDING);
      return;
    }
    if (!isActive()) return;
    setNote('');
    forgetLastKnownBalance(identity);
    if (identity !== null && !(await finishSignOut())) return;
    setChosen(provider === 'email' ? null : provider);
    const next = isCodeSent.current ? 'otp' : 'email';
    isCodeSent.current = false;
    if (provider === 'email') {
      const result = await runLoginTransition(() => undefined);
      if (result.status === 'completed' && isCurrentResult(result)) setStep(next);
      return;
    }
    // People take their time on the service's own page, and need no word about it.
    const result = await attempt(() => latestKit.current.loginWithOAuth(provider), '');
    if (result.status === 'failed' && isCurrentResult(result)) {
      setNote('Sign in could not finish. Please try again.');
    }
  }

  async function doSendCode() {
    if (!isActive()) return;
    const result = await attempt(() => latestKit.current.sendCode(email.trim()), STILL_SENDING);
    if (!isCurrentResult(result)) return;
    if (result.status === 'completed' && result.value) {
      setNote('');
      setCode('');
      // Whoever has put the card away meanwhile finds the next one on coming back.
      if (step.current === 'email') setStep('otp');
      else isCodeSent.current = true;
    } else if (result.status === 'failed') {
      setNote('The code could not be sent. Please try again.');
    }
  }

  async function doVerify(typed: string) {
    if (typed.length !== CODE_LENGTH || !isActive()) return;
    const input = { code: typed, email: email.trim() };
    setNote('');
    const result = await attempt(() => latestKit.current.loginWithCode(input), STILL_CHECKING);
    if (!isCurrentResult(result)) return;
    if (result.status === 'completed') setNote('');
    if (result.status === 'failed') {
      setCode('');
      setNote('Verification could not finish. Please try again.');
    }
  }

  return {
    busy,
    /** The service whose own sign-in page is open. */
    openProvider: busy ? chosen : null,
    doAuth,
    email,
    /** The code on its way is for the address that stands there. */
    changeEmail(text: string) {
      if (busy) return;
      setEmail(text);
      setNote('');
    },
    canSendCode: isEmail(email.trim()),
    doSendCode,
    code,
    changeCode(digits: string) {
      if (busy) return;
      setCode(digits);
      void doVerify(digits);
    },
  };
}

export type SignInActions = ReturnType<typeof useSignInActions>;
