import { Platform, type TextStyle, type ViewStyle } from 'react-native';

/** The palette. Components name colours only by these keys. */
export const colors = {
  bg: '#fafafa',
  primary: '#030712',
  navy: '#1c283c',
  textHigh: '#1d293d',
  textMid: '#62748e',
  textLow: '#90a1b9',
  disabled: '#edeeef',
  onDisabled: '#b8bbc6',
  success: '#29bc50',
  greenText: '#00a63e',
  greenDark: '#008523',
  green: '#339a64',
  red400: '#ff6467',
  redText: '#f1393c',
  brand: '#caf800',
  onBrand: '#082416',
  slate200: '#e2e8f0',
  slate300: '#cad5e2',
  slate600: '#45556c',
  indigo500: '#615fff',
  skyTop: '#7ab1e8',
  borderLow: 'rgba(10,10,10,0.07)',
  borderMid: 'rgba(10,10,10,0.1)',
  neutral: '#f3f4f6',
  neutralTapped: '#e5e7eb',
  red600: '#e7000b',
  green700: '#008236',
  onSuccess: '#198235',
  blue500: '#2b7fff',
  blue400: '#51a2ff',
  outcomePurple: '#b5179e',
  sky100: '#dff2fe',
  sky700: '#0069a8',
  alphaDark50: 'rgba(10,10,10,0.5)',
  alphaDark60: 'rgba(10,10,10,0.6)',
  alphaDark7: 'rgba(10,10,10,0.07)',
  buyNoBg: 'rgba(231,0,11,0.1)',
  buyYesBg: 'rgba(0,239,89,0.1)',
  neonGreen100: '#dffb67',
  neonGreen700: '#375800',
  skyHeroTop: '#9ac2e6',
  skyHeroBottom: '#dfe6ec',
  embedBlueBg: '#daf1fd',
  embedBlueBorder: '#cfeefd',
  embedBlueTitle: '#004161',
  embedBlueMeta: '#277ba5',
  embedBlueTag: '#caecfd',
  embedBarYes: '#759eb3',
  embedBarNo: '#1c3b4b',
  white: '#ffffff',
  black: '#000000',
  alphaWhite38: 'rgba(255,255,255,0.38)',
  alphaWhite50: 'rgba(255,255,255,0.5)',
  alphaWhite55: 'rgba(255,255,255,0.55)',
  alphaWhite60: 'rgba(255,255,255,0.6)',
  alphaWhite70: 'rgba(255,255,255,0.7)',
  alphaWhite83: 'rgba(255,255,255,0.83)',
  alphaWhite90: 'rgba(255,255,255,0.9)',
  alphaPrimary90: 'rgba(3,7,18,0.9)',
  scrimLow: 'rgba(17,17,17,0.2)',
  scrimHigh: 'rgba(17,17,17,0.32)',
  neutralLow: '#f4f5f5',
  green100: '#dcfce7',
  red100: '#ffe2e2',
  red500: '#fb2c36',
  roundUp: '#168754',
  roundDown: '#e54b57',
  mintTile: '#e5f4ed',
  skyTile: '#d9ebfb',
};

/** Be Vietnam Pro by role; the weight is part of the family, so never set `fontWeight` beside it. */
export const fonts = {
  regular: 'BeVietnamPro_400Regular',
  medium: 'BeVietnamPro_500Medium',
  semibold: 'BeVietnamPro_600SemiBold',
  bold: 'BeVietnamPro_700Bold',
  heading: 'BeVietnamPro_500Medium',
  headingBold: 'BeVietnamPro_700Bold',
} satisfies Record<string, TextStyle['fontFamily']>;

/** Every text starts from one of these; a heavier or lighter one names its `fontFamily` beside it. */
export const textStyles = {
  /** The one large figure or heading of a sheet. */
  hero: { fontFamily: fonts.headingBold, fontSize: 32, lineHeight: 40, letterSpacing: -0.64 },
  display: { fontFamily: fonts.bold, fontSize: 28, lineHeight: 34, letterSpacing: -0.56 },
  pageTitle: { fontFamily: fonts.headingBold, fontSize: 24, lineHeight: 34, letterSpacing: -0.5 },
  title: { fontFamily: fonts.heading, fontSize: 24, lineHeight: 30, letterSpacing: -0.24 },
  heading: { fontFamily: fonts.heading, fontSize: 18, lineHeight: 24 },
  subheading: { fontFamily: fonts.medium, fontSize: 16, lineHeight: 22 },
  body: { fontFamily: fonts.regular, fontSize: 15, lineHeight: 23 },
  bodyStrong: { fontFamily: fonts.semibold, fontSize: 15, lineHeight: 22, letterSpacing: -0.15 },
  bodySmall: { fontFamily: fonts.regular, fontSize: 14, lineHeight: 20 },
  bodySmallStrong: { fontFamily: fonts.medium, fontSize: 14, lineHeight: 20 },
  /** Tabs and the headings of controls. */
  label: { fontFamily: fonts.medium, fontSize: 15, lineHeight: 20, letterSpacing: -0.3 },
  /** Pills and small buttons. */
  button: { fontFamily: fonts.medium, fontSize: 14, lineHeight: 22, letterSpacing: -0.28 },
  caption: { fontFamily: fonts.regular, fontSize: 13, lineHeight: 18 },
  captionStrong: { fontFamily: fonts.medium, fontSize: 13, lineHeight: 18 },
  footnote: { fontFamily: fonts.regular, fontSize: 12, lineHeight: 18 },
  tiny: { fontFamily: fonts.regular, fontSize: 11, lineHeight: 16 },
  /** Badges and ranks. */
  badge: { fontFamily: fonts.medium, fontSize: 11, lineHeight: 16, letterSpacing: -0.22 },
  /** Chips, and notes inside charts. */
  micro: { fontFamily: fonts.medium, fontSize: 10, lineHeight: 14, letterSpacing: -0.2 },
} satisfies Record<string, TextStyle>;

/** How much larger the system may make texts that must share one line: top bars, rows of tabs. */
export const ONE_LINE_GROWTH = 1.3;

export const CARD_BORDER: ViewStyle = { borderWidth: 1, borderColor: 'rgba(29,41,61,0.10)' };

export const CONTROL_BORDER: ViewStyle = { borderWidth: 2, borderColor: '#b8c7d9' };

export const CARD_BOX_SHADOW =
  '1px 2px 3px -0.5px rgba(27,27,27,0.09), 2px 4px 8px -1px rgba(29,41,61,0.10)';

/** Android draws layered box shadows from API level 28 on; older systems get one soft shadow. */
const drawsBoxShadow = Number(Platform.Version) >= 28;

export const CARD_SHADOW: ViewStyle = {
  shadowColor: '#1d293d',
  shadowOpacity: 0.1,
  shadowRadius: 4,
  shadowOffset: { width: 2, height: 4 },
  elevation: 2,
  ...(drawsBoxShadow ? { boxShadow: CARD_BOX_SHADOW, shadowOpacity: 0, elevation: 0 } : null),
};

/** The standard white-card surface: hairline border and card shadow. */
export const CARD_SURFACE: ViewStyle = { ...CARD_BORDER, ...CARD_SHADOW };

export const marketCardTheme = {
  radius: 28,
  background: '#ffffff',
  textHigh: '#1f2937',
  textMid: '#6b7280',
};

/** Width of the frame that absolutely placed artwork was drawn in; scale by window width over this. */
export const DESIGN_WIDTH = 391;
