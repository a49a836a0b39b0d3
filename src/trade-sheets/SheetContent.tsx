import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** The width that trade sheets were drawn at. */
export const SHEET_WIDTH = 359;

export const SheetContent = ({ children }: { children?: ReactNode }) => (
  <View style={styles.stack}>{children}</View>
);

const styles = StyleSheet.create({ stack: { width: '100%', gap: 32, alignItems: 'stretch' } });
