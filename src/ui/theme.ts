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
