/*
 * Slides the sign-in choices up from the bottom edge during the auth step and away again
 * afterwards, by timing or by the user's drag. The position is the sum of two animated values:
 * hidden, owned by the parent and also used for the scene, and drag, from the gesture. The sheet
 * stays mounted until its way out has finished, then renders nothing.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { nativeDriver } from '../ui/nativeDriver';
import { pageColumn } from '../ui/pageWidth';
import { unspoken } from '../ui/unspoken';
import { useReduceMotion } from '../ui/useReduceMotion';
import { WELCOME_SHEET_EASING } from '../ui/welcomeFlight';
import { SignInChoices } from './SignInChoices';
import type { OnboardingState } from './useOnboarding';
import { useSlideAway } from './useSlideAway';

const OFFSET = 520;
const SHOW_MS = 620;
const HIDE_MS = 260;
/**
 * Height of the fade, which lies half above the sheet and half inside it: from -70 to 70, where
 * the solid wash begins.
 */
const EDGE = 140;
/**
 * The fade starts from the same colour at zero opacity, rgb 244, 248, 253, so a change here needs
 * one there too.
 */
const WASH = '#f4f8fd';

type Props = {
  onboarding: OnboardingState;
  /** 0 while the sheet is up, 1 while it is away. */
  hidden: Animated.Value;
  /**
   * Gets the laid-out height. Sliding is a transform, which doesn't alter layout, so it brings no
   * new calls.
   */
  onHeight: (height: number) => void;
};

export function SignInSheet({ onboarding, hidden, onHeight }: Props) {
  const shown = onboarding.step === 'auth';
  const [present, setPresent] = useState(shown);
  const reduceMotion = useReduceMotion();
  const insets = useSafeAreaInsets();
  const { drag, gesture } = useSlideAway({
    distance: 120,
    speed: 0.8,
    travel: 560,
    duration: 260,
    // The order matters: hidden takes over the offset before drag returns to 0. The other way
    // round, the sheet could jump back into view for a moment.
    onAway() {
      hidden.setValue(1);
      drag.setValue(0);
      onboarding.leaveSheet();
    },
  });

  useEffect(() => {
    // Mounts the sheet again on the way in; on the way out it must stay for the animation.
    if (shown) setPresent(true);
    const motion = Animated.timing(hidden, {
      toValue: shown ? 0 : 1,
      duration: reduceMotion ? 0 : shown ? SHOW_MS : HIDE_MS,
      easing: WELCOME_SHEET_EASING,
      useNativeDriver: nativeDriver,
    });
    motion.start(({ finished }) => {
      // A motion stopped by the cleanup reports finished as false, so a sheet called back halfway
      // isn't unmounted by its old exit.
      if (finished && !shown) setPresent(false);
    });
    return () => motion.stop();
  }, [shown, hidden, reduceMotion]);

  if (!present) return null;
  // With hidden at 0.5 and a drag of 40, the sheet sits 260 + 40 = 300 below its place.
  const offset = hidden.interpolate({ inputRange: [0, 1], outputRange: [0, OFFSET] });
  return (
    <GestureDetector gesture={gesture}>
      <Animated.View
        onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
        {...(shown ? null : unspoken)}
        style={[
          styles.sheet,
          !shown && styles.untouchable,
          { transform: [{ translateY: Animated.add(offset, drag) }] },
        ]}
      >
        <LinearGradient colors={['rgba(244,248,253,0)', WASH]} style={styles.edge} />
        <View style={styles.wash} />
        <View style={[styles.content, pageColumn, { paddingBottom: insets.bottom + 16 }]}>
          <SignInChoices onboarding={onboarding} />
        </View>
      </Animated.View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  // Selecting text would end the drag.
  sheet: { position: 'absolute', left: 0, right: 0, bottom: 0, userSelect: 'none' },
  untouchable: { pointerEvents: 'none' },
  edge: { position: 'absolute', left: 0, right: 0, top: -EDGE / 2, height: EDGE },
  // Longer than the sheet, so that a spring past its place shows no end.
  wash: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: EDGE / 2,
    bottom: -80,
    backgroundColor: WASH,
  },
  content: { paddingHorizontal: 20 },
});
