/*
 * Ties one deposit store to the life of a screen. The store is built from the identity and the
 * launch values, the component follows its state, and an effect opens it again whenever the
 * account's standing changes. A completed checkout is then passed on to `useCardPaid`, unless it
 * was a test.
 */
import { router } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { takesApplePay } from '../../platform/applePay';
import { isAppActive, onAppActive } from '../../platform/appState';
import { randomUuid } from '../../platform/crypto';
import { getMe } from '../../server/endpoints/accounts';
import {
  createCoinbaseDepositSession,
  getAggDepositAddresses,
  getCoinbaseDepositSession,
  getCoinbaseOnrampConfig,
  getDepositAddresses,
  getPendingCoinbaseDeposit,
} from '../../server/endpoints/funding';
import { useLatest } from '../../ui/useLatest';
import type { FundingAuthority } from '../fundingAuthority';
import { useCardPaid } from '../useCardPaid';
import { createCoinbaseDeposit } from './coinbaseDeposit';
import { coinbaseSessionState } from './coinbaseSession';
import type { CoinbaseLaunch } from './prepareCheckout';

/**
 * Built once for the module, so every deposit gets the same set of calls.
 */
const SETUP = {
  getMe,
  getCoinbaseOnrampConfig,
  getPendingCoinbaseDeposit,
  createCoinbaseDepositSession,
  getCoinbaseDepositSession,
  getAggDepositAddresses,
  getDepositAddresses,
  takesApplePay,
  randomUuid,
  now: () => Date.now(),
  isAppActive,
  onAppActive,
  // `replace` takes the current screen out of the history, so going back doesn't lead to the
  // checkout that was left.
  relaunch: (params: Required<CoinbaseLaunch>) =>
    router.replace({ pathname: '/coinbase-deposit', params }),
};

export function useCoinbaseDeposit(funding: FundingAuthority, launch: CoinbaseLaunch) {
  const { identity, canFund, authority, executionProvider } = funding;
  // The initialiser runs once per mount: later renders keep this store, with the identity and
  // launch it began with.
  const [deposit] = useState(() => createCoinbaseDeposit(identity ?? '', launch, SETUP));
  const state = useSyncExternalStore(deposit.subscribe, deposit.get);
  // Lets the effect read the current funding without depending on the object itself, which would
  // reopen the deposit each time a new one is passed.
  const latest = useLatest(funding);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the account's standing is read through `latest`.
  useEffect(
    () => (identity ? deposit.open(latest.current) : undefined),
    [deposit, latest, identity, canFund, authority, executionProvider],
  );
  const { session, config } = state.checkout ?? {};
  // Before a checkout exists the status is undefined, which maps to 'unknown' and so counts as
  // unpaid.
  useCardPaid(coinbaseSessionState(session?.status) === 'completed' && !config?.testMode);
  return { deposit, state };
}
