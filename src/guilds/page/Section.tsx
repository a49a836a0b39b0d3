/*
 * Puts a title above whatever it is given, marked as a header for screen readers, so that the
 * guild's sections share one heading style and spacing.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

type Props = { title: string; children: ReactNode };

export const Section = ({ title, children }: Props) => (
  <View style={styles.section}>
    <Text accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
    {children}
  </View>
);

const styles = StyleSheet.create({
  section: { gap: 10 },
  title: { ...textStyles.heading, color: colors.textHigh },
});
