/*
 * Assembles what the setup steps share: the current step and its fade, picked topics, the account,
 * invites, and the crypto and card deposits. The entry parameters choose between the full
 * onboarding and a visit that only adds funds, which decides the first step, the progress figures
 * and where leaving leads. Moving on through go, and gaining or losing screen focus, cancels open
 * deposit requests.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { usePushAccess } from '../../push/pushAccess';
import { getMe, updateProfile } from '../../server/endpoints/accounts';
import { goBack } from '../../ui/goBack';
import { useCardDeposit } from '../card/useCardDeposit';
import { useCryptoDeposit } from '../crypto/useCryptoDeposit';
import { useFundingAuthority } from '../useFundingAuthority';
import { createSetupAccount } from './setupAccount';
import { type DepositMethod, type SetupParams, type SetupStep, setupEntry } from './setupParams';
import { useSuggestions } from './suggestions';
import { useInvites } from './useInvites';
import { useStepChange } from './useStepChange';

const FUNDS_STEPS: readonly SetupStep[] = ['funds', 'deposit', 'incoming'];

export type StepProps = { setup: ReturnType<typeof useSetup> };

/** Everything that the steps of one visit share. */
export function useSetup(params: SetupParams) {
  // Parsed once, so later changes of the route parameters don't alter a visit under way.
  const [entry] = useState(() => setupEntry(params));
  const { fundsOnly } = entry;
  const change = useStepChange<SetupStep>(fundsOnly ? 'funds' : 'welcome');
  const { step } = change;
  // One topic starts out picked; togglePick can remove it and leave the list empty.
  const [picks, setPicks] = useState<readonly string[]>(['sports']);
  const [method, setMethod] = useState<DepositMethod>(entry.method);

  const [account] = useState(() => createSetupAccount({ getMe, updateProfile }));
  const { userId, failed } = useSyncExternalStore(account.subscribe, account.get);
  // A visit that only adds funds withholds the id here, as suggestions belong to the onboarding.
  const follows = useSuggestions(account, fundsOnly ? null : userId);
  const invites = useInvites();
  const pushAccess = usePushAccess();

  const isFunding = FUNDS_STEPS.includes(step);
  const funding = useFundingAuthority(isFunding);
  const { canFund } = funding;
  useEffect(() => {
    account.start();
    return account.stop;
  }, [account]);
  useEffect(() => {
    // The failure is read from the store and isn't a dependency, so a failed lookup doesn't by
    // itself start another round. A change of canFund does run this again.
    if (canFund && account.get().failed && !userId) account.retryMe();
  }, [account, canFund, userId]);

  // Gets change.go instead of the go below, so a step change made by the deposit itself doesn't
  // cancel its own request.
  const crypto = useCryptoDeposit({ network: entry.network, step, userId, funding, go: change.go });
  const card = useCardDeposit({
    amount: entry.amount,
    reads: canFund && step === 'funds' && method === 'card',
    account,
    funding,
  });

  // Taken out singly so that cancel, and with it the focus effect, changes only when one of these
  // functions does. An effect that reran at other times would cancel a request in progress.
  const { cancelRequest } = crypto.deposit;
  const { cancelCheckout } = card.deposit;
  const cancel = useCallback(() => {
    cancelRequest();
    cancelCheckout();
  }, [cancelCheckout, cancelRequest]);
  useFocusEffect(
    useCallback(() => {
      cancel();
      return cancel;
    }, [cancel]),
  );

  const go = (next: SetupStep) => {
    cancel();
    change.go(next);
  };
  // Replaces the route, so that going back doesn't lead into the setup again.
  const finishOnboarding = () => router.replace('/home');
  return {
    step,
    opacity: change.opacity,
    go,
    /** Leaves the steps that add funds, for the next step or for where they were opened. */
    leaveFunds(next: SetupStep) {
      cancel();
      if (fundsOnly) goBack();
      else change.go(next);
    },
    // For funds alone, 'deposit' is step 2 of 3; in the onboarding the funds steps together stand
    // at 3 of 5.
    fundsProgress: (at: SetupStep) =>
      fundsOnly ? { steps: 3, progress: FUNDS_STEPS.indexOf(at) + 1 } : { steps: 5, progress: 3 },
    finishOnboarding,
    /** Notifications are offered only where the phone can still ask about them. */
    leaveBrokers: () => (pushAccess === 'askable' ? go('notifications') : finishOnboarding()),

    picks,
    togglePick: (topic: string) =>
      setPicks((held) =>
        held.includes(topic) ? held.filter((pick) => pick !== topic) : [...held, topic],
      ),
    method,
    setMethod,
    account,
    userId,
    accountFailed: failed,
    follows,
    invites,
    isFunding,
    funding,
    crypto,
    card,
  };
}
