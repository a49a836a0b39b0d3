/*
 * Stacks the guild screens: pages slide in from the right, while create, edit and join are
 * transparent modals without an animation of their own.
 */
import { Stack } from 'expo-router';
import { coveredByNext } from '../ui/Overlay';

/** Their sheets are drawn over the screen that opened them. */
const overlay = {
  presentation: 'transparentModal',
  animation: 'none',
  contentStyle: { backgroundColor: 'transparent' },
} as const;

/**
 * The screen-wide options apply first; `overlay` replaces the slide for the three sheets.
 */
export const GuildsLayout = () => (
  <Stack
    screenOptions={{ headerShown: false, animation: 'slide_from_right' }}
    screenLayout={coveredByNext}
  >
    <Stack.Screen name="index" />
    <Stack.Screen name="[id]" />
    <Stack.Screen name="lobby" />
    <Stack.Screen name="create" options={overlay} />
    <Stack.Screen name="edit" options={overlay} />
    <Stack.Screen name="join" options={overlay} />
  </Stack>
);
