/*
 * Draws a pressable banner for a league, with a scene of stacked pictures behind and the words in
 * front. The word now is there twice: unseen within the sentence, where it holds a place, and
 * again large and tilted on top of that place. One label on the pressable carries the whole
 * message as a single sentence.
 */
import { BeVietnamPro_700Bold_Italic } from '@expo-google-fonts/be-vietnam-pro/700Bold_Italic';
import { useFonts } from 'expo-font';
import { StyleSheet, Text, View } from 'react-native';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, fonts } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { PROMO_HEIGHT, PROMO_RADIUS } from './promoCard';

type Props = { league: string; onPress: () => void };

/** Leads to the matches of a league. */
export function SportsBanner({ league, onPress }: Props) {
  // Only nba is tested for; every other string gets the NFL name and scene.
  const isNba = league === 'nba';
  // Android slants no font by itself: it would take one of the system's.
  const [canSlant] = useFonts({ BeVietnamPro_700Bold_Italic });
  const name = isNba ? 'NBA' : 'NFL';
  // The slanted font is put on only once it has loaded. Until then, or if loading fails, the large
  // word keeps the upright bold font and the banner is drawn all the same.
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={`Predict ${name} matches now!`}
      feedback="opacity"
      onPress={onPress}
      style={styles.card}
    >
      <View {...unspoken} style={styles.scene}>
        <Image source={murnAssets.bnSky} contentFit="cover" style={styles.layer} />
        {isNba ? <NbaScene /> : <NflScene />}
      </View>
      <View {...unspoken} style={styles.copy}>
        <Text allowFontScaling={false} style={styles.title}>
          Predict {name} matches <Text style={styles.room}>now</Text>
        </Text>
        <Text allowFontScaling={false} style={[styles.now, canSlant && styles.slanted]}>
          now!
        </Text>
      </View>
    </InteractionPressable>
  );
}

/**
 * Shared by both scenes. The blend and the opacity sit on the wrapping view, and the picture just
 * fills it.
 */
const Streaks = () => (
  <View style={[styles.layer, styles.streaks]}>
    <Image source={murnAssets.bnStreaks} contentFit="cover" style={styles.layer} />
  </View>
);

/**
 * Painted from back to front. The streaks come after the court and blend with it and the sky,
 * while the player comes later and is not tinted by them. The court is slightly enlarged, so that
 * turning it uncovers less at the edges.
 */
const NbaScene = () => (
  <>
    <Image source={murnAssets.bnNbaCourt} contentFit="cover" style={[styles.layer, styles.court]} />
    <Streaks />
    <Image source={murnAssets.bnVoteBlur} contentFit="contain" style={styles.vote} />
    <Image source={murnAssets.bnNbaPlayer} contentFit="contain" style={styles.player} />
  </>
);

/**
 * The same ball is drawn twice for depth: small and blurred at 40 wide, then large and sharp at
 * 124. Both come after the streaks, so these mark only the field and the sky.
 */
const NflScene = () => (
  <>
    <Image source={murnAssets.bnNflField} contentFit="cover" style={styles.layer} />
    <Streaks />
    <Image
      source={murnAssets.bnNflBall}
      blurRadius={2}
      contentFit="contain"
      style={styles.farBall}
    />
    <Image source={murnAssets.bnNflBall} contentFit="contain" style={styles.ball} />
  </>
);

/**
 * The isolation of the scene keeps the streaks' overlay from blending with anything outside it.
 * The player reaches 14 past the right edge and 4 past the bottom, where the card cuts it off. The
 * large word has a fixed place in the copy box, so a change to the title's font, line height or
 * width can part it from the gap kept for it; font scaling is turned off on both texts for the
 * same reason. slanted must follow now in the style list, since it replaces only the font family.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    height: PROMO_HEIGHT,
    borderRadius: PROMO_RADIUS,
    backgroundColor: colors.white,
    overflow: 'hidden',
  },
  scene: { ...StyleSheet.absoluteFill, isolation: 'isolate' },
  layer: StyleSheet.absoluteFill,
  streaks: { opacity: 0.67, mixBlendMode: 'overlay' },
  court: { transform: [{ rotate: '-2deg' }, { scale: 1.05 }] },
  player: { position: 'absolute', right: -14, bottom: -4, width: 162, height: 131 },
  vote: {
    position: 'absolute',
    right: 140,
    bottom: 6,
    width: 42,
    height: 42,
    transform: [{ scaleX: -1 }, { rotate: '12deg' }],
  },
  farBall: {
    position: 'absolute',
    right: 138,
    top: 74,
    width: 40,
    height: 40,
    transform: [{ rotate: '-28deg' }],
  },
  ball: {
    position: 'absolute',
    right: 10,
    top: 14,
    width: 124,
    height: 124,
    transform: [{ rotate: '14deg' }],
  },
  copy: { position: 'absolute', left: 16, top: 22, width: 215 },
  title: {
    fontFamily: fonts.bold,
    fontSize: 28,
    lineHeight: 34,
    letterSpacing: -1.4,
    color: colors.textHigh,
  },
  // Keeps the place that the word over it takes.
  room: { opacity: 0, color: 'transparent' },
  now: {
    position: 'absolute',
    left: 122,
    top: 22,
    fontFamily: fonts.bold,
    fontSize: 40,
    lineHeight: 52,
    letterSpacing: -2,
    color: colors.brand,
    textShadowColor: 'rgba(8,36,22,0.35)',
    textShadowRadius: 6,
    textShadowOffset: { width: 0, height: 2 },
    transform: [{ rotate: '-2.37deg' }],
  },
  slanted: { fontFamily: 'BeVietnamPro_700Bold_Italic' },
});
