/*
 * Builds the referral page: the hero with the viewer's code, a button for the code card, and the
 * list of people who were invited. Two readings feed it: the referrals, which also tell the
 * viewer's id, and the code, which is looked up under that id. The code card isn't drawn here; its
 * button only sets `sharing` in the community state, and Sharing reacts to that.
 */
import { memo, useState } from 'react';
import { type Animated, StyleSheet, View } from 'react-native';
import { dateText } from '../lib/dateText';
import { personTarget } from '../people/moderationSlot';
import { useReferralCode } from '../people/ownAccount';
import { nameOf } from '../people/personName';
import { LeaderCard } from '../people/ranking/LeaderCard';
import { copyReferralCode, shareReferralCode } from '../people/referrals';
import { showDialog } from '../platform/dialogs';
import type { Referral } from '../server/records/people';
import { Cta } from '../ui/Cta';
import { ReadingView } from '../ui/ReadingView';
import { SectionHeader } from '../ui/SectionHeader';
import type { Community } from './communityState';
import { LearnMoreSheet } from './LearnMoreSheet';
import { LeaderSkeleton } from './Loading';
import { HeroPage } from './PageShell';
import { ReferralEmpty } from './ReferralEmpty';
import { ReferralHero } from './ReferralHero';
import { couldNotLoad, referrals, useOwnReading } from './readings';

/**
 * Six dashes that stand where the code would, here and on the card in Sharing. Whether there is a
 * code is decided by the code itself, not by comparing with this text.
 */
export const NO_CODE = '——————';

type Props = { community: Community; scrollY: Animated.Value };

/** The viewer's code, and who came with it. */
export const ReferralsPage = memo(function ReferralsPage({ community, scrollY }: Props) {
  const list = useOwnReading(referrals);
  const code = useReferralCode(list.viewerId).value?.code;
  const [isExplained, setExplained] = useState(false);
  // Makes a press handler that runs `deed` with the code and turns a rejected promise into a
  // dialog titled `failure`. Without a code the handler does nothing, which backs up the disabled
  // buttons.
  const withCode = (deed: (code: string) => Promise<unknown>, failure: string) => () => {
    if (code) deed(code).catch(() => showDialog({ title: failure, message: 'Try again.' }));
  };
  // If there is no viewer id, the failure text names the account, since the referrals are read for
  // that id.
  return (
    <HeroPage
      refreshing={list.refreshing}
      onRefresh={list.again}
      scrollY={scrollY}
      hero={(place) => (
        <ReferralHero
          {...place}
          code={code ?? NO_CODE}
          isUnknown={!code}
          onCopy={withCode(copyReferralCode, 'Could not copy')}
          onShare={withCode(shareReferralCode, 'Could not share')}
          onLearnMore={() => setExplained(true)}
        />
      )}
    >
      <Cta
        label="Share your code card"
        disabled={!code}
        onPress={() => community.set({ sharing: 'referral' })}
      />
      <SectionHeader title="Your referrals" />
      <ReadingView
        reading={list}
        skeleton={<LeaderSkeleton label="Loading referrals" count={3} amount={false} />}
        failure={couldNotLoad(list.viewerId ? 'your referrals' : 'your account')}
        retry="Retry"
      >
        {(invited) => (invited.length > 0 ? <Invited people={invited} /> : <ReferralEmpty />)}
      </ReadingView>
      <LearnMoreSheet visible={isExplained} onClose={() => setExplained(false)} />
    </HeroPage>
  );
});

/**
 * The number on a card is the place in the list as it was received, starting at 1; nothing is
 * sorted here. A profile may be missing, and the name then falls back to "Invited trader". `trim`
 * takes off the space after "Joined" in case the date text is empty.
 */
const Invited = ({ people }: { people: readonly Referral[] }) => (
  <View style={styles.list}>
    {people.map(({ userId, profile, appliedAt }, at) => (
      <LeaderCard
        key={userId}
        moderation={personTarget(userId, profile)}
        rank={at + 1}
        name={nameOf(profile, 'Invited trader')}
        sub={`Joined ${dateText(appliedAt, 'Mar 4')}`.trim()}
        avatarUri={profile?.avatarUrl}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({ list: { gap: 8 } });
