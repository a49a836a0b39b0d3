/*
 * Shows how a withdrawal stands and offers what can be done next. `statusPage` turns the state and
 * the lock text into one view with title, steps, notes, error and a single action; the page draws
 * that view, and `Buttons` turns the action into controls. Checking and retrying go back through
 * `withdraw`, while leaving is up to the parent. The page's own addition is a balance refresh once
 * the outcome is no longer pending.
 */
import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import { spendableMoney } from '../money/format';
import { entryId } from '../money/withdrawals';
import { serverNow } from '../server/serverClock';
import { Callout } from '../ui/Callout';
import { Cta } from '../ui/Cta';
import { StepPage } from '../ui/StepPage';
import { BalanceNow, StatusColumn } from '../ui/steps/StatusColumn';
import { StatusStepsCard } from '../ui/steps/StatusStepsCard';
import { colors, textStyles } from '../ui/theme';
import { useReduceMotion } from '../ui/useReduceMotion';
import { useAccountBalance } from '../wallet/useAccountBalance';
import type { WithdrawState } from './state';
import { type StatusAction, statusPage } from './statusView';
import type { Withdraw } from './withdraw';

type Props = {
  state: WithdrawState;
  withdraw: Withdraw;
  lockText: string | null;
  onLeave: () => void;
};

/** What became of the money, and what is known meanwhile. */
export function StatusPage({ state, withdraw, lockText, onLeave }: Props) {
  const page = statusPage(state, lockText);
  // The notice below compares `error` with the one in the state: the same text is shown as a
  // warning, a different one as a problem.
  const { outcome, tone, steps, error } = page;
  const reduceMotion = useReduceMotion();
  const { totalUsd, pullRefresh } = useAccountBalance();
  // Null without a record and while the outcome is pending. An id instead of a flag lets the
  // effect below tell one ended withdrawal from the next.
  const ended = state.record && outcome !== 'pending' ? entryId(state.record) : null;
  // Asks for the balance once for each ended withdrawal, so that the amount under the steps can
  // catch up. Further renders with the same id ask for nothing.
  useEffect(() => {
    if (ended) void pullRefresh();
  }, [ended, pullRefresh]);

  // Other outcomes stand still. Motion also needs a plain false from the reduce-motion setting, so
  // any other value, such as one not known yet, keeps the column at rest.
  const moves = outcome === 'pending' || outcome === 'confirmed';
  const checkNow = () => void withdraw.check(true);
  return (
    <StepPage
      onRefresh={page.updatesItself ? checkNow : undefined}
      // What failed is a look at the withdrawal, unless the server refused it.
      notice={
        error ? (
          <Callout tone={error === state.error ? 'warning' : 'problem'} text={error} urgent />
        ) : null
      }
      footer={
        <Buttons
          action={page.action}
          busy={state.busy}
          saved={state.pending !== null}
          onCheck={checkNow}
          onRetry={withdraw.startOver}
          onLeave={onLeave}
        />
      }
    >
      <StatusColumn
        tone={tone}
        animate={moves && reduceMotion === false}
        title={page.title}
        text={page.subtitle}
        isLive
      >
        <StatusStepsCard view={steps} now={serverNow} testID="withdraw-status-steps" />
        {page.notes.map((note) => (
          <Text key={note} style={styles.note}>
            {note}
          </Text>
        ))}
        {page.showsBalance && totalUsd !== null ? (
          <BalanceNow amount={spendableMoney(totalUsd)} />
        ) : null}
      </StatusColumn>
    </StepPage>
  );
}

type ButtonsProps = {
  action: StatusAction;
  busy: boolean;
  /**
   * True while the state still holds a pending withdrawal. It disables "Try again", so that no
   * second withdrawal is begun beside the first.
   */
  saved: boolean;
  onCheck: () => void;
  onRetry: () => void;
  onLeave: () => void;
};

/**
 * There is no default case: the four cases have to cover `StatusAction`, and a new action needs
 * its own controls here.
 */
function Buttons({ action, busy, saved, onCheck, onRetry, onLeave }: ButtonsProps) {
  switch (action) {
    // Leaves the same way as `done`, and adds where the withdrawal can be followed afterwards.
    case 'leave':
      return (
        <>
          <Cta label="Done" onPress={onLeave} />
          <Text style={styles.caption}>You can leave — it’ll show in Wallet history</Text>
        </>
      );
    // While busy the button is disabled as well as relabelled, so repeated taps don't start
    // further checks.
    case 'check':
      return (
        <Cta
          label={busy ? 'Checking…' : 'Check withdrawal'}
          onPress={onCheck}
          disabled={busy}
          loading={busy}
        />
      );
    // "Done" stays enabled even when a saved withdrawal blocks the retry, which leaves a way out
    // of the page.
    case 'retry':
      return (
        <>
          <Cta label="Try again" onPress={onRetry} disabled={saved} />
          <Cta ghost label="Done" onPress={onLeave} />
        </>
      );
    case 'done':
      return <Cta label="Done" onPress={onLeave} />;
  }
}

const styles = StyleSheet.create({
  note: { ...textStyles.caption, textAlign: 'center', color: colors.textMid, maxWidth: 320 },
  caption: { ...textStyles.caption, textAlign: 'center', color: colors.textMid, paddingTop: 4 },
});
