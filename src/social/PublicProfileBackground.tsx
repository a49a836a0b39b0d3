/*
 * Paints the backdrop of a profile's head in layers: a sky gradient, two faint cloud images, a
 * thin wash and a last gradient that fades into the page colour. The box clips what reaches past
 * its edges and takes no touches, so the content over it stays usable.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { HEADER_ARTBOARD_WIDTH } from '../ui/HeaderArt';
import { Image } from '../ui/Image';
import { colors } from '../ui/theme';
import { publicProfileAssets } from './publicProfileAssets';

type Props = { width: number; height: number };

/** The pale sky behind a profile's head, which melts into the page. */
export function PublicProfileBackground({ width, height }: Props) {
  // Image positions are given in artboard units and scaled to the real width. At twice the
  // artboard width, left -118 becomes -236 and width 917.312 becomes 1834.624. The top is not
  // scaled, so the images keep their vertical start on wide pages.
  const scale = width / HEADER_ARTBOARD_WIDTH;
  const bank = (left: number, top: number, wide: number, high: number, opacity: number) =>
    ({
      position: 'absolute',
      left: left * scale,
      top,
      width: wide * scale,
      height: high * scale,
      opacity,
    }) as const;
  return (
    <View style={[styles.box, { width, height }]}>
      <LinearGradient
        colors={[colors.skyHeroTop, '#e3edf5', colors.bg]}
        locations={[0, 0.6, 1]}
        style={StyleSheet.absoluteFill}
      />
      <Image
        source={publicProfileAssets.skySoft}
        contentFit="fill"
        style={bank(-118, -22, 917.312, 653.763, 0.12)}
      />
      <Image
        source={publicProfileAssets.skyOverlay}
        contentFit="fill"
        style={bank(-147, -21, 851, 769, 0.14)}
      />
      <View style={styles.wash} />
      <LinearGradient
        colors={['rgba(250,250,250,0)', 'rgba(250,250,250,0)', colors.bg]}
        locations={[0, 0.4, 1]}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden', pointerEvents: 'none' },
  wash: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(233,240,247,0.18)' },
});
