/*
 * Joins the route, the funding authority and the deposit, and picks which view is shown. The
 * route's parameters and the person's identity form a key, so a change in either mounts a new
 * screen with its own deposit. That deposit's state then leads to the funding prompt, the
 * preparation view or the checkout view.
 */
import { useLocalSearchParams } from 'expo-router';
import { goBackOr } from '../../ui/goBack';
import { FundingAuthorityPending } from '../FundingAuthorityPending';
import type { FundingAuthority } from '../fundingAuthority';
import { useFundingAuthority } from '../useFundingAuthority';
import { CheckoutView } from './CheckoutView';
import { CoinbaseFrame } from './CoinbaseFrame';
import { checkoutStanding } from './coinbaseCheckout';
import { PreparationView } from './PreparationView';
import type { CoinbaseLaunch } from './prepareCheckout';
import { useCoinbaseDeposit } from './useCoinbaseDeposit';

const leave = () => goBackOr('/(tabs)/profile');

export function DepositScreen() {
  const funding = useFundingAuthority();
  const { amount, requestId, checkoutIdentity, checkoutMode } =
    useLocalSearchParams<CoinbaseLaunch>();
  // Picked field by field so that other route parameters can't change the key and restart a
  // deposit. JSON.stringify drops the undefined ones.
  const launch = { amount, requestId, checkoutIdentity, checkoutMode };
  // Another person or another launch has nothing to do with what is shown.
  const key = JSON.stringify([funding.identity, launch]);
  return <CoinbaseDepositScreen key={key} funding={funding} launch={launch} />;
}

type Props = { funding: FundingAuthority; launch: CoinbaseLaunch };

export function CoinbaseDepositScreen({ funding, launch }: Props) {
  const { deposit, state } = useCoinbaseDeposit(funding, launch);
  const { checkout, events, needsFunding } = state;
  // Preparation that yields no checkout sets needsFunding. Once canFund is true the prompt goes,
  // even before a new preparation has reset that flag.
  if (needsFunding && !funding.canFund) {
    return (
      <FundingAuthorityPending
        {...funding}
        onRetry={funding.retry}
        onActivate={funding.activate}
        onBack={leave}
      />
    );
  }
  // Worked out on each render, so it can't lag behind the checkout or its events.
  const standing = checkout && checkoutStanding(checkout, events);
  return (
    <CoinbaseFrame onClose={leave}>
      {checkout && standing ? (
        <CheckoutView
          checkout={checkout}
          standing={standing}
          deposit={deposit}
          state={state}
          onDone={leave}
        />
      ) : (
        <PreparationView deposit={deposit} state={state} onBack={leave} />
      )}
    </CoinbaseFrame>
  );
}
