import { useFocusEffect } from 'expo-router';
import { memo, useCallback, useState } from 'react';
import { type Animated, StyleSheet, View } from 'react-native';
import { dateText } from '../lib/dateText';
import { personTarget } from '../people/moderationSlot';
import { nameOf } from '../people/personName';
import { LeaderCard } from '../people/ranking/LeaderCard';
import { showDialog } from '../platform/dialogs';
import type { Referral } from '../server/records/people';
import { Cta } from '../ui/Cta';
import { SectionHeader } from '../ui/SectionHeader';
import type { Community } from './createCommunity';
import { LearnMoreSheet } from './LearnMoreSheet';
import { LeaderSkeleton } from './Loading';
import { HeroPage } from './PageShell';
import { ReadError } from './ReadError';
import { ReferralEmpty } from './ReferralEmpty';
import { ReferralHero } from './ReferralHero';
import { copyReferralCode, shareReferralCode } from './referrals';
import { useCommunityState } from './useCommunityState';

export const NO_CODE = '——————';

type Props = { community: Community; scrollY: Animated.Value };

/** The viewer's code, and who came with it. */
export const ReferralsPage = memo(function ReferralsPage({ community, scrollY }: Props) {
  const { value: code } = useCommunityState(community, 'referralCode');
  // It may have been changed on the profile since.
  useFocusEffect(useCallback(() => void community.reads.referralCode.load('pull'), [community]));
  const [isExplained, setExplained] = useState(false);
  const withCode = (deed: (code: string) => Promise<unknown>, failure: string) => () => {
    if (code) deed(code).catch(() => showDialog({ title: failure, message: 'Try again.' }));
  };
  return (
    <HeroPage
      community={community}
      page="referrals"
      scrollY={scrollY}
      hero={(place) => (
        <ReferralHero
          {...place}
          code={code ?? NO_CODE}
          onCopy={withCode(copyReferralCode, 'Could not copy')}
          onShare={withCode(shareReferralCode, 'Could not share')}
          onLearnMore={() => setExplained(true)}
        />
      )}
    >
      <Cta label="Share your code card" onPress={() => community.set({ sharing: 'referral' })} />
      <SectionHeader title="Your referrals" />
      <Referrals community={community} />
      <LearnMoreSheet visible={isExplained} onClose={() => setExplained(false)} />
    </HeroPage>
  );
});

function Referrals({ community }: { community: Community }) {
  const { error: accountError } = useCommunityState(community, 'account');
  const { value: referrals, error } = useCommunityState(community, 'referrals');
  if (accountError) return <ReadError error={accountError} onRetry={community.loadAccount} />;
  if (error) return <ReadError error={error} onRetry={() => community.reads.referrals.load()} />;
  if (referrals === null) {
    return <LeaderSkeleton label="Loading referrals" count={3} amount={false} />;
  }
  if (referrals.length === 0) return <ReferralEmpty />;
  return (
    <View style={styles.list}>
      {referrals.map(({ userId, profile, appliedAt }: Referral, at) => (
        <LeaderCard
          key={userId}
          moderation={personTarget(userId, profile)}
          rank={at + 1}
          name={nameOf(profile, 'Invited trader')}
          sub={`Joined ${dateText(appliedAt, 'Mar 4')}`}
          avatarUri={profile?.avatarUrl}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: 8 } });
