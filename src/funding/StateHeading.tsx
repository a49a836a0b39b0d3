/*
 * Shows a title with optional text, and with a tone it adds an orb above them and centres the
 * whole block. The title is a live region, so a change of state is announced politely.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Orb, type OrbTone } from '../ui/steps/Orb';
import { colors, textStyles } from '../ui/theme';
import { useReduceMotion } from '../ui/useReduceMotion';

type Props = {
  title: string;
  text?: string;
  /** How money on its way is doing; without it the page only asks for something. */
  tone?: OrbTone;
};

/**
 * Tones that stand for something still under way; other tones are drawn without animation.
 */
const MOVING: OrbTone[] = ['waiting', 'sending'];

export function StateHeading({ title, text, tone }: Props) {
  // Animation needs exactly false here, so any other value, such as one not yet known, keeps the
  // orb still.
  const reduceMotion = useReduceMotion();
  const centered = tone && styles.centered;
  return (
    <View style={[styles.texts, tone && styles.state]}>
      {tone ? (
        <View style={styles.orb}>
          <Orb key={tone} tone={tone} animate={MOVING.includes(tone) && reduceMotion === false} />
        </View>
      ) : null}
      <Text
        accessibilityRole="header"
        accessibilityLiveRegion="polite"
        style={[styles.title, centered]}
      >
        {title}
      </Text>
      {text ? <Text style={[styles.text, centered]}>{text}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  texts: { gap: 6 },
  state: { alignItems: 'center', paddingTop: 8 },
  orb: { marginBottom: 6 },
  title: { ...textStyles.title, color: colors.textHigh },
  text: { ...textStyles.body, color: colors.textMid },
  centered: { textAlign: 'center', maxWidth: 330 },
});
