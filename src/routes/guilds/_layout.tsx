import { Stack } from 'expo-router';

export default function GuildsLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
