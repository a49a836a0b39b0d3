/*
 * Builds the viewer's profile page from three readings: account, rewards and referral code.
 * Identity waits for the account inside a ReadingView, while the balance and rewards cards are
 * drawn without waiting for it. Pulling down starts all three readings again along with the shown
 * balance. The edit sheet sits beside the scroll view; Identity opens it, and the text it reports
 * comes back to Identity through state held here.
 */
import { type Href, router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BonusProfileBlock } from '../people/guildBonus/BonusProfileBlock';
import { useOwnAccount, useReferralCode, useViewerId } from '../people/ownAccount';
import { rewardTierBadge } from '../people/rewardTier';
import { RewardsCard, useOwnRewards } from '../rewards/RewardsCard';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import type { Picture } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';
import { usePageWidth } from '../ui/pageWidth';
import { ReadingView } from '../ui/ReadingView';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { useTabBarClearance } from '../ui/TabBar';
import { colors } from '../ui/theme';
import { MoneyStatusOnFocus } from '../wallet/MoneyStatusSession';
import { refreshShownBalance } from '../wallet/useAccountBalance';
import { BalanceCard } from './BalanceCard';
import { EditProfileSheet } from './EditProfileSheet';
import { Identity } from './Identity';
import { InviteCard, InviteCardSkeleton } from './InviteCard';
import { type LinkRow, LinkRows } from './LinkRows';

const BLOCKED: Picture = require('../../assets/murn/profile/blocked.svg');

/**
 * Returns a handler, so building the rows navigates nowhere; the push happens on the press.
 */
const opens = (href: Href) => () => router.push(href);

/** Without a handle, nobody follows; while it is awaited, its row keeps the others in their places. */
const linksOf = (handle: string | null | undefined, isAwaited: boolean): LinkRow[] => [
  ...(handle || isAwaited
    ? [
        {
          label: 'Followers',
          icon: murnAssets.tabCommunity,
          busy: isAwaited,
          onPress: opens(`/followers/${encodeURIComponent(handle ?? '')}`),
        },
      ]
    : []),
  { label: 'Wallet history', icon: murnAssets.trClock, onPress: opens('/wallet-history') },
  { label: 'Blocked accounts', icon: BLOCKED, onPress: opens('/blocked-accounts') },
  { label: 'Account settings', icon: murnAssets.prKey, onPress: opens('/settings') },
];

export function Profile() {
  const width = usePageWidth();
  const { top } = useSafeAreaInsets();
  const paddingBottom = useTabBarClearance();
  const account = useOwnAccount();
  const rewards = useOwnRewards();
  // Takes its id from useViewerId and not from the account, so this reading doesn't have to wait
  // for that one.
  const referral = useReferralCode(useViewerId());
  // True only while the account has neither a value nor an error. The Followers row is then busy,
  // so its path with an empty handle can't be opened. After a failure without a value this turns
  // false, and both that row and the invite skeleton go.
  const isAwaited = account.value === undefined && account.error === undefined;
  // The sheet is drawn only when this is true and the account has a value, because the form starts
  // from that account.
  const [isEditing, setEditing] = useState(false);
  // Held above both users: the sheet sets it, and Identity still shows it once the sheet has
  // closed.
  const [unsaved, setUnsaved] = useState<string | null>(null);
  // The spinner follows the account and the rewards only; the referral code and the balance are
  // fetched again without holding it.
  const refresh = () => {
    account.again();
    rewards.again();
    referral.again();
    refreshShownBalance();
  };
  return (
    <View style={styles.page}>
      <MoneyStatusOnFocus />
      <HomeRefreshScrollView
        width={width}
        refreshOffset={top}
        refreshing={account.refreshing || rewards.refreshing}
        onRefresh={refresh}
        paddingBottom={paddingBottom}
      >
        <View style={[styles.content, { paddingTop: top }]}>
          <ReadingView
            reading={account}
            skeleton={<IdentitySkeleton />}
            failure="Your profile couldn’t be loaded."
            noticeStyle={styles.notice}
          >
            {(shown) => (
              <Identity
                account={shown}
                rank={rewardTierBadge(rewards.value?.summary)}
                unsaved={unsaved}
                onEdit={() => {
                  // Clears the earlier text, so a new edit doesn't begin beneath an old failure.
                  setUnsaved(null);
                  setEditing(true);
                }}
              />
            )}
          </ReadingView>
          <BalanceCard />
          <RewardsCard rewards={rewards}>
            <BonusProfileBlock />
          </RewardsCard>
          {account.value ? <InviteCard userId={account.value.userId} referral={referral} /> : null}
          {isAwaited ? <InviteCardSkeleton /> : null}
          <LinkRows rows={linksOf(account.value?.profile.handle, isAwaited)} />
        </View>
      </HomeRefreshScrollView>
      {isEditing && account.value ? (
        <EditProfileSheet
          account={account.value}
          onClose={() => setEditing(false)}
          onUnsaved={setUnsaved}
        />
      ) : null}
    </View>
  );
}

/**
 * Repeats Identity's measures: a round 96 avatar, a gap of 12 and 24 above. Change them together,
 * or the page will jump when the profile arrives.
 */
const IdentitySkeleton = () => (
  <SkeletonGroup label="Loading your profile" fill={false}>
    <View style={styles.bones}>
      <Bone width={96} height={96} radius={48} />
      <Bone width={160} height={28} />
      <Bone width={90} height={18} />
      <Bone width={110} height={32} />
    </View>
  </SkeletonGroup>
);

/**
 * The content sets no top padding here because the safe-area inset is added inline. The notice and
 * the bones therefore bring their own 24.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { paddingHorizontal: 16, gap: 16 },
  notice: { marginTop: 24 },
  bones: { paddingTop: 24, alignItems: 'center', gap: 12 },
});
