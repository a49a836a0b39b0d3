import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode } from 'react';
import { Animated, Platform, StyleSheet, View, type ViewStyle } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { CARD_BORDER, colors } from '../ui/theme';

const SKY_COLOR = '#c8ebff';
const SKY_CLEAR = 'rgba(200,235,255,0)';

/** Points to move the sky by, so that it stands still while the page is pulled. */
export type SkyHold = Animated.Value | Animated.AnimatedInterpolation<number>;

/** What a hero wears while its sky is held: the sky reaches beyond its upper edge. */
export const heldHeroStyle: ViewStyle = {
  borderTopWidth: 0,
  borderTopLeftRadius: 0,
  borderTopRightRadius: 0,
  backgroundColor: SKY_COLOR,
};

/** The sky and its clouds; on coin rounds the clouds blend with it. */
export const HeroSkyWash = memo(function HeroSkyWash({
  cryptoBinary = false,
}: {
  cryptoBinary?: boolean;
}) {
  return (
    <>
      <LinearGradient
        colors={[colors.skyHeroBottom, colors.skyHeroTop]}
        style={StyleSheet.absoluteFill}
      />
      <View style={[styles.overlay, cryptoBinary && styles.blendedOverlay]}>
        <Image
          source={murnAssets.mHeroOverlay}
          contentFit="cover"
          style={StyleSheet.absoluteFill}
        />
      </View>
      <View style={[styles.soft, cryptoBinary && styles.blendedSoft]}>
        <Image source={murnAssets.mHeroSoft} contentFit="cover" style={StyleSheet.absoluteFill} />
      </View>
    </>
  );
});

/** Lets the lower sky melt into the page. */
export const HeroSkyFade = memo(function HeroSkyFade() {
  return <LinearGradient colors={[SKY_CLEAR, SKY_COLOR]} style={styles.layer} />;
});

type HeldSkyProps = {
  hold?: SkyHold;
  /** How far the sky reaches below its parent. */
  extend?: number;
  /** Height at the top that stays free of sky. */
  clearTop?: number;
  children?: ReactNode;
};

export function HeldSky({ hold, extend = 0, clearTop = 0, children }: HeldSkyProps) {
  if (!hold) return children;
  return (
    <Animated.View
      style={[
        styles.layer,
        styles.clipped,
        extend > 0 && { bottom: -extend, overflow: 'visible' },
        { transform: [{ translateY: hold }] },
      ]}
    >
      {clearTop > 0 ? (
        <View style={[styles.layer, styles.clipped, { top: clearTop }]}>
          <View style={[styles.layer, { top: -clearTop }]}>{children}</View>
        </View>
      ) : (
        children
      )}
    </Animated.View>
  );
}

type MarketHeroSkyProps = { cryptoBinary?: boolean; height: number };

/** The hero's sky by itself, to lie behind a page that scrolls or loads. */
export function MarketHeroSky({ cryptoBinary = false, height }: MarketHeroSkyProps) {
  return (
    <View style={[styles.sky, cryptoBinary && styles.blendingGroup, { height }]}>
      <HeroSkyWash cryptoBinary={cryptoBinary} />
      <HeroSkyFade />
    </View>
  );
}

/** Before API level 29 Android draws a blended layer plainly: clouds at full strength would glare. */
const canBlend = Platform.OS !== 'android' || Number(Platform.Version) >= 29;

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  clipped: { overflow: 'hidden' },
  overlay: {
    position: 'absolute',
    left: 0,
    top: 0,
    width: 898,
    height: 640,
    opacity: 0.6,
    pointerEvents: 'none',
  },
  blendedOverlay: { mixBlendMode: 'overlay' },
  soft: {
    position: 'absolute',
    left: '50%',
    top: 0,
    width: 834,
    height: 651,
    marginLeft: -417,
    opacity: 0.35,
    pointerEvents: 'none',
  },
  blendedSoft: canBlend ? { opacity: 1, mixBlendMode: 'soft-light' } : {},
  sky: {
    ...CARD_BORDER,
    borderTopWidth: 0,
    alignSelf: 'stretch',
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
  },
  blendingGroup: { isolation: 'isolate' },
});
