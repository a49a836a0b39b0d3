/*
 * Covers the story with an editor for its caption: a text field in the middle and a row of looks
 * beneath it. Text and look are changed together in a local copy, and the field is drawn in the
 * chosen look as one types. The caller hears nothing until Done is pressed, which hands over the
 * whole caption.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { haptics } from '../../platform/haptics';
import { growingField } from '../../ui/growingField';
import { IconButton } from '../../ui/IconButton';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';
import { CAPTION_LOOKS, type Caption, captionLooks, LONGEST_CAPTION } from './captionLooks';

type Props = { caption: Caption; onDone: (caption: Caption) => void };

export function CaptionEditor({ caption: before, onDone }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  // Begins as a copy of the given caption and doesn't follow later changes of that prop. Closing
  // the editor without Done leaves the caller's caption as it was.
  const [caption, setCaption] = useState(before);
  // Trimmed only now, since trimming at each keystroke would swallow the space between two words
  // as it is typed. A caption of nothing but spaces comes back as an empty text, so the caller has
  // to expect one.
  const done = () => onDone({ ...caption, text: caption.text.trim() });
  // The field takes the height left between the bar and the looks. The row of looks lets taps
  // through while the keyboard is up, so changing the look doesn't first cost a tap to close it.
  // Letters ignore the system's font size here, as they do in `CaptionView`.
  return (
    <View accessibilityViewIsModal style={[styles.cover, { paddingTop: top }]}>
      <View style={styles.bar}>
        <IconButton
          icon={murnAssets.studioCheck}
          accessibilityLabel="Done"
          size={44}
          iconSize={24}
          onPress={done}
          style={styles.done}
        />
      </View>
      <View style={styles.middle}>
        <TextInput
          {...growingField.props}
          autoFocus
          multiline
          accessibilityLabel="Caption"
          allowFontScaling={false}
          maxLength={LONGEST_CAPTION}
          placeholder="Say something"
          placeholderTextColor={caption.look === 'Plain' ? colors.alphaWhite60 : colors.textLow}
          selectionColor={colors.blue400}
          value={caption.text}
          onChangeText={(text) => setCaption({ ...caption, text })}
          style={[captionLooks[caption.look], growingField.style, styles.field]}
        />
      </View>
      <ScrollView
        horizontal
        accessibilityRole="radiogroup"
        keyboardShouldPersistTaps="always"
        showsHorizontalScrollIndicator={false}
        style={styles.row}
        contentContainerStyle={styles.looks}
      >
        {CAPTION_LOOKS.map((look) => (
          <InteractionPressable
            key={look}
            accessibilityRole="radio"
            accessibilityLabel={look}
            accessibilityState={{ checked: look === caption.look }}
            onPress={() => {
              // Felt on every press, even on the look already chosen.
              haptics.selection();
              setCaption({ ...caption, look });
            }}
            style={[styles.look, look === caption.look && styles.chosen]}
          >
            <Text allowFontScaling={false} style={[captionLooks[look], styles.sample]}>
              Aa
            </Text>
          </InteractionPressable>
        ))}
      </ScrollView>
      <KeyboardRoom atRest={Math.max(bottom, 16)} />
    </View>
  );
}

/**
 * Each look has a transparent border of 2, so choosing one only colours it and nothing shifts.
 * `row` must not grow, or it would share the height meant for the field, while `looks` grows to
 * centre a short row. `sample` comes after the look's own style, and its size and line height win.
 */
const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, backgroundColor: colors.alphaDark60 },
  bar: { alignItems: 'flex-end', padding: 12 },
  done: { borderRadius: 22, backgroundColor: colors.alphaDark50 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24 },
  field: { minWidth: 200, maxWidth: '100%', outlineWidth: 0, outlineStyle: 'solid' },
  row: { flexGrow: 0 },
  looks: { flexGrow: 1, justifyContent: 'center', gap: 8, padding: 16 },
  look: { padding: 3, borderRadius: 18, borderWidth: 2, borderColor: 'transparent' },
  chosen: { borderColor: colors.white },
  sample: {
    ...textStyles.subheading,
    width: 48,
    height: 44,
    lineHeight: 28,
    paddingHorizontal: 0,
    borderRadius: 12,
  },
});
