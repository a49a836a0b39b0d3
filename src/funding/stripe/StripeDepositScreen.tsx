/*
 * Decides what to show when someone opens a Stripe card deposit: a fallback while the account
 * can't be funded, a spinner or an error during preparation, the outcome of an earlier payment, or
 * the checkout itself. The outer component gets the funding authority and keys the inner screen by
 * its identity, so a change of account starts with fresh state. The inner screen hands that
 * authority and the route's amount to a hook, and uses what the hook prepared only while it still
 * fits both.
 */
import { useLocalSearchParams } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSignIn } from '../../platform/signIn';
import { Callout } from '../../ui/Callout';
import { Cta } from '../../ui/Cta';
import { goBackOr } from '../../ui/goBack';
import { Spinner } from '../../ui/Spinner';
import { colors, textStyles } from '../../ui/theme';
import { FundingAuthorityPending } from '../FundingAuthorityPending';
import type { FundingAuthority } from '../fundingAuthority';
import { useCardPaid } from '../useCardPaid';
import { useFundingAuthority } from '../useFundingAuthority';
import { watchedStripeApi } from './openCheckouts';
import { StripeDepositNative } from './StripeDepositNative';
import { StripeFrame } from './StripeFrame';
import { StripeStepPage } from './StripeStepPage';
import { useStripeDeposit } from './useStripeDeposit';

const leave = () => goBackOr('/(tabs)/profile');

export function DepositScreen() {
  const funding = useFundingAuthority();
  const pending = (
    <FundingAuthorityPending
      {...funding}
      onRetry={funding.retry}
      onActivate={funding.activate}
      onBack={leave}
    />
  );
  return <StripeDepositScreen key={funding.identity} funding={funding} fundingFallback={pending} />;
}

type Props = {
  funding: FundingAuthority;
  /** Stands there while the account can't be funded. */
  fundingFallback: ReactNode;
};

export function StripeDepositScreen({ funding, fundingFallback }: Props) {
  const { amount } = useLocalSearchParams<{ amount?: string }>();
  const { user } = useSignIn();
  const { prepared, error, pendingRead } = useStripeDeposit(funding, amount);
  const earlier = prepared?.result;
  // Only an earlier payment that was neither rejected nor made in test mode counts as paid.
  // Without one the comparison is `undefined === false`, so nothing is reported.
  useCardPaid(earlier?.rejected === false && !earlier.testMode);
  // What was prepared for '25' is put aside as soon as the route says '50', or another account is
  // signed in, and the waiting view takes its place.
  const isUsable =
    prepared?.identity === funding.identity &&
    (prepared?.requestAmount === null || prepared?.requestAmount === amount);

  if (!prepared || !isUsable) {
    // The fallback has to wait for `pendingRead`: an open payment can be finished even by an
    // account that can't be funded, and until the read is done nobody knows if there is one. An
    // error is shown in preference to it.
    if (pendingRead && !prepared && !error && !funding.canFund) return fundingFallback;
    return (
      <StripeFrame onClose={leave}>
        <View style={styles.middle}>
          {error ? (
            <Callout tone="problem" text={error} />
          ) : (
            <>
              <Spinner color={colors.textMid} />
              <Text style={styles.text}>Preparing your secure checkout…</Text>
            </>
          )}
        </View>
        <Cta ghost={!error} label="Back" onPress={leave} />
      </StripeFrame>
    );
  }
  if (prepared.result) {
    const { rejected, testMode } = prepared.result;
    const submitted = testMode
      ? 'This was a sandbox payment. No real funds were deposited.'
      : 'Your balance will update when the USDC deposit arrives.';
    return (
      <StripeFrame onClose={leave}>
        <StripeStepPage
          tone={rejected ? 'stopped' : testMode ? 'received' : 'waiting'}
          title={rejected ? 'Previous payment failed' : 'Previous payment submitted'}
          text={
            rejected
              ? 'Stripe could not complete that payment. You can return to Add Funds and try again.'
              : submitted
          }
          action={{ label: 'Done', onPress: leave }}
        />
      </StripeFrame>
    );
  }
  const { identity: _identity, requestAmount: _asked, result: _result, ...inputs } = prepared;
  // The key mounts a new checkout when the user or the amount changes, so that one payment's state
  // never carries over into another's.
  return (
    <StripeDepositNative
      key={`${inputs.userId}:${inputs.amount}`}
      {...inputs}
      api={watchedStripeApi}
      initialEmail={user?.email}
      onClose={leave}
      onComplete={leave}
    />
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
  text: { ...textStyles.body, color: colors.textMid },
});
