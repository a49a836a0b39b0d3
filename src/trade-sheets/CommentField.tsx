/*
 * Offers a button that unfolds into a multiline comment editor, and folds it again by the icon in
 * its header. The text is the caller's, while whether the editor was opened by hand is kept here.
 * Either one is enough to show it, so a comment that is already there appears without a press.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { haptics } from '../platform/haptics';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { MotionCollapse } from '../ui/MotionCollapse';
import { murnAssets } from '../ui/murnAssets';
import { CONTROL_BORDER, colors, textStyles } from '../ui/theme';

type Props = { value: string; onChange: (text: string) => void; placeholder?: string };

/**
 * Counted in UTF-16 units, as slice does, so many emoji take two or more. A longer paste is cut
 * before the caller gets it; a longer value from the caller is shown as it is.
 */
const MAX_LENGTH = 500;

/** Text keeps the editor open, so that a note is never hidden from the one who wrote it. */
export function CommentField({
  value,
  onChange,
  placeholder = 'Why this trade? Your note shows on your position.',
}: Props) {
  const [open, setOpen] = useState(false);
  // With text in it the editor stays shown whatever open says; an empty one follows open. The add
  // button is the exact opposite, so the two are not offered together.
  const shown = open || value !== '';
  // Shared by the add button and the icon in the header. It flips open, not shown, so with text
  // present a press changes the state but hides nothing.
  const toggle = () => {
    haptics.tap();
    setOpen(!open);
  };

  return (
    <View>
      {shown ? null : (
        <InteractionPressable
          accessibilityRole="button"
          accessibilityState={{ expanded: false }}
          onPress={toggle}
          style={styles.add}
        >
          <Text style={styles.addLabel}>Add comment</Text>
        </InteractionPressable>
      )}
      <MotionCollapse open={shown}>
        <View style={styles.editor}>
          <View style={styles.header}>
            <Text style={styles.heading}>Comment</Text>
            <InteractionPressable
              accessibilityRole="button"
              accessibilityLabel="Toggle comment"
              accessibilityState={{ expanded: shown }}
              hitSlop={13}
              onPress={toggle}
            >
              <Icon source={murnAssets.trCommentCollapse} size={18} />
            </InteractionPressable>
          </View>
          <TextInput
            multiline
            accessibilityLabel="Comment"
            value={value}
            onChangeText={(text) => onChange(text.slice(0, MAX_LENGTH))}
            placeholder={placeholder}
            placeholderTextColor={colors.textLow}
            style={styles.input}
          />
        </View>
      </MotionCollapse>
    </View>
  );
}

const styles = StyleSheet.create({
  add: {
    minHeight: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  addLabel: { ...textStyles.button, color: colors.textHigh },
  editor: { gap: 8 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  heading: { ...textStyles.label, color: colors.textHigh },
  input: {
    ...CONTROL_BORDER,
    ...textStyles.body,
    minHeight: 112,
    padding: 12,
    borderRadius: 20,
    textAlignVertical: 'top',
    color: colors.textHigh,
    backgroundColor: colors.white,
  },
});
