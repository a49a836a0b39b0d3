/*
 * Lets someone pick an avatar, either by asking for a photo through the large round button or by
 * taking one of the preset faces, which form a radio group. The caller holds the choice: `preset`
 * says which face is ringed, and presses only report back through `onPhoto` and `onPreset`.
 * `PresetFace` draws a single face as art over a shared background, and can also be used apart
 * from the picker.
 */
import type { ReactNode, Ref } from 'react';
import { Image as PlainImage, StyleSheet, Text, View } from 'react-native';
import { AVATAR_PRESETS, type PresetAvatar } from './avatarPresets';
import { Image } from './Image';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors, textStyles } from './theme';
import { withHaptic } from './withHaptic';

/**
 * A preset added to the table shows up here by itself, in the table's order. The cast is needed
 * because `Object.keys` is typed as `string[]`. Each key is also what a screen reader says for its
 * face.
 */
const KEYS = Object.keys(AVATAR_PRESETS) as PresetAvatar[];

type Props = {
  /** The picture that stands now. */
  children: ReactNode;
  /**
   * Null checks no radio and draws no ring.
   */
  preset: PresetAvatar | null;
  onPreset: (preset: PresetAvatar) => void;
  onPhoto: () => void;
};

/** A photo of one's own, or one of the built-in faces. */
export function AvatarPicker({ children, preset, onPreset, onPhoto }: Props) {
  return (
    <>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Choose a photo"
        onPress={withHaptic(onPhoto)}
        style={styles.face}
      >
        <View style={styles.faceRound}>{children}</View>
        <Image source={murnAssets.iconPlusCircle} contentFit="contain" style={styles.plus} />
      </InteractionPressable>
      <Text style={styles.or}>Or choose a Murn avatar</Text>
      <View accessibilityRole="radiogroup" style={styles.presets}>
        {KEYS.map((key) => (
          <InteractionPressable
            key={key}
            accessibilityRole="radio"
            accessibilityLabel={key}
            accessibilityState={{ checked: preset === key }}
            onPress={withHaptic(() => onPreset(key))}
            style={[styles.preset, preset === key && styles.chosen]}
          >
            <View style={styles.presetRound}>
              <PresetFace art={murnAssets[AVATAR_PRESETS[key]]} />
            </View>
          </InteractionPressable>
        ))}
      </View>
    </>
  );
}

/**
 * `ref` lands on the outer view, which `collapsable={false}` keeps as a real native view;
 * otherwise Android could flatten it away and leave nothing to capture.
 */
type FaceProps = { art: number; ref?: Ref<View> };

/** Drawn with React Native's own pictures, so that it can be made into one. */
export const PresetFace = ({ art, ref }: FaceProps) => (
  <View ref={ref} collapsable={false} style={styles.fill}>
    <PlainImage source={murnAssets.avatarPkBg} style={[styles.fill, styles.whole]} />
    <PlainImage source={art} resizeMode="contain" style={styles.art} />
  </View>
);

/**
 * A preset is 64 wide, and 3 of border plus 3 of padding on each side leave 52 for the face. The
 * border is transparent until chosen, so choosing shifts nothing. Four presets and their gaps take
 * 4 × 64 + 3 × 10 = 286, which just fits in 287, so a row holds four.
 */
const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  whole: { width: '100%', height: '100%' },
  art: { position: 'absolute', left: '12%', top: '12%', width: '76%', height: '76%' },
  face: { width: 148, height: 148 },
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
