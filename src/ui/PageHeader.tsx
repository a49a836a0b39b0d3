/*
 * Lays out the bar at the top of a page: back button and title at the left, the caller's actions
 * at the right. Each part is drawn only if it is given, and the row keeps its minimum height
 * without them. The left group takes the free width, which pushes the actions to the end and has a
 * long title cut to one line.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackButton } from './BackButton';
import { colors, ONE_LINE_GROWTH, textStyles } from './theme';

export type PageHeaderProps = {
  title?: string;
  onBack?: () => void;
  /** Actions at the right end. */
  right?: ReactNode;
  /**
   * Leaves out the fill only; the inset and the row stay as they are.
   */
  transparent?: boolean;
  titleStyle?: StyleProp<TextStyle>;
};

export function PageHeader({
  title,
  onBack,
  right,
  transparent = false,
  titleStyle,
}: PageHeaderProps) {
  // Applied as padding inside the filled view, so that the background reaches up behind the status
  // bar.
  const { top } = useSafeAreaInsets();
  return (
    <View style={[{ paddingTop: top }, !transparent && styles.filled]}>
      <View style={styles.row}>
        <View style={styles.leading}>
          {onBack ? <BackButton onPress={onBack} hitSlop={12} /> : null}
          {title ? (
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={ONE_LINE_GROWTH}
              accessibilityRole="header"
              style={[styles.title, titleStyle]}
            >
              {title}
            </Text>
          ) : null}
        </View>
        {right ? <View style={styles.actions}>{right}</View> : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  filled: { backgroundColor: colors.bg },
  row: {
    minHeight: 44,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  leading: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
  actions: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: {
    flexShrink: 1,
    ...textStyles.pageTitle,
    color: colors.textHigh,
  },
});
