import { StyleSheet } from 'react-native';
import { CARD_SURFACE, colors, fonts, textStyles } from '../../ui/theme';

/** Sizes that only the bonus has, and the list card on which most of it stands. */
export const bonusStyles = StyleSheet.create({
  heading: {
    ...textStyles.heading,
    fontFamily: fonts.bold,
    fontSize: 17,
    color: colors.textHigh,
  },
  cardTitle: {
    ...textStyles.title,
    fontFamily: fonts.bold,
    fontSize: 21,
    lineHeight: 26,
    color: colors.textHigh,
  },
  strong: { ...textStyles.bodyStrong, color: colors.textHigh },
  line: { ...textStyles.captionStrong, color: colors.slate600 },
  note: { ...textStyles.caption, color: colors.slate600 },
  card: { ...CARD_SURFACE, borderRadius: 20, backgroundColor: colors.white },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  art: { width: 44, height: 44 },
  fill: { flex: 1 },
});
