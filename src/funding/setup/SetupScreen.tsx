/*
 * Holds the setup state for the whole flow and draws the step it is on. useSetup is called once,
 * here, and its result is passed down, so what it keeps outlives the change from one step to the
 * next. A funding step that can't fund yet is replaced by the pending screen.
 */
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors } from '../../ui/theme';
import { DepositStep } from '../crypto/DepositStep';
import { FundingAuthorityPending } from '../FundingAuthorityPending';
import { IncomingStep } from '../incoming/IncomingStep';
import { BrokerStep } from './BrokerStep';
import { FollowsStep } from './FollowsStep';
import { FundsStep } from './FundsStep';
import { InterestsStep } from './InterestsStep';
import { InviteStep } from './InviteStep';
import { NotificationsStep } from './NotificationsStep';
import type { SetupParams } from './setupParams';
import { type StepProps, useSetup } from './useSetup';
import { WelcomeStep } from './WelcomeStep';

export function SetupScreen({ params }: { params: SetupParams }) {
  const setup = useSetup(params);
  const { top } = useSafeAreaInsets();
  const { funding, step } = setup;
  // This is tested before the step itself, so neither the funds step nor any other funding step is
  // mounted until canFund holds.
  const isWaiting = setup.isFunding && !funding.canFund;
  // These two screens start at the very top of the display; the others get the safe area as
  // padding here, so they need not add it themselves.
  const fromTop = isWaiting || step === 'welcome';
  return (
    <View style={[styles.screen, fromTop ? null : { paddingTop: top }]}>
      <Animated.View style={[styles.fill, { opacity: setup.opacity }]}>
        {isWaiting ? (
          <FundingAuthorityPending
            {...funding}
            {...setup.fundsProgress('funds')}
            onRetry={funding.retry}
            onActivate={funding.activate}
            onBack={() => setup.leaveFunds('follows')}
            onSkip={() => setup.leaveFunds('invite')}
          />
        ) : step === 'welcome' ? (
          <WelcomeStep {...params} onStart={() => setup.go('interests')} />
        ) : (
          <Step setup={setup} />
        )}
      </Animated.View>
    </View>
  );
}

/**
 * Welcome never gets here, because SetupScreen draws it itself with the route params.
 */
function Step({ setup }: StepProps) {
  switch (setup.step) {
    case 'interests':
      return <InterestsStep setup={setup} />;
    case 'follows':
      return <FollowsStep setup={setup} />;
    case 'funds':
      return <FundsStep setup={setup} />;
    case 'deposit':
      return <DepositStep setup={setup} />;
    case 'incoming':
      return <IncomingStep setup={setup} />;
    case 'invite':
      return <InviteStep setup={setup} />;
    case 'notifications':
      return <NotificationsStep setup={setup} />;
    // Serves 'broker' and any step without a case of its own, so a new step shows the brokers
    // until it is given a case above.
    default:
      return <BrokerStep setup={setup} />;
  }
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  fill: { flex: 1 },
});
