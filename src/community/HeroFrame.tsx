import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { HeldSky, type SkyHold } from '../markets/HeroSky';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';

/** Without what lies over its top. */
export const HERO_HEIGHT = 433;
export const HERO_PHOTO_FADE_END = 632;
export const HERO_PHOTO_FADE_MIN = 48;
/** So that a pull uncovers sky, and never the page behind it. */
export const HELD_SKY_EXTEND = 800;
/** On an iPhone a pull shows its spinner here, below what lies over the hero. */
export const IOS_REFRESH_STRIP = 60;

/** How much of a held sky's top is left out, so that the spinner is seen. */
export const refreshSpinnerClearTop = (topOffset: number, isHeld: boolean): number =>
  Platform.OS === 'ios' && isHeld ? topOffset + IOS_REFRESH_STRIP : 0;

const CLEAR_SKY = 'rgba(223,230,236,0)';

/** The sky of the tab's heroes. Its photos melt into the flat colour below `height`. */
export const CommunityHeroWash = memo(function CommunityHeroWash({ height }: { height: number }) {
  const fadeEnd = Math.max(HERO_PHOTO_FADE_END, height + HERO_PHOTO_FADE_MIN);
  return (
    <View style={[styles.fill, styles.flatSky]}>
      <LinearGradient
        colors={[colors.skyHeroTop, colors.skyHeroBottom]}
        style={[styles.band, { top: 0, height }]}
      />
      <Image source={murnAssets.coPodiumOverlay} contentFit="cover" style={styles.overlay} />
      <Image source={murnAssets.coPodiumSoft} contentFit="cover" style={styles.soft} />
      <LinearGradient
        colors={[CLEAR_SKY, colors.skyHeroBottom]}
        style={[styles.band, { top: height, height: fadeEnd - height }]}
      />
      <View style={[styles.fill, styles.flatSky, { top: fadeEnd }]} />
      <View style={[styles.fill, styles.veil]} />
    </View>
  );
});

/** Lies behind a page, so that its hero goes on where the page is pulled or bounces. */
export const CommunityHeroSky = ({ height }: { height: number }) => (
  <View style={[styles.frame, styles.untouchable, { height }]}>
    <CommunityHeroWash height={height} />
  </View>
);

type Props = { topOffset: number; skyHold?: SkyHold; children: ReactNode };

export function HeroFrame({ topOffset, skyHold, children }: Props) {
  const height = topOffset + HERO_HEIGHT;
  const clearTop = refreshSpinnerClearTop(topOffset, Boolean(skyHold));
  return (
    <View style={[styles.frame, skyHold && clearTop === 0 && styles.flatSky, { height }]}>
      <HeldSky hold={skyHold} extend={HELD_SKY_EXTEND} clearTop={clearTop}>
        <CommunityHeroWash height={height} />
      </HeldSky>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    alignSelf: 'stretch',
    overflow: 'hidden',
    borderBottomLeftRadius: 48,
    borderBottomRightRadius: 48,
  },
  untouchable: { pointerEvents: 'none' },
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  flatSky: { backgroundColor: colors.skyHeroBottom },
  band: { position: 'absolute', left: 0, right: 0 },
  overlay: {
    position: 'absolute',
    left: -118,
    top: -22,
    width: 917,
    height: 654,
    opacity: 0.3,
  },
  soft: {
    position: 'absolute',
    left: '50%',
    top: -21,
    width: 851,
    height: 769,
    marginLeft: -425,
    opacity: 0.45,
  },
  veil: { backgroundColor: 'rgba(226,234,242,0.28)' },
});
