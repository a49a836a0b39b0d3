/*
 * Draws a coloured box with an optional title, a text and whatever `SupportMail` makes of that
 * text. The tone sets the colours and, unless `urgent` is given, also decides whether the words
 * are spoken: of the three, only `problem` is.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSpokenAlert } from './AlertText';
import { SupportMail } from './SupportMail';
import { colors, textStyles } from './theme';

type Tone = 'plain' | 'warning' | 'problem';

type Props = {
  title?: string;
  text: string;
  tone: Tone;
  /** Read out at once. */
  urgent?: boolean;
};

const LOOKS: Record<Tone, { fill: string; ink: string }> = {
  plain: { fill: colors.neutral, ink: colors.textHigh },
  warning: { fill: '#fff2d8', ink: '#7a4a00' },
  problem: { fill: '#ffeaed', ink: '#b42326' },
};

/** A few words that must not be overlooked. */
export function Callout({ title, text, tone, urgent = tone === 'problem' }: Props) {
  // A hook can't be called conditionally, so a callout that isn't urgent passes false and stays
  // silent. “Failed” and “Try again” are spoken as “Failed. Try again”; `filter` drops a missing
  // title together with its full stop.
  useSpokenAlert(urgent && [title, text].filter(Boolean).join('. '));
  const { fill, ink } = LOOKS[tone];
  return (
    <View
      accessibilityRole={urgent ? 'alert' : undefined}
      style={[styles.box, { backgroundColor: fill }]}
    >
      {title ? <Text style={[styles.title, { color: ink }]}>{title}</Text> : null}
      <Text style={[styles.text, { color: ink }]}>{text}</Text>
      <SupportMail text={text} style={styles.mail} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    alignSelf: 'stretch',
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 18,
    gap: 2,
  },
  title: { ...textStyles.bodySmallStrong },
  text: { ...textStyles.bodySmall },
  mail: { marginTop: 6 },
});
