/*
 * Gathers the canvas, card and sky subtitle styles, built from the theme, and re-exports
 * `marketCardTheme` beside them.
 */
import { StyleSheet } from 'react-native';
import { CARD_SURFACE, colors, marketCardTheme, textStyles } from './theme';

export { marketCardTheme };

/**
 * `CARD_SURFACE` is spread last in the card, so its entries win over the background and radius
 * above it.
 */
export const discoveryStyles = StyleSheet.create({
  canvas: { flex: 1, backgroundColor: colors.white },
  card: {
    backgroundColor: marketCardTheme.background,
    borderRadius: marketCardTheme.radius,
    ...CARD_SURFACE,
  },
  /** What a page shows, at the lower edge of its sky. */
  skySubtitle: {
    ...textStyles.subheading,
    marginTop: 'auto',
    paddingHorizontal: 16,
    paddingTop: 16,
    paddingBottom: 12,
    color: colors.textHigh,
  },
});
