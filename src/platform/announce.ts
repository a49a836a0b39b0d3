import { AccessibilityInfo } from 'react-native';

/** Says something to people who use a screen reader. */
export const announce = (text: string): void => AccessibilityInfo.announceForAccessibility(text);
