import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

export const SECTION_GAP = 10;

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
  section: { gap: SECTION_GAP },
  title: { ...textStyles.heading, color: colors.textHigh },
});
