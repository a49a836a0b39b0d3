import { Platform } from 'react-native';

/** Only iPhones take Apple Pay. */
export const takesApplePay = (): boolean => Platform.OS === 'ios';
