import { AccessibilityInfo } from 'react-native';

/** Says something to people who use a screen reader. */
export const announce = (text: string): void => AccessibilityInfo.announceForAccessibility(text);

/** The role "alert" alone is never said on a phone. */
export const speakAlert = announce;
