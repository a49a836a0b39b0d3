/*
 * Draws the avatar and banner pickers of the guild form as dashed frames that can be pressed. A
 * field gets the picture's uri and reports a press through onPick; it neither keeps nor uploads a
 * picture itself. usePicture turns the uri into image props, and when it gives nothing a
 * placeholder fills the frame.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';
import { usePicture } from '../../ui/usePicture';
import { withHaptic } from '../../ui/withHaptic';
import { PfpBalloon } from '../PfpBalloon';

type Props = { uri: string | null; onPick: () => void };

/**
 * isNew matters only while there is no picture: a new guild then shows the placeholder icon, an
 * existing one the balloon.
 */
export function AvatarField({ uri, onPick, isNew }: Props & { isNew: boolean }) {
  const picture = usePicture(uri);
  return (
    <View style={styles.avatar}>
      <Text style={styles.label}>Avatar</Text>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Choose avatar"
        onPress={withHaptic(onPick)}
        style={[styles.target, styles.circle]}
      >
        {picture ? (
          <Image {...picture} contentFit="cover" style={styles.face} />
        ) : isNew ? (
          <Icon source={murnAssets.gcAvatarPlaceholder} size={68} />
        ) : (
          <PfpBalloon size={94} />
        )}
        <View style={styles.camera}>
          <Icon source={murnAssets.gcCamera} size={32} />
        </View>
      </InteractionPressable>
    </View>
  );
}

/**
 * The frame is 140 high and as wide as its parent. A 720x240 picture is three times as wide as
 * high, so with the cover fit it is cropped unless the frame is about 420 wide.
 */
export function BannerField({ uri, onPick }: Props) {
  const picture = usePicture(uri);
  return (
    <View style={styles.banner}>
      <View style={styles.head}>
        <Text style={styles.label}>Banner</Text>
        <Text style={styles.hint}>720x240 PNG, JPG, WEBP</Text>
      </View>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Choose banner"
        onPress={withHaptic(onPick)}
        style={[styles.target, styles.wide]}
      >
        {picture ? (
          <Image {...picture} contentFit="cover" style={StyleSheet.absoluteFill} />
        ) : (
          <Icon source={murnAssets.prPlusCircle} size={32} />
        )}
      </InteractionPressable>
    </View>
  );
}

/**
 * The circle doesn't clip, which lets the camera hang over its bottom edge, so the face needs a
 * radius of its own. The camera's left of 30.5 centres it: 96 less two borders of 1.5 leaves 93,
 * and (93 - 32) / 2 = 30.5.
 */
const styles = StyleSheet.create({
  avatar: { alignItems: 'center', gap: 8, marginBottom: 12 },
  label: { ...textStyles.captionStrong, color: colors.textMid },
  hint: { ...textStyles.caption, color: colors.textMid },
  target: {
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: colors.textLow,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.white,
  },
  circle: { width: 96, height: 96, borderRadius: 48 },
  face: { ...StyleSheet.absoluteFill, borderRadius: 48 },
  camera: { position: 'absolute', bottom: -16, left: 30.5 },
  banner: { gap: 6 },
  head: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 4 },
  wide: { alignSelf: 'stretch', height: 140, borderRadius: 20, overflow: 'hidden' },
});
