/*
 * Ties a crypto deposit's state to the steps of the funding screen. The deposit object holds the
 * state and does the loading; the effects here decide, from the current step and the account's
 * funding authority, when to load addresses, load relay assets or follow a conversion. A spent
 * one-time address moves the flow onwards or starts it afresh. The same state tells the watcher
 * for incoming deposits from which moment to look.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import {
  createRelayAddress,
  getAggDepositAddresses,
  getDepositAddresses,
  getRelayAssets,
  getRelayIntents,
} from '../../server/endpoints/funding';
import { serverNow } from '../../server/serverClock';
import { stampOf } from '../../ui/steps/steps';
import type { FundingAuthority } from '../fundingAuthority';
import { useIncomingDeposits } from '../incoming/useIncomingDeposits';
import type { SetupStep } from '../setup/setupParams';
import { createCryptoDeposit } from './cryptoDeposit';
import { isSpent } from './networks';

const CRYPTO_SETUP = {
  now: serverNow,
  getAggDepositAddresses,
  getDepositAddresses,
  getRelayAssets,
  createRelayAddress,
  getRelayIntents,
};

type CryptoInput = {
  network: string;
  step: SetupStep;
  userId: string | null;
  funding: FundingAuthority;
  go: (step: SetupStep) => void;
};

export function useCryptoDeposit({ network, step, userId, funding, go }: CryptoInput) {
  // The initialiser runs on mount only, so a later change of the network argument does not replace
  // the deposit or its state.
  const [deposit] = useState(() => createCryptoDeposit(network, CRYPTO_SETUP));
  const state = useSyncExternalStore(deposit.subscribe, deposit.get);
  const [reloads, setReloads] = useState(0);
  const { canFund, authority } = funding;
  const { intent, networkKey, openedAt } = state;
  const legacy = authority === 'legacy';
  const isWaiting = step === 'deposit' || step === 'incoming';

  // biome-ignore lint/correctness/useExhaustiveDependencies: a reload is asked for by its count.
  useEffect(() => {
    if (!canFund || !userId || (step !== 'funds' && step !== 'deposit')) return;
    // The returned value serves as the effect's cleanup, so a new step, user or reload ends the
    // previous load first. If the callback fires on the deposit step, the user is led back to
    // choosing funds.
    return deposit.loadAddresses({ userId, legacy }, () => {
      if (step === 'deposit') go('funds');
    });
  }, [canFund, deposit, go, legacy, reloads, step, userId]);
  useEffect(() => {
    if (canFund && legacy && userId && step === 'funds') {
      void deposit.loadRelayAssets(userId, networkKey);
    }
  }, [canFund, deposit, legacy, networkKey, step, userId]);
  // Depending on the id alone keeps the relay followed without a restart when the intent object is
  // replaced by one with the same id.
  const requestId = intent?.requestId;
  useEffect(() => {
    if (legacy && isWaiting && userId && requestId) return deposit.followRelay(userId, requestId);
  }, [deposit, isWaiting, legacy, requestId, userId]);

  const isUsedUp = isSpent(state);
  useEffect(() => {
    // On the deposit step the money is already on its way, so the flow goes on to waiting; back on
    // the funds step a spent address must not be offered again.
    if (!isUsedUp) return;
    if (step === 'deposit') go('incoming');
    if (step === 'funds') deposit.startAfresh();
  }, [deposit, go, isUsedUp, step]);

  // Watching is armed from the deposit step on, but active only on the incoming step. The intent's
  // creation time is preferred as the start, with the opening time as fallback.
  const watch = useIncomingDeposits({
    armed: canFund && isWaiting,
    active: step === 'incoming',
    authority,
    userId,
    openedAt,
    since: stampOf(intent?.createdAt) ?? openedAt,
  });

  return { deposit, state, legacy, watch, reload: () => setReloads((count) => count + 1) };
}
