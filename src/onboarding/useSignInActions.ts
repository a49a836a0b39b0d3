import { useRef, useState } from 'react';
import type { OAuthProvider } from '../platform/signIn';
import { runLoginTransition } from '../push/session';
import { buildSettings } from '../server/buildSettings';
import { useLatest } from '../ui/useLatest';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';
import type { OnboardingFlow } from './useOnboardingFlow';

export const canSignIn = Boolean(buildSettings.privyAppId);

const CODE_LENGTH = 6;

const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export function useSignInActions(flow: OnboardingFlow, finishSignOut: () => Promise<boolean>) {
  const { identity, push, isActive, isCurrentResult, latestKit, setNote, setStep } = flow;
  const [email, setEmail] = useState('');
  const [code, setCode] = useState('');
  const [chosen, setChosen] = useState<OAuthProvider | null>(null);
  const busy = push.transition === 'login';
  const step = useLatest(flow.step);
  /** A code was sent while its card was away. */
  const isCodeSent = useRef(false);

  async function doAuth(provider: OAuthProvider | 'email') {
    // Comes first: without its id the sign-in service never gets ready.
    if (!canSignIn) {
      setNote('Sign in is unavailable in this build. Please try again with a configured Murn app.');
      return;
    }
    if (busy) {
      // A code is still on its way: its card comes back rather than a button that does nothing.
      if (chosen === null) setStep(code.length === CODE_LENGTH ? 'otp' : 'email');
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
    const result = await runLoginTransition(() => latestKit.current.loginWithOAuth(provider));
    if (result.status === 'failed' && isCurrentResult(result)) {
      setNote('Sign in could not finish. Please try again.');
    }
  }

  async function doSendCode() {
    if (!isActive()) return;
    const result = await runLoginTransition(() => latestKit.current.sendCode(email.trim()));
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
    const result = await runLoginTransition(() => latestKit.current.loginWithCode(input));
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
