/*
 * Renders the username and referral steps of the profile. Both are controlled by the profile
 * state: typing and switching call its functions, and the new values come back as props. The
 * username field keeps two measured widths of its own, with which it shrinks a long name until it
 * fits its row. While a save runs, the inputs and the visibility switch are locked.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { HANDLE_STATUS, isRefusedHandle } from '../session/useHandleAvailability';
import { Pressable } from '../ui/Pressable';
import { Switch } from '../ui/Switch';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { CentredField, fieldText } from './CentredField';
import { StepMurn, StepNote, StepTitle } from './StepText';
import type { ProfileSteps } from './useProfileSteps';

type Props = { profile: ProfileSteps; note: string };

/**
 * Serves as the placeholder and as the text measured while the name is empty; the two must be the
 * same for the "@" to stand right before the placeholder.
 */
const SAMPLE = 'nightowl';
/**
 * One constant for the seen label and the label of the switch, so that they can't drift apart.
 */
const VISIBILITY = 'Show my trades on Community';

export function UsernameStep({ profile, note }: Props) {
  // A change is passed to choose as an object with just the field that changed.
  const { availability, isPublic, choose, saving } = profile;
  // The status line is a polite live region, so a screen reader can tell of a new availability
  // without cutting into other speech. Its text is looked up by the availability, and refused
  // names turn red.
  return (
    <>
      <StepMurn />
      <StepTitle text="What do we call you?" />
      <UsernameField profile={profile} />
      <Text
        accessibilityLiveRegion="polite"
        style={[styles.status, isRefusedHandle(availability) && styles.refused]}
      >
        {HANDLE_STATUS[availability]}
      </Text>
      <View style={styles.visibility}>
        <View style={styles.visibilityHead}>
          <Text {...unspoken} style={styles.visibilityLabel}>
            {VISIBILITY}
          </Text>
          <Switch
            label={VISIBILITY}
            value={isPublic}
            onChange={(next) => choose({ isPublic: next })}
            disabled={saving}
          />
        </View>
        <Text style={styles.caption}>
          {isPublic
            ? 'Anyone on Murn can find you, follow you, and see your profile, posts, comments, trades and leaderboard rank. You can turn this off in Settings.'
            : 'Only you see your posts and trades, and people can’t find or follow you. You can turn this on in Settings.'}
        </Text>
      </View>
      <StepNote>{note}</StepNote>
    </>
  );
}

/**
 * The field is as wide as its text, so that the "@" stands right before it; a name too long for the
 * row is written smaller.
 */
function UsernameField({ profile }: Pick<Props, 'profile'>) {
  const { username, choose, saving } = profile;
  const input = useRef<TextInput>(null);
  // Width of the row, and below it the width the name would take at full size. Both are 0 until
  // the first layout, so the first render uses the full size.
  const [room, setRoom] = useState(0);
  const [wanted, setWanted] = useState(0);
  const shown = username || SAMPLE;
  // Shrinks by the ratio of the two widths, rounded down. If the full size were 30, a room of 300
  // and a wanted width of 400 would give 22.5, so 22. The check on room keeps the size from
  // becoming 0 before the row is measured.
  const text = [
    fieldText,
    room > 0 && wanted > room && { fontSize: Math.floor((fieldText.fontSize * room) / wanted) },
  ];
  // The ruler is drawn at full size whatever the shrunken size is; measuring the shrunken text
  // instead would make it fit, grow back and shrink again. In the visible row, a hidden copy of
  // the name gives the box its width and the input lies over it in the same style. The hidden "@"
  // at the end balances the one in front, so the name itself stays centred. A press anywhere in
  // the row focuses the input.
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      onPress={() => input.current?.focus()}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
      style={styles.usernameRow}
    >
      <View {...unspoken} style={styles.ruler}>
        <Text
          onLayout={({ nativeEvent }) => setWanted(nativeEvent.layout.width)}
          style={[fieldText, styles.ruled]}
        >
          @{shown}@
        </Text>
      </View>
      <View style={styles.username}>
        <Text {...unspoken} style={[text, styles.at]}>
          @
        </Text>
        <View style={styles.usernameBox}>
          <Text {...unspoken} numberOfLines={1} style={[text, styles.hidden]}>
            {shown}
          </Text>
          <TextInput
            ref={input}
            autoFocus
            accessibilityLabel="Username"
            value={username}
            onChangeText={(text) => choose({ username: text })}
            placeholder={SAMPLE}
            placeholderTextColor={colors.textLow}
            selectionColor={colors.blue500}
            editable={!saving}
            maxLength={20}
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="off"
            style={[text, styles.usernameInput]}
          />
        </View>
        <Text {...unspoken} style={[text, styles.hidden]}>
          @
        </Text>
      </View>
    </Pressable>
  );
}

/**
 * An opened invite keeps the field from taking the focus. This counts on mount, as autoFocus does
 * nothing afterwards.
 */
export function ReferralStep({ profile, note }: Props) {
  return (
    <>
      <StepMurn />
      <StepTitle text="Do you have a referral code?" />
      <CentredField
        autoFocus={!profile.inviteOpened}
        accessibilityLabel="Referral code"
        value={profile.referral}
        placeholder="Referral code"
        onChangeText={profile.changeReferral}
        editable={!profile.saving}
        maxLength={12}
        autoCapitalize="characters"
        autoCorrect={false}
        autoComplete="off"
      />
      <StepNote>{note}</StepNote>
    </>
  );
}

/**
 * The paddings belong together. The box and the input both use 3 at the sides, so typed letters
 * lie on the hidden copy. The ruler uses 4 a side, 8 in all against the 6 of the box, so the
 * measured width leaves 2 to spare.
 */
const styles = StyleSheet.create({
  usernameRow: { alignSelf: 'stretch' },
  // Wide enough for any name, so that its text is measured whole.
  ruler: {
    position: 'absolute',
    width: 1000,
    alignItems: 'flex-start',
    opacity: 0,
    pointerEvents: 'none',
  },
  ruled: { paddingHorizontal: 4 },
  username: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 56,
    marginTop: 20,
  },
  at: { color: colors.textLow },
  hidden: { opacity: 0 },
  // Room for the caret behind the last letter.
  usernameBox: { flexShrink: 1, paddingHorizontal: 3 },
  usernameInput: {
    ...StyleSheet.absoluteFill,
    paddingVertical: 0,
    paddingHorizontal: 3,
    outlineWidth: 0,
    outlineStyle: 'solid',
    outlineColor: 'transparent',
  },
  status: {
    ...textStyles.bodySmallStrong,
    color: colors.textMid,
    textAlign: 'center',
  },
  refused: { color: colors.redText },
  visibility: {
    alignSelf: 'stretch',
    marginTop: 28,
    padding: 16,
    gap: 6,
    borderRadius: 20,
    backgroundColor: colors.white,
    ...CARD_SURFACE,
  },
  visibilityHead: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  visibilityLabel: {
    flexShrink: 1,
    ...textStyles.bodyStrong,
    color: colors.textHigh,
  },
  caption: { ...textStyles.caption, color: colors.textMid },
});
