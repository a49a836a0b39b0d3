import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useSpokenAlert } from './AlertText';
import { PillButton } from './PillButton';
import { SupportMail } from './SupportMail';
import { colors, textStyles } from './theme';

type Props = {
  title: string;
  text?: string;
  action?: { label: string; spoken?: string; onPress: () => void };
  /** Stands in the middle of the page; otherwise it is a card among others. */
  fill?: boolean;
  /** Read out at once. */
  urgent?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** Says in a few words why nothing else stands here, and what can be done about it. */
export function Notice({ title, text, action, fill = false, urgent = false, style }: Props) {
  useSpokenAlert(urgent && [title, text].filter(Boolean).join('. '));
  return (
    <View style={[styles.notice, fill ? styles.page : styles.card, style]}>
      <Text accessibilityRole={urgent ? 'alert' : undefined} style={styles.title}>
        {title}
      </Text>
      {text ? <Text style={styles.text}>{text}</Text> : null}
      <SupportMail text={text ?? title} style={[styles.mail, !fill && styles.onCard]} />
      {action ? <PillButton {...action} dark style={styles.action} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { alignItems: 'center', justifyContent: 'center', padding: 24, gap: 4 },
  page: { flex: 1 },
  card: { minHeight: 132, borderRadius: 24, backgroundColor: colors.neutral },
  title: { ...textStyles.subheading, textAlign: 'center', color: colors.textHigh },
  text: { ...textStyles.bodySmall, textAlign: 'center', color: colors.textMid, maxWidth: 300 },
  action: { marginTop: 12 },
  mail: { alignSelf: 'center', marginTop: 6 },
  // The button's own fill is that of the card.
  onCard: { backgroundColor: colors.white },
});
