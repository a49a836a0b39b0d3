/*
 * Lists suggested traders with a follow button each, and stands a notice in their place while
 * there are none to show. The list, the followed ids and the toggle come from setup.follows, so
 * this step holds no state of its own. Continue and Skip both lead to the funds step, whatever has
 * been followed.
 */
import { StyleSheet, View } from 'react-native';
import { Cta } from '../../ui/Cta';
import { Notice } from '../../ui/Notice';
import { PillButton } from '../../ui/PillButton';
import { StepPage } from '../../ui/StepPage';
import { UserAvatar } from '../../ui/UserAvatar';
import { WizardChrome } from '../../ui/WizardChrome';
import { PersonRow } from './PersonRow';
import type { SuggestedTrader } from './suggestions';
import type { StepProps } from './useSetup';

export function FollowsStep({ setup }: StepProps) {
  const { go } = setup;
  const { traders, followed, toggleFollow } = setup.follows;
  return (
    <WizardChrome
      progress={2}
      navTitle="Suggested"
      onBack={() => go('interests')}
      onSkip={() => go('funds')}
    >
      <StepPage footer={<Cta label="Continue" onPress={() => go('funds')} />}>
        {traders && traders.length > 0 ? (
          <View style={styles.list}>
            {traders.map((trader) => {
              // Looked up by id on each render, so label, spoken text and button colour change
              // together once followed does.
              const follows = followed.includes(trader.id);
              const label = follows ? 'Following' : 'Follow';
              return (
                <PersonRow
                  key={trader.id}
                  picture={<UserAvatar size={48} uri={trader.avatarUrl} seed={trader.id} />}
                  name={trader.name}
                  detail={recordOf(trader)}
                >
                  <PillButton
                    label={label}
                    spoken={`${label} ${trader.name}`}
                    dark={!follows}
                    onPress={() => void toggleFollow(trader.id)}
                    style={styles.button}
                  />
                </PersonRow>
              );
            })}
          </View>
        ) : (
          <NoTraders setup={setup} />
        )}
      </StepPage>
    </WizardChrome>
  );
}

/**
 * Only null drops a part, so a zero still shows: a rate of 62 with null trades gives "62% win
 * rate", and 0 trades gives "0 trades". With both null the result is an empty string, for which
 * PersonRow draws no detail line.
 */
const recordOf = ({ winRatePct, marketsTraded }: SuggestedTrader): string =>
  [
    winRatePct === null ? [] : [`${winRatePct}% win rate`],
    marketsTraded === null ? [] : [`${marketsTraded} trades`],
  ]
    .flat()
    .join(' · ');

function NoTraders({ setup }: StepProps) {
  const { traders, failed, readAgain } = setup.follows;
  // Failure is tested before the list because traders is also null after a first read that failed,
  // which would otherwise look like a search still running. An account that failed to load gets
  // the same notice.
  if (failed || setup.accountFailed) {
    return (
      <Notice
        title="Couldn’t load suggestions"
        text="Check your connection and try again, or skip this step for now."
        action={{ label: 'Try again', onPress: readAgain }}
      />
    );
  }
  // An empty array is truthy, so a finished read with no results gives the first notice, and null,
  // meaning not read yet, gives the second.
  return traders ? (
    <Notice
      title="You’re early!"
      text="No other traders to follow yet — invite some friends and this list fills itself."
    />
  ) : (
    <Notice title="Finding traders…" text="Looking for people worth following." />
  );
}

const styles = StyleSheet.create({ list: { gap: 16 }, button: { minWidth: 88 } });
