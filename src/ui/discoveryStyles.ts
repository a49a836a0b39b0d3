import { StyleSheet } from 'react-native';
import { CARD_SURFACE, colors, marketCardTheme } from './theme';

export { marketCardTheme };

export const discoveryStyles = StyleSheet.create({
  canvas: { flex: 1, backgroundColor: colors.white },
  card: {
    backgroundColor: marketCardTheme.background,
    borderRadius: marketCardTheme.radius,
    ...CARD_SURFACE,
  },
});
