/*
 * Picks the page for the current phase and frames it with the wizard's progress and back button.
 * State and actions come from one `useWithdraw` call and are handed down to the pages, which move
 * the phase on through `withdraw`. Beside it the open money of the account is read and turned into
 * a lock text; when that text goes away, `withdraw` is told so.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { entryId, type WithdrawalEntry, withdrawalOutcome } from '../money/withdrawals';
import { goBackOr } from '../ui/goBack';
import { colors } from '../ui/theme';
import { WizardChrome } from '../ui/WizardChrome';
import { useOpenMoney } from '../wallet/MoneyStatusSession';
import { moneyLockCopy } from '../wallet/openMoney';
import { AddressPage } from './AddressPage';
import { AmountPage } from './AmountPage';
import { oldWalletReadEmpty } from './account';
import { LoadingPage } from './LoadingPage';
import { MoveFirstPage } from './MoveFirstPage';
import { StatusPage } from './StatusPage';
import { useWithdraw } from './useWithdraw';

/**
 * Address and review share step 2 because one page serves both.
 */
const PROGRESS = { form: 1, address: 2, review: 2, status: 3 };

/**
 * A parameter given more than once arrives as an array and counts as absent, instead of one of its
 * values being picked.
 */
const paramOf = (value: string | string[] | undefined): string | undefined =>
  typeof value === 'string' ? value : undefined;

/**
 * A pending entry gives null, which matches no id in the filter below, so it goes on counting as
 * open.
 */
const settledId = (entry: WithdrawalEntry | null): string | null =>
  entry && withdrawalOutcome(entry) !== 'pending' ? entryId(entry) : null;

/** The way from an amount to money in another wallet, in three steps. */
export function WithdrawContent({ identity }: { identity: string }) {
  const params = useLocalSearchParams();
  const { top } = useSafeAreaInsets();
  const { withdraw, state } = useWithdraw(
    identity,
    paramOf(params.withdrawalId),
    paramOf(params.source),
  );
  // The pause is read now and then; what is known here to have ended pauses nothing any more.
  const settled = [state.record, state.endedEntry].map(settledId);
  // With a and b open and a known here to have ended, only b is left to make the lock text.
  const open = useOpenMoney(identity).open.filter(({ id }) => !settled.includes(id));
  const lockText = moneyLockCopy(open);
  // Remembers the text of the last effect run, so that only the step from locked to unlocked calls
  // `moneyUnlocked`. Mounting without a lock, or going from one text to another, calls nothing.
  const locked = useRef(lockText);
  useEffect(() => {
    if (locked.current !== null && lockText === null) withdraw.moneyUnlocked();
    locked.current = lockText;
  }, [lockText, withdraw]);

  const { phase, loading, source, balance, pending } = state;
  const leave = () => goBackOr('/profile');
  const isStatus = phase === 'status';
  // The status page can do without source and balance, so a withdrawal under way shows even when
  // they are not loaded.
  const waits = !isStatus && (loading || source === null || balance === null);
  // Waiting counts as the start: back then leaves the screen and doesn't lead to a form that has
  // nothing to show yet.
  const atStart = phase === 'form' || waits;

  const back = () => {
    // A status with nothing pending goes back to a new start. With a pending withdrawal back only
    // leaves, so that its state isn't dropped. From address or review it returns to the form.
    if (isStatus && !pending) withdraw.startOver();
    else if (isStatus || atStart) leave();
    else withdraw.toForm();
  };

  const page = () => {
    if (isStatus) {
      return <StatusPage state={state} withdraw={withdraw} lockText={lockText} onLeave={leave} />;
    }
    // Has to come before the checks below, which count on a loaded source and balance.
    if (waits) return <LoadingPage loading={loading} error={state.error} onRetry={withdraw.load} />;
    if (phase !== 'form') {
      return <AddressPage state={state} withdraw={withdraw} lockText={lockText} />;
    }
    // Money of an account that now trades elsewhere has to be moved there before it can leave.
    if (balance?.source === 'legacy' && balance.executionProvider === 'agg') {
      // Empty means that every figure was read as exactly 0. A figure that is null doesn't count
      // as 0, so the person is still offered the move and isn't told that there is nothing.
      return <MoveFirstPage balance={balance} empty={oldWalletReadEmpty(balance)} />;
    }
    return <AmountPage state={state} withdraw={withdraw} lockText={lockText} />;
  };

  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <WizardChrome
        steps={3}
        progress={waits ? 1 : PROGRESS[phase]}
        navTitle="Withdraw"
        onBack={back}
      >
        {page()}
      </WizardChrome>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: colors.bg } });
