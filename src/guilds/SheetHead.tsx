/*
 * Heads a sheet with its title and a close button, leaving the closing itself to the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '../ui/IconButton';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';

export const SheetHead = ({ title, onClose }: { title: string; onClose: () => void }) => (
  <View style={styles.row}>
    <Text accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
    <IconButton
      icon={murnAssets.gcClose}
      iconSize={14}
      accessibilityLabel="Close"
      onPress={onClose}
      style={styles.close}
    />
  </View>
);

/**
 * The title takes all the width the button leaves, which keeps the button at the right edge and
 * makes a long title wrap instead of pushing it out.
 */
const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1, ...textStyles.pageTitle, color: colors.textHigh },
  close: { borderRadius: 16, backgroundColor: colors.neutral },
});
