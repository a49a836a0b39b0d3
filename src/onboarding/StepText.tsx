/*
 * Supplies the picture, title and note that the steps are built from. The picture gives up its
 * place when the keyboard is open on a small screen, while the note keeps a minimum height.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AlertText } from '../ui/AlertText';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Spinner } from '../ui/Spinner';
import { colors, textStyles } from '../ui/theme';
import { useKeyboardHeight } from '../ui/useKeyboardHeight';

/**
 * The least height in points, after the keyboard is taken off, at which the picture is shown.
 */
const ROOM_FOR_MURN = 560;

/** Makes way for the field where the keyboard leaves little room. */
export function StepMurn({ size = 96 }: { size?: number }) {
  // On a window of 800 points, a keyboard of 300 leaves 500, so the picture goes; with the
  // keyboard closed all 800 count and it comes back.
  const room = useWindowDimensions().height - useKeyboardHeight();
  if (room < ROOM_FOR_MURN) return null;
  return (
    <Image
      source={murnAssets.murn}
      contentFit="contain"
      style={[styles.murn, { width: size, height: size }]}
    />
  );
}

export function StepTitle({ text }: { text: string }) {
  return (
    <Text accessibilityRole="header" style={styles.title}>
      {text}
    </Text>
  );
}

/**
 * While busy is set the spinner takes the place of the text, so a message that must be read needs
 * busy off.
 */
type NoteProps = { children: string; calm?: boolean; busy?: boolean };

/** Keeps its room while there is nothing to say, so that a note moves no field. */
export function StepNote({ children, calm = false, busy = false }: NoteProps) {
  return (
    <View style={styles.noteRoom}>
      {busy ? (
        <Spinner size={24} color={colors.textMid} />
      ) : (
        <AlertText text={children} style={[styles.note, calm && styles.calm]} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  murn: { marginBottom: 8, transform: [{ rotate: '-7.38deg' }] },
  title: {
    maxWidth: 280,
    ...textStyles.display,
    color: colors.textHigh,
    textAlign: 'center',
  },
  noteRoom: { minHeight: 52, paddingTop: 12, alignItems: 'center' },
  note: {
    maxWidth: 320,
    ...textStyles.bodySmallStrong,
    color: colors.redText,
    textAlign: 'center',
  },
  calm: { color: colors.textMid },
});
