/*
 * Greets the new user with their name and avatar over a sky, and has one button that starts the
 * setup. The avatar floats: two independent sways drive its height and its tilt. Both hold still
 * unless reduced motion is known to be off.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { own } from '../../lib/record';
import { AVATAR_PRESETS } from '../../ui/avatarPresets';
import { BalloonAvatar } from '../../ui/BalloonAvatar';
import { Cta } from '../../ui/Cta';
import { FitText } from '../../ui/FitText';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { nativeDriver } from '../../ui/nativeDriver';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { useReduceMotion } from '../../ui/useReduceMotion';
import type { SetupParams } from './setupParams';

const BUBBLE = 201;
const FACE = BUBBLE / 1.403;
/**
 * Each time is for one leg, so a full round takes 7400 ms for the rise and 9000 ms for the tilt.
 * As they differ, the two movements drift apart and the float does not look like one short loop.
 */
const RISE_MS = 3700;
const TILT_MS = 4500;

type Props = Pick<SetupParams, 'name' | 'avatar' | 'photo'> & { onStart: () => void };

export function WelcomeStep({ name, avatar, photo, onStart }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  // A name that is missing or only spaces falls back to "there", which is why || is used and not
  // ??: "  " is trimmed to "" and gives "Hi there!".
  const greeting = `Hi ${name?.trim() || 'there'}!`;
  const translateY = useSway(6, RISE_MS);
  const tilt = useSway(2.4, TILT_MS);
  // A rotation has to be a string with its unit, so the plain number is mapped onto degrees one to
  // one. The input range must match the reach of 2.4 given above.
  const rotate = tilt.interpolate({ inputRange: [-2.4, 2.4], outputRange: ['-2.4deg', '2.4deg'] });
  return (
    <View style={styles.page}>
      <Image
        {...unspoken}
        source={murnAssets.welcomeSky}
        contentFit="cover"
        style={StyleSheet.absoluteFill}
      />
      <ScrollView
        bounces={false}
        showsVerticalScrollIndicator={false}
        style={styles.fill}
        contentContainerStyle={[styles.middle, { paddingTop: top + 16 }]}
      >
        <FitText accessibilityRole="header" minimumFontScale={0.5} style={styles.greeting}>
          {greeting}
        </FitText>
        <Animated.View
          {...unspoken}
          style={[styles.bubble, { transform: [{ translateY }, { rotate }] }]}
        >
          <BalloonAvatar
            size={FACE}
            photoUri={photo}
            art={murnAssets[own(AVATAR_PRESETS, avatar) ?? AVATAR_PRESETS.murn]}
          />
        </Animated.View>
        <Text style={styles.text}>Lets personalize your account</Text>
      </ScrollView>
      <View style={[styles.footer, { paddingBottom: bottom + 14 }]}>
        <Cta label="Get started" onPress={onStart} />
      </View>
    </View>
  );
}

/** Goes to and fro by so much, for as long as motion is wanted. */
function useSway(reach: number, legMs: number): Animated.Value {
  const reduceMotion = useReduceMotion();
  // The initializer makes one Animated.Value for the life of the component, so renders don't
  // restart the movement from a new value.
  const [sway] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // Comparing with false, not just testing for truth, also keeps things still while the setting
    // is not known.
    if (reduceMotion !== false) return;
    const leg = (toValue: number) =>
      Animated.timing(sway, {
        toValue,
        duration: legMs,
        easing: Easing.inOut(Easing.sin),
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    // The first leg goes from 0 to reach; after that each leg covers the full way between the two
    // ends, 12 points for a reach of 6.
    const round = Animated.sequence([leg(reach), leg(-reach)]);
    // Without this option each round would jump back to the starting value; this way the next one
    // carries on from -reach, where the last ended.
    const loop = Animated.loop(round, { resetBeforeIteration: false });
    loop.start();
    // Stops the loop on unmount and before a new one starts, so two loops never drive the same
    // value.
    return () => loop.stop();
  }, [legMs, reach, reduceMotion, sway]);
  return sway;
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  fill: { flex: 1 },
  middle: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 28,
    padding: 16,
  },
  greeting: {
    ...textStyles.hero,
    alignSelf: 'stretch',
    textAlign: 'center',
    color: colors.textHigh,
  },
  bubble: { width: BUBBLE, height: BUBBLE, alignItems: 'center', justifyContent: 'center' },
  text: { ...textStyles.heading, textAlign: 'center', color: colors.textHigh },
  footer: { paddingHorizontal: 16 },
});
