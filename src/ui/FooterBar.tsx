import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSpokenAlert } from './AlertText';
import { CARD_SURFACE, colors, textStyles } from './theme';

type Props = {
  children: ReactNode;
  /** What has to be read before a button is pressed again. */
  note?: string | null;
  tone?: 'mid' | 'error';
  /** What the note tells of is being tried again by itself. */
  retrying?: boolean;
  veiled?: boolean;
  /** Keeps touches from what lies beneath. */
  closed?: boolean;
  /** Right above the keyboard, where no room for the system's bar is needed. */
  snug?: boolean;
  onLayout?: (event: LayoutChangeEvent) => void;
};

/** A row of buttons over a sheet's lower end; what scrolls beneath it fades out. */
export function FooterBar({
  children,
  note,
  tone = 'mid',
  retrying,
  veiled = true,
  closed = false,
  snug = false,
  onLayout,
}: Props) {
  useSpokenAlert(note, retrying);
  const { bottom } = useSafeAreaInsets();
  const isError = tone === 'error';
  // Words between a note and its buttons would be read as part of it.
  const ground = note ? colors.bg : 'rgba(250,250,250,0.8)';
  return (
    <View
      onLayout={onLayout}
      style={[
        styles.bar,
        closed && styles.closed,
        { paddingBottom: snug ? 8 : Math.max(bottom, 20) + 36 },
      ]}
    >
      {veiled ? (
        <LinearGradient
          colors={['rgba(250,250,250,0)', ground, ground]}
          locations={[0, 0.176, 1]}
          style={styles.veil}
        />
      ) : null}
      {note ? (
        <View accessibilityRole="alert" style={[styles.note, isError && styles.error]}>
          <Text style={[styles.noteText, isError && styles.errorText]}>{note}</Text>
        </View>
      ) : null}
      <View style={styles.row}>{children}</View>
    </View>
  );
}

/** Ground under a button, so that no page shines through while it is dimmed. */
export const FooterSlot = ({
  share = true,
  children,
}: {
  share?: boolean;
  children: ReactNode;
}) => <View style={[styles.slot, share && styles.share]}>{children}</View>;

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    gap: 12,
    paddingTop: 24,
    paddingHorizontal: 16,
    pointerEvents: 'box-none',
  },
  closed: { pointerEvents: 'auto' },
  row: { flexDirection: 'row', gap: 8, pointerEvents: 'box-none' },
  slot: { borderRadius: 28, backgroundColor: colors.bg },
  share: { flex: 1 },
  veil: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  note: {
    ...CARD_SURFACE,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 20,
    backgroundColor: colors.white,
  },
  noteText: { ...textStyles.captionStrong, color: colors.textMid },
  error: { backgroundColor: '#fdecec' },
  errorText: { color: colors.red600 },
});
