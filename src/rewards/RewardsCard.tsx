/*
 * Shows the viewer's rewards with their rank and opens the sheet for cashing them out. The hook
 * reads the rewards, repeats the reading while a cash-out is open, and reports its end to the
 * wallet code. The card only receives that reading, so whoever calls the hook decides how long it
 * goes on. The cash-out state in the reading sets both the note and whether the button can be
 * pressed.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { displayRewardCents, rewardCashable } from '../money/format';
import { Divider } from '../ui/Divider';
import { PillButton } from '../ui/PillButton';
import { ReadingView } from '../ui/ReadingView';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { type ShownReading, useReading } from '../ui/useReading';
import { cashOutEnd } from '../wallet/rewardPayouts';
import { moneySettled } from '../wallet/tradingAccount';
import { CashOutSheet } from './CashOutSheet';
import { RankSection } from './RankSection';
import { type CashOutState, ownRewards, type RewardsSummary } from './rewardsReading';

/**
 * In milliseconds, and used just while a cash-out is pending or unconfirmed.
 */
const LOOK_AGAIN_MS = 3000;

/**
 * openClaimId names the claim still on its way; it is null when none is known.
 */
type Rewards = { summary: RewardsSummary; cashOut: CashOutState; openClaimId: string | null };

/**
 * The type asks for an entry for each state, so a new state won't compile until it has one. Null
 * leaves room for the general line in Accrued.
 */
const NOTES: Readonly<Record<CashOutState, string | null>> = {
  none: null,
  pending: 'Your cash-out is on its way to your balance.',
  unconfirmed: 'We’re checking whether a cash-out is still on its way. It is paid once at most.',
  not_sent: 'Your last cash-out wasn’t sent. Your rewards are still here.',
};

/**
 * Before the first reading the state is undefined, which counts as not open, so no repeating
 * starts.
 */
const isOpen = (cashOut: CashOutState | undefined) =>
  cashOut === 'pending' || cashOut === 'unconfirmed';

/** Looks on while a cash-out is on its way, and tells when it has arrived. */
export function useOwnRewards(): ShownReading<Rewards> {
  // Kept as state because the interval depends on the reading that it is passed to: it can be set
  // only after a value has come in.
  const [everyMs, setEveryMs] = useState<number>();
  const rewards = useReading(ownRewards, 'viewer', { everyMs });
  const { cashOut, openClaimId } = rewards.value ?? {};
  // The open claim of the reading before. As a ref it can be changed without drawing again.
  const followed = useRef<string>(undefined);
  useEffect(() => {
    setEveryMs(isOpen(cashOut) ? LOOK_AGAIN_MS : undefined);
    // Must come before the ref is overwritten. When a pending claim "c" gives way to "none", the
    // ref still holds "c" and its end is reported; the next line then clears it, so it isn't
    // reported again. A cash-out that ends as not_sent reports nothing.
    if (followed.current && cashOut === 'none') moneySettled(cashOutEnd(followed.current));
    followed.current = openClaimId ?? undefined;
  }, [cashOut, openClaimId]);
  return rewards;
}

type Props = {
  rewards: ShownReading<Rewards>;
  /** What else is earned; it stands under the rank. */
  children?: ReactNode;
};

export function RewardsCard({ rewards, children }: Props) {
  const [isCashing, setCashing] = useState(false);
  // The sheet is for the person whose rewards are shown. Without a reading there is no id, and the
  // sheet stays away even if it was opened.
  const userId = rewards.value?.summary.userId;
  return (
    <View style={styles.card}>
      <ReadingView
        reading={rewards}
        skeleton={<RewardsSkeleton />}
        failure="Your rewards couldn’t be loaded."
        noticeStyle={styles.notice}
      >
        {({ summary, cashOut }) => (
          <>
            <RankSection summary={summary} />
            <Divider />
            {children}
            <Accrued summary={summary} cashOut={cashOut} onCashOut={() => setCashing(true)} />
          </>
        )}
      </ReadingView>
      {isCashing && userId ? (
        <CashOutSheet
          userId={userId}
          onClose={() => setCashing(false)}
          onTaken={() => setCashing(false)}
        />
      ) : null}
    </View>
  );
}

type AccruedProps = Pick<Rewards, 'summary' | 'cashOut'> & { onCashOut: () => void };

/**
 * The button is blocked while a cash-out is open, so that a second one isn't begun beside it, and
 * also when the amount can't be cashed out. After not_sent it can be pressed again.
 */
function Accrued({ summary, cashOut, onCashOut }: AccruedProps) {
  const { availableAtomic } = summary;
  const note = NOTES[cashOut];
  return (
    <View style={styles.accrued}>
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text style={styles.label}>Accrued rewards</Text>
          <Text testID="accrued-rewards" style={styles.amount}>
            {displayRewardCents(availableAtomic)}
          </Text>
        </View>
        <PillButton
          dark
          label="Cash out"
          disabled={isOpen(cashOut) || !rewardCashable(availableAtomic)}
          onPress={onCashOut}
        />
      </View>
      <Text accessibilityLiveRegion="polite" style={styles.note}>
        {note ?? 'Cashback from your trades, and what you earn with friends and guilds.'}
      </Text>
    </View>
  );
}

/**
 * The first bone is 56 high like the rank badge, which keeps the top of the card from jumping much
 * once the rewards are there.
 */
const RewardsSkeleton = () => (
  <SkeletonGroup label="Loading your rewards" fill={false}>
    <View style={styles.bones}>
      <Bone width={180} height={56} />
      <Bone width="100%" height={12} />
      <Bone width="100%" height={52} />
      <Bone width={110} height={44} />
      <Bone width="80%" height={38} />
    </View>
  </SkeletonGroup>
);

const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, borderRadius: 28, backgroundColor: colors.white },
  notice: { backgroundColor: colors.white },
  accrued: { padding: 16, gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  label: { ...textStyles.caption, color: colors.textMid },
  amount: { ...textStyles.title, fontVariant: ['tabular-nums'], color: colors.textHigh },
  note: { ...textStyles.caption, color: colors.textMid },
  bones: { padding: 16, gap: 24 },
});
