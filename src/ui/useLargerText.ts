import { useWindowDimensions } from 'react-native';

/** Whether somebody has set a larger text size than the usual one. */
export const useLargerText = () => useWindowDimensions().fontScale > 1;
