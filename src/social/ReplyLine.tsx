/*
 * Draws a one-line note of what a comment answers, with a small bent arrow before it. The arrow
 * can also be used alone, in a colour of the caller's choice.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

export function ReplyArrow({ color = colors.textMid }: { color?: string }) {
  return (
    <View {...unspoken}>
      <Svg width={14} height={14} viewBox="0 0 14 14" fill="none">
        <Path
          d="M3 2V7A2 2 0 0 0 5 9H11M8.5 6.5L11 9L8.5 11.5"
          stroke={color}
          strokeWidth={1.6}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    </View>
  );
}

/** Names what a comment replies to. */
export function ReplyLine({ text }: { text: string }) {
  // Read out as one element with the whole text as its label, so a screen reader gets the full
  // line even when the display cuts it short.
  return (
    <View accessible accessibilityLabel={text} role="group" style={styles.row}>
      <ReplyArrow />
      <Text numberOfLines={1} style={styles.text}>
        {text}
      </Text>
    </View>
  );
}

/**
 * The text may shrink, so a long one is cut at the end of the row and does not run past it.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  text: {
    flexShrink: 1,
    ...textStyles.caption,
    color: colors.textMid,
  },
});
