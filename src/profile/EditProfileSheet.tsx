/*
 * Lays out the profile form: picture, name, username and bio, with Save in the footer. Values and
 * actions come from useEditProfile, and each field sends its own edit back through change. The
 * three text fields lock while a save is under way. The form holds no draft itself, so the rules
 * for what may be saved belong in the hook.
 */
import { StyleSheet, View } from 'react-native';
import type { OwnAccount } from '../people/ownAccount';
import { HANDLE_STATUS, isRefusedHandle } from '../session/useHandleAvailability';
import { AvatarPicker, PresetFace } from '../ui/AvatarPicker';
import { AVATAR_PRESETS } from '../ui/avatarPresets';
import { Cta } from '../ui/Cta';
import { growingField } from '../ui/growingField';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Sheet } from '../ui/Sheet';
import { TextField } from '../ui/TextField';
import { UserAvatar } from '../ui/UserAvatar';
import { usePicture } from '../ui/usePicture';
import { useEditProfile } from './useEditProfile';

/**
 * Size of the seeded avatar only; the photo and the chosen picture fill the picker instead.
 */
const FACE = 148;

type Props = { account: OwnAccount; onClose: () => void; onUnsaved: (text: string) => void };

export function EditProfileSheet({ account, onClose, onUnsaved }: Props) {
  const edit = useEditProfile(account, onClose, onUnsaved);
  // A picture of null means the preview shows the account's present face. Otherwise it holds
  // either a photo, drawn from its uri, or a preset, drawn as PresetFace. The preview tests null
  // first, because the "in" operator throws on null. The ref edit.face is attached only while a
  // preset is drawn.
  const { fields, change, availability, picture, saving } = edit;
  const { userId, profile } = account;
  // Looked at only while picture is null. Without a photo, the avatar seeded with the user id
  // takes its place.
  const photo = usePicture(profile.avatarUrl);
  return (
    <Sheet
      title="Edit profile"
      onClose={onClose}
      avoidKeyboard
      bodyStyle={styles.body}
      footerNote={edit.note}
      footer={
        <Cta
          label={saving ? 'Saving…' : 'Save'}
          loading={saving}
          disabled={!edit.canSave}
          onPress={() => void edit.save()}
        />
      }
    >
      <View style={styles.picture}>
        <AvatarPicker
          preset={picture && 'preset' in picture ? picture.preset : null}
          onPreset={edit.choosePreset}
          onPhoto={() => void edit.choosePhoto()}
        >
          {picture === null ? (
            photo ? (
              <Image {...photo} style={StyleSheet.absoluteFill} />
            ) : (
              <UserAvatar size={FACE} seed={userId} />
            )
          ) : 'photo' in picture ? (
            <Image source={{ uri: picture.photo.uri }} style={StyleSheet.absoluteFill} />
          ) : (
            <PresetFace ref={edit.face} art={murnAssets[AVATAR_PRESETS[picture.preset]]} />
          )}
        </AvatarPicker>
      </View>
      <TextField
        label="Name"
        value={fields.name}
        placeholder="How people know you"
        onChangeText={(name) => change({ name })}
        editable={!saving}
        maxLength={50}
        autoComplete="name"
      />
      <TextField
        label="Username"
        lead="@"
        value={fields.handle}
        onChangeText={(handle) => change({ handle })}
        editable={!saving}
        maxLength={20}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        // Under the field, the footer would hide it.
        hint={HANDLE_STATUS[availability]}
        wrong={isRefusedHandle(availability)}
      />
      <TextField
        label="Bio"
        value={fields.bio}
        placeholder="What you like to call"
        onChangeText={(bio) => change({ bio })}
        editable={!saving}
        maxLength={160}
        multiline
        {...growingField.props}
        style={growingField.style}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 16 },
  picture: { alignItems: 'center', marginBottom: 8 },
});
