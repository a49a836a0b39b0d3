import { Stack } from 'expo-router';
import { useReduceMotion } from '../ui/useReduceMotion';

export function StoriesLayout() {
  const animation = useReduceMotion() === false ? 'fade' : 'none';
  return <Stack screenOptions={{ headerShown: false, animation }} />;
}
