/*
 * Stacks the story screens without headers, and fades between them only once reduced motion is
 * known to be off.
 */
import { Stack } from 'expo-router';
import { coveredByNext } from '../ui/Overlay';
import { useReduceMotion } from '../ui/useReduceMotion';

export function StoriesLayout() {
  const animation = useReduceMotion() === false ? 'fade' : 'none';
  return <Stack screenOptions={{ headerShown: false, animation }} screenLayout={coveredByNext} />;
}
