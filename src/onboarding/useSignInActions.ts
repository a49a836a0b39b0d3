import { useState } from 'react';
import type { OAuthProvider } from '../platform/signIn';
import { runLoginTransition } from '../push/session';
import { buildSettings } from '../server/buildSettings';
import { forgetLastKnownBalance } from '../wallet/lastKnownBalance';
import type { OnboardingFlow } from './useOnboardingFlow';

export const canSignIn = Boolean(buildSettings.privyAppId);

const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export function useSignInActions(flow: OnboardingFlow, finishSignOut: () => Promise<boolean>) {
  const { identity, push, isActive, isCurrentResult, latestKit, setNote, setStep } = flow;
  const [email, setEmail] = useState('');
  const [code, setCode] = useState('');
  const [chosen, setChosen] = useState<OAuthProvider | null>(null);
  const busy = push.transition === 'login';

  async function doAuth(provider: OAuthProvider | 'email') {
    // Comes first: without its id the sign-in service never gets ready.
    if (!canSignIn) {
      setNote('Sign in is unavailable in this build. Please try again with a configured Murn app.');
      return;
    }
    if (provider === 'email' && busy && chosen === null) {
      // A code is still being sent: its card comes back rather than a button that does nothing.
      setStep('email');
      return;
    }
    if (!isActive()) return;
    setNote('');
    forgetLastKnownBalance(identity);
    if (identity !== null && !(await finishSignOut())) return;
    setChosen(provider === 'email' ? null : provider);
    if (provider === 'email') {
      const result = await runLoginTransition(() => undefined);
      if (result.status === 'completed' && isCurrentResult(result)) setStep('email');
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
      // Whoever has put the card away meanwhile is not pulled back to it.
      setStep((step) => (step === 'email' ? 'otp' : step));
    } else if (result.status === 'failed') {
      setNote('The code could not be sent. Please try again.');
    }
  }

  async function doVerify(typed: string) {
    if (typed.length !== 6 || !isActive()) return;
    const input = { code: typed, email: email.trim() };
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
    changeEmail(text: string) {
      setEmail(text);
      setNote('');
    },
    canSendCode: isEmail(email.trim()),
    doSendCode,
    code,
    changeCode(digits: string) {
      setCode(digits);
      void doVerify(digits);
    },
  };
}

export type SignInActions = ReturnType<typeof useSignInActions>;
