/*
 * Draws the status page of an awaited deposit: title, step card, balance and earlier deposits,
 * worked out afresh from the watch's data at each render. A clock ticks beside that data, so that
 * the line about the last check ages between reads. The phase picks the words, while depositSteps
 * works out its own from the rows, so a refund has to be passed to it separately. A change of
 * phase is announced, and an arrival seen here also sets off a balance read, which ends before the
 * balance is shown.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { spendableMoney } from '../../money/format';
import { announce } from '../../platform/announce';
import { haptics } from '../../platform/haptics';
import { serverNow } from '../../server/serverClock';
import { StepPage } from '../../ui/StepPage';
import { BalanceNow, StatusColumn } from '../../ui/steps/StatusColumn';
import { StatusStepsCard } from '../../ui/steps/StatusStepsCard';
import { colors, textStyles } from '../../ui/theme';
import { useReduceMotion } from '../../ui/useReduceMotion';
import { useAccountBalance } from '../../wallet/useAccountBalance';
import { depositSteps } from './depositSteps';
import { EarlierDeposits } from './EarlierDeposits';
import { type IncomingDeposit, isOpen } from './incoming';
import { checkLine, incomingText, type ShownPhase } from './incomingText';

type Props = {
  phase: ShownPhase;
  rows: readonly IncomingDeposit[];
  earlier?: readonly IncomingDeposit[];
  checkedAt: number | null;
  failed: boolean;
  refreshing: boolean;
  onRefresh: () => void;
  network: string;
  currency: string;
  address: string;
  /** Stands in for where the money goes to. */
  note?: string;
  openedAt: number;
  footer: ReactNode;
};

const CLOCK_MS = 5000;

/**
 * There is no entry for 'waiting', so a return to it is silent.
 */
const NEWS: Partial<Record<ShownPhase, string>> = {
  detected: 'Transfer detected. Waiting for the network to confirm it.',
  expired: 'Deposit expired. It was not added to your balance.',
  refunded: 'Deposit refunded. It was not added to your balance.',
  received: 'Deposit received.',
};

/** Where the money is on its way, until it is in the balance. */
export function IncomingDeposits({ earlier = [], onRefresh, footer, ...deposit }: Props) {
  const { phase, rows, failed, openedAt } = deposit;
  const now = useClock();
  const { totalUsd, pullRefresh } = useAccountBalance();
  // Only a plain false allows motion; anything else the hook gives keeps the page still.
  const animate = useReduceMotion() === false;
  const isCounted = usePhaseNews(phase, pullRefresh);

  const checked = checkLine(deposit, now);
  const { tone, title, text } = incomingText(deposit, deposit);
  const balance = isCounted && totalUsd !== null ? spendableMoney(totalUsd) : null;
  const amountMissing = rows.some(({ amountUnavailable }) => amountUnavailable);
  // Pulling down is offered until nothing is left to fetch: a received deposit keeps it while an
  // earlier one is open or an amount is unread.
  const finished = phase === 'received' && !earlier.some(isOpen) && !amountMissing;
  const steps = depositSteps({
    rows,
    openedAt,
    failed,
    status: failed ? `${checked} · pull down to try again` : checked,
    balance,
    refund: phase === 'refunded' ? deposit.note : undefined,
  });
  return (
    <StepPage
      footer={footer}
      onRefresh={finished ? undefined : onRefresh}
      refreshing={deposit.refreshing}
    >
      <StatusColumn tone={tone} animate={animate && tone !== 'stopped'} title={title} text={text}>
        <StatusStepsCard view={steps} now={serverNow} testID="deposit-status-steps" />
        {amountMissing ? (
          <Text style={styles.caption}>{`${checked} · pull down to read the amount again`}</Text>
        ) : null}
        {phase === 'received' && balance !== null ? <BalanceNow amount={balance} /> : null}
        <EarlierDeposits deposits={earlier} now={now} animate={animate} />
      </StatusColumn>
    </StepPage>
  );
}

function useClock(): number {
  const [now, setNow] = useState(serverNow);
  useEffect(() => {
    const timer = setInterval(() => setNow(serverNow()), CLOCK_MS);
    return () => clearInterval(timer);
  }, []);
  return now;
}

/**
 * Tells what changes while the screen is open; how it stood at first is not news. Gives whether the
 * balance has been read since the money arrived: the one from before would say that it's missing.
 */
function usePhaseNews(phase: ShownPhase, refreshBalance: () => Promise<void>): boolean {
  const told = useRef(phase);
  const [isCounted, setCounted] = useState(phase === 'received');
  useEffect(() => {
    // The effect also runs again when refreshBalance changes identity; without this check the same
    // news would be told twice and the balance hidden again.
    if (told.current === phase) return;
    told.current = phase;
    const news = NEWS[phase];
    if (news) announce(news);
    // Takes back an earlier true, as when a screen that opened at 'received' moves to 'detected';
    // the next arrival then waits for its own read.
    setCounted(false);
    if (phase !== 'received') return;
    haptics.success();
    // Compares the ref, not the captured phase, which may have been left behind while the balance
    // was read.
    void refreshBalance().finally(() => setCounted(told.current === 'received'));
  }, [phase, refreshBalance]);
  return isCounted;
}

const styles = StyleSheet.create({
  caption: { ...textStyles.caption, textAlign: 'center', color: colors.textMid },
});
