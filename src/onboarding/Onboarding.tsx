/*
 * Lays the welcome scene, the sign-in sheet and the step card over one another on a pressable
 * screen, with the current step deciding what shows. The scene and the sheet are tied together by
 * one animated value and the sheet's measured height: as the sheet comes up, the hero moves up by
 * a matching amount.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, useWindowDimensions } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { Pressable } from '../ui/Pressable';
import { colors } from '../ui/theme';
import { useSceneScale, useWelcomeFlight, WelcomeScene } from '../ui/WelcomeScene';
import { heroLift } from '../ui/welcomeFlight';
import { OnboardingCard } from './OnboardingCard';
import { isCardStep } from './onboardingSteps';
import { SignInSheet } from './SignInSheet';
import { useOnboarding } from './useOnboarding';

/** The first screen, and the one that every signed-out user comes back to. */
export function Onboarding() {
  const onboarding = useOnboarding();
  const { step, skipIntro } = onboarding;
  const { height } = useWindowDimensions();
  const flight = useWelcomeFlight();
  const { flyIn } = flight;
  // Created once and kept across renders. SignInSheet drives it and the scene reads it; it starts
  // at 1, with the sheet away.
  const [sheetHidden] = useState(() => new Animated.Value(1));
  const [sheetHeight, setSheetHeight] = useState(0);
  const rise = useRise(heroLift(useSceneScale(), height, sheetHeight));
  // Turns hidden into a factor for the lift. With a rise of 200, hidden at 1 shifts the hero by 0,
  // at 0.5 by -100 and at 0 by -200.
  const shown = sheetHidden.interpolate({ inputRange: [0, 1], outputRange: [-1, 0] });

  // Also covers a mount that begins past the first intro step.
  useEffect(() => {
    if (step !== 'intro1') flyIn();
  }, [step, flyIn]);

  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      onPress={skipIntro}
      style={[styles.screen, clipped]}
    >
      <WelcomeScene
        flight={flight}
        veiled={isCardStep(step)}
        heroShift={Animated.multiply(shown, rise)}
      />
      <SignInSheet onboarding={onboarding} hidden={sheetHidden} onHeight={setSheetHeight} />
      {isCardStep(step) ? <OnboardingCard onboarding={onboarding} /> : null}
    </Pressable>
  );
}

/** Follows a height that changes with what the sheet has to say. */
function useRise(height: number) {
  // Begins at the first height, so nothing moves on mount.
  const [rise] = useState(() => new Animated.Value(height));
  useEffect(() => {
    const motion = Animated.timing(rise, {
      toValue: height,
      duration: 260,
      useNativeDriver: nativeDriver,
    });
    motion.start();
    // A new height stops the motion under way, and the next starts from wherever the value has got
    // to.
    return () => motion.stop();
  }, [height, rise]);
  return rise;
}

// A browser scrolls what is merely hidden to the field that takes the focus, off-screen or not.
const clipped = { overflow: 'hidden', overflowX: 'clip', overflowY: 'clip' } as const;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.skyTop, cursor: 'auto' },
});
