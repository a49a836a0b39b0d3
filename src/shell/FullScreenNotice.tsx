/*
 * Draws a title, a text and one button in the middle of a plain screen, for a failed font load or
 * render. Colours and sizes are written out here and no font family is named, so the text needs
 * neither the theme nor a loaded font.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Pressable } from '../ui/Pressable';

type Props = {
  title: string;
  body: string;
  action: string;
  /**
   * What a screen reader says in place of action, so it can tell more: "Retry loading Murn" for a
   * button that shows "Retry".
   */
  actionLabel: string;
  onPress: () => void;
};

/** Drawn when the app's own fonts and screens can't be: it leans on nothing but the system. */
export function FullScreenNotice({ title, body, action, actionLabel, onPress }: Props) {
  return (
    <View style={styles.screen}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.body}>{body}</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={actionLabel}
        onPress={onPress}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Text style={styles.label}>{action}</Text>
      </Pressable>
    </View>
  );
}

const ink = '#17252A';

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    justifyContent: 'center',
    gap: 20,
    paddingHorizontal: 28,
    backgroundColor: '#FAFAFA',
  },
  title: { fontSize: 24, fontWeight: '600', color: ink },
  body: { fontSize: 17, lineHeight: 25, color: ink },
  button: {
    minHeight: 52,
    justifyContent: 'center',
    paddingHorizontal: 24,
    borderRadius: 16,
    backgroundColor: '#D9F0DF',
  },
  pressed: { opacity: 0.8 },
  label: { fontSize: 17, fontWeight: '600', color: ink, textAlign: 'center' },
});
