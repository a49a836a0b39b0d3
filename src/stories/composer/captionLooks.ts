/*
 * Defines what a caption consists of and the text style for each look it can have.
 */
import { StyleSheet } from 'react-native';
import { colors, fonts, textStyles } from '../../ui/theme';

export type CaptionLook = 'Plain' | 'Paper' | 'Lime' | 'Ink' | 'Sky';
export type Caption = { text: string; look: CaptionLook };

export const LONGEST_CAPTION = 160;

const box = {
  paddingHorizontal: 14,
  paddingVertical: 8,
  borderRadius: 16,
  overflow: 'hidden',
  ...textStyles.title,
  fontFamily: fonts.semibold,
  textAlign: 'center',
} as const;

/**
 * Colours come after `...box`, so they win over any in the shared text style. `satisfies` makes a
 * look without a style a type error.
 */
export const captionLooks = StyleSheet.create({
  Plain: {
    ...box,
    color: colors.white,
    textShadowColor: colors.alphaDark60,
    textShadowRadius: 10,
    textShadowOffset: { width: 0, height: 1 },
  },
  Paper: { ...box, color: colors.textHigh, backgroundColor: colors.white },
  Lime: { ...box, color: colors.onBrand, backgroundColor: colors.brand },
  Ink: { ...box, color: colors.white, backgroundColor: colors.primary },
  Sky: { ...box, color: colors.embedBlueTitle, backgroundColor: colors.embedBlueBg },
} satisfies Record<CaptionLook, object>);

/**
 * The type doesn't check this list for completeness: a new look has to be added here by hand.
 */
export const CAPTION_LOOKS: readonly CaptionLook[] = ['Plain', 'Paper', 'Lime', 'Ink', 'Sky'];
