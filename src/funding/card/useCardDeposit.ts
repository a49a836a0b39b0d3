/*
 * Ties the card deposit store to React: it creates one store per mounted component, subscribes to
 * its state and starts the reading of offers. The caller gets the store, its current state, the
 * wallet funding and a recheck function.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard } from 'react-native';
import { takesApplePay } from '../../platform/applePay';
import { randomUuid } from '../../platform/crypto';
import { hasOnrampComponent } from '../../platform/onramp';
import { useWalletFunding } from '../../platform/walletFunding';
import { getMe } from '../../server/endpoints/accounts';
import { getCoinbaseOnrampConfig, getStripeOnrampConfig } from '../../server/endpoints/funding';
import type { FundingAuthority } from '../fundingAuthority';
import type { SetupAccount } from '../setup/setupAccount';
import { onCardPaid } from '../useCardPaid';
import { createCardDeposit } from './cardDeposit';

const CARD_SETUP = {
  getMe,
  getStripeOnrampConfig,
  getCoinbaseOnrampConfig,
  randomUuid,
  hasOnrampComponent,
  takesApplePay,
  dismissKeyboard: Keyboard.dismiss,
};
type CardInput = {
  amount: string;
  reads: boolean;
  account: SetupAccount;
  funding: FundingAuthority;
};

export function useCardDeposit({ amount, reads, account, funding }: CardInput) {
  // The initializer runs once per mount, so a later change of the amount prop does not reach the
  // store.
  const [deposit] = useState(() => createCardDeposit(amount, CARD_SETUP));
  const state = useSyncExternalStore(deposit.subscribe, deposit.get);
  // The count itself has no meaning; raising it reruns the effect that reads offers.
  const [rechecks, setRechecks] = useState(0);
  const walletFunding = useWalletFunding();
  useEffect(() => onCardPaid(deposit.finish), [deposit]);
  const { authority } = funding;
  // biome-ignore lint/correctness/useExhaustiveDependencies: read anew for each owner and recheck.
  useEffect(() => {
    // The returned cleanup silences the previous reading before a new one starts, so offers of a
    // former account are dropped.
    if (reads) return deposit.readOffers(account.hold);
  }, [account, authority, deposit, reads, rechecks]);
  return { deposit, state, walletFunding, recheck: () => setRechecks((count) => count + 1) };
}
