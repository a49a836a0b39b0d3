/*
 * Renders the step where the user picks a face: AvatarPicker frames either the chosen photo or the
 * drawn preset, and presses in it go back to the profile state, which then renders anew.
 */
import { StyleSheet, View } from 'react-native';
import { own } from '../lib/record';
import { AvatarPicker, PresetFace } from '../ui/AvatarPicker';
import { AVATAR_PRESETS } from '../ui/avatarPresets';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { StepNote, StepTitle } from './StepText';
import type { ProfileSteps } from './useProfileSteps';

type Props = { profile: ProfileSteps; note: string };

export function AvatarStep({ profile, note }: Props) {
  const { avatar, photo, face, pickPhoto, choose } = profile;
  // When the lookup yields nothing, the murn preset stands in, so PresetFace has art to draw
  // whatever avatar holds while there is no photo.
  const art = own(AVATAR_PRESETS, avatar) ?? AVATAR_PRESETS.murn;
  return (
    <>
      <StepTitle text="Lets give you a face" />
      <View style={styles.room} />
      <AvatarPicker
        preset={photo || avatar === 'photo' ? null : avatar}
        onPreset={(preset) => choose({ avatar: preset, photo: null })}
        onPhoto={() => void pickPhoto()}
      >
        {photo ? (
          <Image source={{ uri: photo.uri }} contentFit="cover" style={StyleSheet.absoluteFill} />
        ) : (
          <PresetFace ref={face} art={murnAssets[art]} />
        )}
      </AvatarPicker>
      {note ? <StepNote>{note}</StepNote> : null}
    </>
  );
}

const styles = StyleSheet.create({ room: { height: 28 } });
