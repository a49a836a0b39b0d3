import { makeMutable } from 'react-native-reanimated';

/** How high the keyboard stands, frame by frame; 0 while it is away. */
export const keyboardMotion = makeMutable(0);
