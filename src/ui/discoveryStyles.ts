import { StyleSheet } from 'react-native';
import { CARD_SURFACE, marketCardTheme } from './theme';

export { marketCardTheme };

export const discoveryStyles = StyleSheet.create({
  canvas: { flex: 1, backgroundColor: '#ffffff' },
  card: {
    backgroundColor: marketCardTheme.background,
    borderRadius: marketCardTheme.radius,
    ...CARD_SURFACE,
  },
});
