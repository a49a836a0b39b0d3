import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { useSignIn } from '../platform/signIn';
import { isCurrentPushAuth, type PushTransitionResult, usePushSession } from '../push/session';
import { useLatest } from '../ui/useLatest';
import { useMounted } from '../ui/useMounted';
import type { Step } from './onboardingSteps';

/** What the parts of the start screen share: its step and note, and whom it is talking to. */
export function useOnboardingFlow() {
  const kit = useSignIn();
  const { state: push } = usePushSession();
  const [step, setStep] = useState<Step>('intro1');
  const [note, setNote] = useState('');

  const { ready } = kit;
  const identity = kit.user?.id ?? null;
  const { authEpoch } = push;
  /** Replaced with every change of the sign-in; work that began under an older one is dropped. */
  const session = useMemo(
    () => ({ ready, identity, authEpoch, active: false, loading: false }),
    [ready, identity, authEpoch],
  );
  useLayoutEffect(() => {
    session.active = true;
    return () => {
      session.active = false;
    };
  }, [session]);
  const isActive = useCallback(
    () => session.active && session.ready && isCurrentPushAuth(session.authEpoch, session.identity),
    [session],
  );

  const isMounted = useMounted();
  const isCurrentResult = useCallback(
    ({ authEpoch: epoch, identity: person }: PushTransitionResult<unknown>) =>
      isMounted() && isCurrentPushAuth(epoch, person),
    [isMounted],
  );

  // The kit's functions may belong to a render that a sign-out has made old.
  const latestKit = useLatest(kit);

  return {
    ready,
    identity,
    push,
    session,
    isActive,
    isMounted,
    isCurrentResult,
    latestKit,
    step,
    setStep,
    note,
    setNote,
  };
}

export type OnboardingFlow = ReturnType<typeof useOnboardingFlow>;
