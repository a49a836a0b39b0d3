/*
 * Joins the parts of the start screen into the one object its view works from. All parts share one
 * flow, which holds the step and the note, and each moves the step on by itself. The intro runs on
 * timers that are held back while a saved session may still be restored. Notes and a return target
 * can also come in through the route.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { withdrawalReturnTarget } from '../session/withdrawalReturn';
import { WELCOME_FLY_AT, WELCOME_SHEET_AT } from '../ui/welcomeFlight';
import { isIntro } from './onboardingSteps';
import { useAccountLoad } from './useAccountLoad';
import { type OnboardingFlow, useOnboardingFlow } from './useOnboardingFlow';
import { usePendingSignOut } from './usePendingSignOut';
import { usePrivyConnection } from './usePrivyConnection';
import { useProfileSteps } from './useProfileSteps';
import { canSignIn, useSignInActions } from './useSignInActions';

const SLOW_AFTER_MS = 8_000;

const ROUTE_NOTES = {
  expired: 'Your session expired. Sign in again to continue.',
  deleted: 'Your account was deleted.',
};

/** Plays the opening, which waits while a returning user may still be let straight in. */
function useIntro({ ready, identity, push, setStep }: OnboardingFlow) {
  const connection = usePrivyConnection({
    watching: canSignIn,
    isReady: ready,
    hasUser: identity !== null,
    busy: push.transition !== null,
  });
  const { waiting, savedSession } = connection;
  const [slow, setSlow] = useState(false);
  // During the wait only a saved session holds the intro, so a newcomer sees it play while the
  // service is still starting. After the wait a signed-in user keeps it held, as the account load
  // then sets the step.
  const held = waiting ? savedSession : (canSignIn && !ready) || identity !== null;

  const skipIntro = useCallback(
    () => setStep((step) => (isIntro(step) ? 'auth' : step)),
    [setStep],
  );

  useEffect(() => {
    if (held) return;
    // Each timer looks at the step as it is when it fires, so a user who has already moved on is
    // not pulled back.
    const timers = [
      setTimeout(() => setStep((step) => (step === 'intro1' ? 'intro2' : step)), WELCOME_FLY_AT),
      setTimeout(skipIntro, WELCOME_SHEET_AT),
    ];
    return () => timers.forEach(clearTimeout);
  }, [held, setStep, skipIntro]);

  useEffect(() => {
    if (!waiting) return;
    // This timer runs even while the intro is held, so a wait of eight seconds ends at the auth
    // step instead of on a still scene. The cleanup resets slow when the wait is over.
    const timer = setTimeout(() => {
      setSlow(true);
      skipIntro();
    }, SLOW_AFTER_MS);
    return () => {
      clearTimeout(timer);
      setSlow(false);
    };
  }, [waiting, skipIntro]);

  return { connection: { ...connection, slow }, skipIntro };
}

export type Connection = ReturnType<typeof useIntro>['connection'];

export function useOnboarding() {
  const flow = useOnboardingFlow();
  const { setNote, setStep } = flow;
  const router = useRouter();
  const { expired, deleted, returnTo, withdrawalId, source } = useLocalSearchParams();
  // The memo gives one result per set of parameters, so the comparison below sees a change only
  // when the route has changed.
  const asked = useMemo(
    () => withdrawalReturnTarget({ returnTo, withdrawalId, source }),
    [returnTo, withdrawalId, source],
  );
  // Kept: the way back from a provider's sign-in page opens this screen again without parameters.
  const [returnTarget, setReturnTarget] = useState(asked);
  // Set during render, so React renders again at once with the new target. An empty result does
  // not clear the one already kept.
  if (asked && asked !== returnTarget) setReturnTarget(asked);

  const { connection, skipIntro } = useIntro(flow);
  const signOut = usePendingSignOut(flow);
  // Has to come after the sign-out part, whose finishSignOut it is given.
  const signIn = useSignInActions(flow, signOut.finishSignOut);
  const accountLoad = useAccountLoad(flow, returnTarget);
  const profile = useProfileSteps(flow, accountLoad);

  useEffect(() => {
    // If both are set, the deletion is told. Clearing the parameters runs this effect again, which
    // then finds no reason and leaves the note standing.
    const reason = deleted === '1' ? 'deleted' : expired === '1' ? 'expired' : null;
    if (!reason) return;
    setNote(ROUTE_NOTES[reason]);
    // Taken off the route, so that the same thing can be told a second time.
    router.setParams({ expired: undefined, deleted: undefined });
  }, [expired, deleted, router, setNote]);

  return {
    step: flow.step,
    note: flow.note,
    connection,
    skipIntro,
    signOut,
    signIn,
    profile,
    opening: accountLoad.opening,
    /** While a sign-out is under way there is nothing to load: the sheet tells how it goes. */
    retryAccount: () => (signOut.signingOut ? setStep('auth') : void accountLoad.load()),
    // The intro timers do not depend on the step, so going back to intro2 does not start them
    // again.
    leaveSheet: () => setStep((step) => (step === 'auth' ? 'intro2' : step)),
    leaveCard: () => setStep('auth'),
    showSignInHint: () =>
      setNote('Use any option above — if you already have an account we’ll take you straight in.'),
  };
}

export type OnboardingState = ReturnType<typeof useOnboarding>;
