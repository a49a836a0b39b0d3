import { useEffect, useState } from 'react';
import { hasOnrampComponent } from '../../platform/onramp';
import { getMe } from '../../server/endpoints/accounts';
import {
  getAggDepositAddresses,
  getDepositAddresses,
  getPendingStripeDeposit,
  getStripeOnrampConfig,
} from '../../server/endpoints/funding';
import { useLatest } from '../../ui/useLatest';
import type { FundingAuthority } from '../fundingAuthority';
import { checkoutsAnswered } from './openCheckouts';
import {
  type PreparedStripeDeposit,
  prepareStripeDeposit,
  type StripeDepositCalls,
} from './stripeDeposit';

const CALLS: StripeDepositCalls = {
  getMe,
  getPendingStripeDeposit,
  getStripeOnrampConfig,
  getAggDepositAddresses,
  getDepositAddresses,
  checkoutsAnswered,
  hasOnrampComponent,
};

type Preparation = {
  prepared: PreparedStripeDeposit | null;
  error: string | null;
  /** Whether an earlier payment is open is known. */
  pendingRead: boolean;
};

const NOTHING: Preparation = { prepared: null, error: null, pendingRead: false };

/** Prepares the card deposit anew whenever the amount, the person or where their money goes changes. */
export function useStripeDeposit(funding: FundingAuthority, amount?: string) {
  const [state, setState] = useState(NOTHING);
  const latest = useLatest({ funding, prepared: state.prepared });
  const { identity, canFund, authority, executionProvider } = funding;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the account's standing is read through `latest`.
  useEffect(() => {
    const { funding, prepared } = latest.current;
    // An earlier payment may be under the provider's sheet, whatever becomes known of the account.
    if (prepared?.requestAmount === null && prepared.identity === identity) return;
    let isCurrent = true;
    setState(NOTHING);
    if (!identity) return;
    const add = (change: Partial<Preparation>) => {
      if (isCurrent) setState((now) => ({ ...now, ...change }));
    };
    const asked = {
      identity,
      amount,
      funding,
      isCurrent: () => isCurrent,
      onPendingRead: () => add({ pendingRead: true }),
    };
    prepareStripeDeposit(asked, CALLS).then(
      (prepared) => add({ prepared }),
      (failure: unknown) => {
        const message = failure instanceof Error ? failure.message : '';
        add({ error: message || 'Could not prepare Stripe checkout.' });
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [amount, identity, canFund, authority, executionProvider, latest]);
  return state;
}
