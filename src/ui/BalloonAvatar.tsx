import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Picture } from './Icon';
import { Image } from './Image';
import { murnAssets } from './murnAssets';
import { colors } from './theme';
import { usePicture } from './usePicture';

export const avatarCircle = {
  overflow: 'hidden',
  backgroundColor: colors.slate300,
  outlineWidth: 1,
  outlineStyle: 'solid',
  outlineColor: 'rgba(15,23,43,0.12)',
} as const;

type OnBalloonProps = {
  size: number;
  balloon?: Picture;
  /** Width of the balloon over that of what stands on it. */
  ratio?: number;
  /** The balloon stays behind the circle. */
  plain?: boolean;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
};

/** A circle set on a tilted balloon, which shines through it. */
export function OnBalloon({
  size,
  balloon = murnAssets.welcomeBubble,
  ratio = 1.403,
  plain = false,
  children,
  style,
}: OnBalloonProps) {
  const edge = ratio * size;
  const inset = (size - edge) / 2;
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View style={[styles.box, { width: size, height: size }, style]}>
      <Image
        source={balloon}
        contentFit="contain"
        style={[styles.balloon, { left: inset, top: inset, width: edge, height: edge }]}
      />
      {plain ? null : <View style={[styles.grey, circle]} />}
      <View style={[avatarCircle, circle, !plain && styles.blended]}>{children}</View>
    </View>
  );
}

type Props = {
  size?: number;
  art?: Picture;
  photo?: Picture;
  photoUri?: string | null;
  style?: StyleProp<ViewStyle>;
};

export function BalloonAvatar({
  size = 48,
  art = murnAssets.avatarPkMurn,
  photo,
  photoUri,
  style,
}: Props) {
  const shown = usePicture(photoUri) ?? (photo && { source: photo });
  return (
    <OnBalloon size={size} style={style}>
      <Image
        {...(shown ?? { source: murnAssets.avatarPkBg })}
        contentFit="cover"
        style={styles.fill}
      />
      {shown ? null : <Image source={art} contentFit="contain" style={styles.fill} />}
    </OnBalloon>
  );
}

const styles = StyleSheet.create({
  // Keeps the circle from blending with what lies behind the balloon.
  box: { isolation: 'isolate' },
  balloon: { position: 'absolute', transform: [{ rotate: '33.55deg' }] },
  // Over a middle grey the blend leaves a photo its own colours.
  grey: { position: 'absolute', backgroundColor: 'rgba(128,128,128,0.6)' },
  blended: { mixBlendMode: 'hard-light' },
  fill: StyleSheet.absoluteFill,
});
