/*
 * Draws a round picture of a person, from one of three sources tried in order: the photo, a
 * picture picked by the seed, then the product's own. A photo also gets a bubble that reaches past
 * its edge, while the other two fill a plain circle. Measures are fractions of size, so the
 * picture keeps its proportions at any size.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';
import { defaultAvatar } from './defaultAvatar';

type Props = {
  size?: number;
  /** Address of the person's photo. */
  uri?: string | null;
  /** Chooses the picture of a person without a photo; the product's own when left out. */
  seed?: string | null;
  style?: StyleProp<ViewStyle>;
};

/**
 * Width of the bubble as a multiple of the photo's.
 */
const BUBBLE = 1.403;

export function UserAvatar({ size = 40, uri, seed, style }: Props) {
  const circle = { width: size, height: size, borderRadius: size / 2 };
  // An empty uri counts as no photo, just like null.
  if (uri) {
    // Half of the extra width goes to each side, which centres the bubble: at size 40 it is 56.12
    // wide and starts 8.06 outside the box. The layout still counts 40.
    const overhang = ((BUBBLE - 1) / 2) * size;
    const bubble = {
      left: -overhang,
      top: -overhang,
      width: BUBBLE * size,
      height: BUBBLE * size,
    };
    return (
      <View style={[{ width: size, height: size }, styles.photoBox, style]}>
        <Image
          source={murnAssets.welcomeBubble}
          contentFit="contain"
          style={[styles.bubble, bubble]}
        />
        <View style={[styles.circle, circle, styles.overBubble]}>
          <Image source={{ uri }} contentFit="cover" style={StyleSheet.absoluteFill} />
        </View>
      </View>
    );
  }
  // The seeded picture is centred, as 0.08 + 0.84 + 0.08 makes the full size.
  return (
    <View style={[styles.circle, circle, style]}>
      <Image
        source={seed ? murnAssets.avatarPkBg : murnAssets.mAvatarBg}
        contentFit="cover"
        style={StyleSheet.absoluteFill}
      />
      {seed ? (
        <Image
          source={defaultAvatar(seed)}
          contentFit="contain"
          style={square(0.08 * size, 0.08 * size, 0.84 * size)}
        />
      ) : (
        <Image
          source={murnAssets.mAvatarMurn}
          contentFit="cover"
          style={square(0.069 * size, 0.125 * size, 0.75 * size)}
        />
      )}
    </View>
  );
}

const square = (left: number, top: number, edge: number) =>
  ({ position: 'absolute', left, top, width: edge, height: edge }) as const;

const styles = StyleSheet.create({
  // Keeps the photo from blending with what lies behind the bubble.
  photoBox: { isolation: 'isolate' },
  bubble: { position: 'absolute', transform: [{ rotate: '33.55deg' }] },
  circle: {
    overflow: 'hidden',
    backgroundColor: colors.slate300,
    outlineWidth: 1,
    outlineStyle: 'solid',
    outlineColor: 'rgba(15,23,43,0.12)',
  },
  overBubble: { mixBlendMode: 'hard-light' },
});
