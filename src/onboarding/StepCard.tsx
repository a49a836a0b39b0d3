/*
 * Draws the panel that rises over the scene, with the step's content in a scrolling middle and its
 * buttons fixed below. Its vertical place is the sum of two animated values, one for the entry and
 * one for the drag, so neither has to know of the other. Only the grab zone at the top listens for
 * the drag, which leaves the content free to scroll. The card does not change the step itself:
 * leaving ends in the parent's onAway.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { nativeDriver } from '../ui/nativeDriver';
import { pageColumn } from '../ui/pageWidth';
import { colors } from '../ui/theme';
import { useAndroidBack } from '../ui/useAndroidBack';
import { useReduceMotion } from '../ui/useReduceMotion';
import { WELCOME_SHEET_EASING } from '../ui/welcomeFlight';
import type { Step } from './onboardingSteps';
import { useSlideAway } from './useSlideAway';

type Props = {
  step: Step;
  children: ReactNode;
  footer?: ReactNode;
  /** Whether the system's back button takes the card away. */
  backLeaves: boolean;
  onAway: () => void;
};

/**
 * The distance in points below its resting place at which the card starts.
 */
const ENTRY = 700;

/** The card over the scene that holds one step. */
export function StepCard({ step, children, footer, backLeaves, onAway }: Props) {
  const insets = useSafeAreaInsets();
  const reduceMotion = useReduceMotion();
  // Made once by the initialiser, so a new render or a change of step does not send the card back
  // down.
  const [entry] = useState(() => new Animated.Value(ENTRY));
  const { drag, leave, gesture } = useSlideAway({
    distance: 140,
    speed: 0.9,
    travel: 760,
    duration: 280,
    onAway,
  });
  // The back button uses the same way out as the drag, so both end in onAway; without backLeaves
  // the hook is given no handler.
  useAndroidBack(backLeaves ? leave : undefined);

  // Runs from wherever the value now stands. If the reduced motion setting changes halfway, say at
  // 300, the running motion is stopped there and the next one goes from 300 to 0, at once when
  // motion is reduced.
  useEffect(() => {
    const motion = Animated.timing(entry, {
      toValue: 0,
      duration: reduceMotion ? 0 : 520,
      easing: WELCOME_SHEET_EASING,
      useNativeDriver: nativeDriver,
    });
    motion.start();
    return () => motion.stop();
  }, [entry, reduceMotion]);

  return (
    <Animated.View
      style={[
        styles.card,
        { top: insets.top + 44, transform: [{ translateY: Animated.add(entry, drag) }] },
      ]}
    >
      <LinearGradient colors={['#d8eafb', '#edf5fd', colors.bg]} style={styles.glow} />
      <GestureDetector gesture={gesture}>
        <View style={styles.grabZone}>
          <View style={styles.handle} />
        </View>
      </GestureDetector>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        bounces={false}
        style={styles.fill}
        contentContainerStyle={styles.content}
      >
        {children}
      </ScrollView>
      {/* Each step has buttons of its own: a second tap on the last one's is lost on them. */}
      <View key={step} style={[styles.footer, pageColumn]}>
        {footer}
      </View>
      <KeyboardRoom atRest={insets.bottom + 16} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    overflow: 'hidden',
    borderTopLeftRadius: 40,
    borderTopRightRadius: 40,
    backgroundColor: colors.bg,
  },
  fill: { flex: 1 },
  glow: { position: 'absolute', left: 0, right: 0, top: 0, height: 420 },
  grabZone: { height: 44, alignItems: 'center', paddingTop: 12 },
  handle: { width: 40, height: 5, borderRadius: 3, backgroundColor: 'rgba(29,41,61,0.18)' },
  content: {
    flexGrow: 1,
    justifyContent: 'center',
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 16,
  },
  footer: { paddingHorizontal: 16, paddingTop: 8, gap: 4 },
});
