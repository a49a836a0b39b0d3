/*
 * Draws a person's picture in a circle, from the best source at hand. A photo from `usePicture`
 * comes first, then a picture picked by `seed`, and last the fixed default art over its own
 * background.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { avatarCircle, OnBalloon } from './BalloonAvatar';
import { defaultAvatar } from './defaultAvatar';
import { Image } from './Image';
import { murnAssets } from './murnAssets';
import { usePicture } from './usePicture';

type Props = {
  size?: number;
  /** Address of the person's photo. */
  uri?: string | null;
  /** Chooses the picture of a person without a photo; the product's own when left out. */
  seed?: string | null;
  style?: StyleProp<ViewStyle>;
};

export function UserAvatar({ size = 40, uri, seed, style }: Props) {
  const photo = usePicture(uri);
  if (photo) {
    return (
      <OnBalloon size={size} style={style}>
        <Image {...photo} contentFit="cover" style={StyleSheet.absoluteFill} />
      </OnBalloon>
    );
  }
  // The art is placed by fractions of `size`, so it scales with the circle. At size 40 the seeded
  // picture starts 3.2 points in and is 33.6 wide, which leaves 3.2 on the far side too.
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View style={[avatarCircle, circle, style]}>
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

/**
 * Defined below its use, which works because it is called during rendering, after the module has
 * loaded. `as const` keeps `position` a literal type that styles accept.
 */
const square = (left: number, top: number, edge: number) =>
  ({ position: 'absolute', left, top, width: edge, height: edge }) as const;
