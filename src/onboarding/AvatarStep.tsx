import { StyleSheet, Text, View } from 'react-native';
import { own } from '../lib/record';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { PRESET_AVATARS, type PresetAvatar } from './presetAvatars';
import { StepTitle } from './StepText';
import type { ProfileSteps } from './useProfileSteps';

const KEYS = Object.keys(PRESET_AVATARS) as PresetAvatar[];

export function AvatarStep({ profile }: { profile: ProfileSteps }) {
  const { avatar, photo, pickPhoto, choose } = profile;
  return (
    <>
      <StepTitle text="Lets give you a face" />
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Choose a photo"
        onPress={withHaptic(() => void pickPhoto())}
        style={styles.face}
      >
        <View style={styles.faceRound}>
          {photo ? (
            <Image source={{ uri: photo.uri }} contentFit="cover" style={styles.fill} />
          ) : (
            <PresetFace avatar={avatar} />
          )}
        </View>
        <Image source={murnAssets.iconPlusCircle} contentFit="contain" style={styles.plus} />
      </InteractionPressable>
      <Text style={styles.or}>Or choose a Murn avatar</Text>
      <View accessibilityRole="radiogroup" style={styles.presets}>
        {KEYS.map((key) => (
          <InteractionPressable
            key={key}
            accessibilityRole="radio"
            accessibilityLabel={key}
            accessibilityState={{ checked: !photo && avatar === key }}
            onPress={withHaptic(() => choose({ avatar: key, photo: null }))}
            style={[styles.preset, !photo && avatar === key && styles.chosen]}
          >
            <View style={styles.presetRound}>
              <PresetFace avatar={key} />
            </View>
          </InteractionPressable>
        ))}
      </View>
    </>
  );
}

function PresetFace({ avatar }: { avatar: string }) {
  const art = own(PRESET_AVATARS, avatar) ?? PRESET_AVATARS.murn;
  return (
    <>
      <Image source={murnAssets.avatarPkBg} contentFit="cover" style={styles.fill} />
      <Image source={murnAssets[art]} contentFit="contain" style={styles.art} />
    </>
  );
}

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  art: { position: 'absolute', left: '12%', top: '12%', width: '76%', height: '76%' },
  face: { width: 148, height: 148, marginTop: 28 },
  faceRound: { flex: 1, borderRadius: 74, overflow: 'hidden', backgroundColor: colors.sky100 },
  plus: { position: 'absolute', top: 2, right: 2, width: 36, height: 36 },
  or: {
    marginTop: 32,
    marginBottom: 16,
    ...textStyles.bodySmallStrong,
    color: colors.textMid,
  },
  presets: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    maxWidth: 287,
    gap: 10,
  },
  preset: {
    width: 64,
    height: 64,
    padding: 3,
    borderRadius: 32,
    borderWidth: 3,
    borderColor: 'transparent',
  },
  chosen: { borderColor: colors.brand },
  presetRound: { flex: 1, borderRadius: 32, overflow: 'hidden' },
});
