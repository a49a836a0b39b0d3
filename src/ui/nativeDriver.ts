import { Platform } from 'react-native';

/** For `useNativeDriver`: browsers have no native driver and would warn on every animation. */
export const nativeDriver = Platform.OS !== 'web';
