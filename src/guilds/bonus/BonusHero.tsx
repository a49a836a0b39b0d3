/*
 * Draws the pressable banner that opens the bonus rules. SkyNavy lays a sky picture under a navy
 * fade, and BonusHero stacks the shield and the texts on top of it. The caller supplies the width,
 * the start of the last text line and what a press does, so nothing here reads bonus state.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { BONUS_ART } from '../../people/guildBonus/bonusArt';
import { BONUS_TAGLINE } from '../../people/guildBonus/bonusProgress';
import { DimPressable } from '../../ui/DimPressable';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { colors, fonts, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';

/**
 * The same colour as rgba(12,42,80) in the gradient below: 0c is 12, 2a is 42, 50 is 80. Change
 * both together, or the fade drifts to another hue.
 */
const NAVY = '#0c2a50';

/**
 * Solid navy covers the left 48% of the width, where the texts sit, then fades out by 82% so that
 * the sky shows at the right.
 */
export const SkyNavy = () => (
  <View {...unspoken} style={StyleSheet.absoluteFill}>
    <Image
      source={murnAssets.pnlSky}
      contentFit="cover"
      contentPosition="top right"
      style={StyleSheet.absoluteFill}
    />
    <LinearGradient
      colors={[NAVY, NAVY, 'rgba(12,42,80,0)']}
      locations={[0, 0.48, 0.82]}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 0 }}
      style={StyleSheet.absoluteFill}
    />
  </View>
);

type Props = { width: number; foot: string; onRules: () => void };

/**
 * The whole card is the button. "Rules" is nested text styled as a link with no press of its own,
 * and it follows `foot` directly, so `foot` has to bring its own separator and trailing space.
 */
export const BonusHero = ({ width, foot, onRules }: Props) => (
  <DimPressable
    pressedOpacity={0.92}
    accessibilityLabel="Bonus rules"
    onPress={onRules}
    style={[styles.card, { width }]}
  >
    <SkyNavy />
    <Image source={BONUS_ART.shield} contentFit="contain" style={styles.art} />
    <View style={styles.texts}>
      <Text style={styles.title}>{BONUS_TAGLINE}</Text>
      <Text style={styles.text}>Four steps. Your $10 deposit claims your spot.</Text>
      <Text style={styles.foot}>
        {foot}
        <Text style={styles.link}>Rules</Text>
      </Text>
    </View>
  </DimPressable>
);

/**
 * The right margin of 132 keeps the texts off the art: 112 wide plus 12 from the edge leaves a gap
 * of 8. The card has a minimum height, so longer text makes it grow.
 */
const styles = StyleSheet.create({
  card: { minHeight: 160, borderRadius: 24, overflow: 'hidden', backgroundColor: NAVY },
  art: { position: 'absolute', right: 12, top: 24, width: 112, height: 112 },
  texts: { flex: 1, marginRight: 132, padding: 16, gap: 6 },
  title: { ...textStyles.title, fontFamily: fonts.bold, color: colors.white },
  text: { ...textStyles.bodySmall, color: colors.alphaWhite83 },
  foot: { ...textStyles.captionStrong, marginTop: 'auto', color: colors.alphaWhite90 },
  link: { fontFamily: fonts.semibold, color: colors.white, textDecorationLine: 'underline' },
});
