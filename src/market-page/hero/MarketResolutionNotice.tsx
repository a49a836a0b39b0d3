/*
 * Shows a boxed heading with an explanation under it, both replaceable by the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, marketCardTheme, textStyles } from '../../ui/theme';

/**
 * Each text has its own default, so a caller that sets just the label still gets the description
 * about an awaited result. Pass both for any other state.
 */
type Props = { label?: string; description?: string };

/** Says why a market no longer trades, or does not trade now. */
export function MarketResolutionNotice({
  label = 'Awaiting result',
  description = 'Trading has ended. The outcome will appear once the result is confirmed.',
}: Props) {
  // The polite live region lets Android announce changed text once current speech has finished.
  return (
    <View accessibilityLiveRegion="polite" style={styles.box}>
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.description}>{description}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    alignSelf: 'stretch',
    padding: 16,
    gap: 4,
    borderRadius: 16,
    backgroundColor: colors.neutral,
  },
  label: {
    ...textStyles.subheading,
    color: marketCardTheme.textHigh,
  },
  description: {
    ...textStyles.caption,
    color: marketCardTheme.textMid,
  },
});
