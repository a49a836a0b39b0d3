/*
 * Stacks the trade screens as transparent modals without header or animation, leaving what lies
 * beneath visible.
 */
import { Stack } from 'expo-router';

export default function TradeLayout() {
  return (
    <Stack
      screenOptions={{
        headerShown: false,
        presentation: 'transparentModal',
        animation: 'none',
        contentStyle: { backgroundColor: 'transparent' },
      }}
    />
  );
}
