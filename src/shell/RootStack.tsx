/*
 * Declares the app's root navigator, in which each route gets its own transition or falls back to
 * the stack-wide fade. Most options are fixed objects, but those of `guilds` are worked out from
 * the params it is opened with. Each screen also passes through one layout function, which sets it
 * in the page column unless it is a scene, and then hands it to `coveredByNext`. The stack is
 * keyed by the display's scale, so a change of scale builds all of it anew.
 */
import { Stack } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { isRecord } from '../lib/record';
import { coveredByNext } from '../ui/Overlay';
import { pageColumn } from '../ui/pageWidth';

const pushed = { animation: 'slide_from_right' } as const;
const swipedBack = {
  ...pushed,
  gestureEnabled: true,
  fullScreenGestureEnabled: true,
  animationMatchesGesture: true,
} as const;

/**
 * These are compared with the nested `screen` param, not with a route name of this stack.
 */
const sheets = ['create', 'edit', 'join'];

/** A guild's sheet that is opened from elsewhere leaves the screen below in view. */
function guildOptions({ route: { params } }: { route: { params?: object } }) {
  // Params may be missing or name no screen. `opened` then matches no sheet and the route slides
  // in like the others, while `{ screen: 'join' }` gets the transparent, unanimated form.
  const opened = isRecord(params) ? params.screen : undefined;
  return sheets.some((sheet) => sheet === opened)
    ? ({
        presentation: 'transparentModal',
        animation: 'none',
        contentStyle: { backgroundColor: 'transparent' },
      } as const)
    : pushed;
}

/** They fill a window of any width, and see to their own parts. */
const SCENES = ['index', 'trade', 'stories'];

function screenLayout({ route, children }: { route: { name: string }; children: ReactNode }) {
  // The names must match those given to `Stack.Screen` below: `trade` keeps its children bare,
  // `settings` gets the column.
  const isScene = SCENES.includes(route.name);
  return coveredByNext({
    children: isScene ? children : <View style={[styles.page, pageColumn]}>{children}</View>,
  });
}

const styles = StyleSheet.create({ page: { flex: 1 } });

export function RootStack() {
  // Android gives texts and borders that are drawn already no new size when the display's changes.
  const { scale } = useWindowDimensions();
  // React drops a subtree whose key has changed, so local state inside the screens is lost with
  // it.
  return (
    <Stack
      key={scale}
      screenOptions={{ headerShown: false, animation: 'fade' }}
      screenLayout={screenLayout}
    >
      <Stack.Screen name="index" />
      <Stack.Screen name="setup" />
      <Stack.Screen name="(tabs)" />
      <Stack.Screen name="markets" options={pushed} />
      <Stack.Screen name="up-or-down" options={pushed} />
      <Stack.Screen name="activity" options={pushed} />
      <Stack.Screen name="market/[id]" options={pushed} />
      <Stack.Screen
        name="trade"
        options={{ presentation: 'transparentModal', animation: 'none' }}
      />
      <Stack.Screen name="notifications" options={pushed} />
      <Stack.Screen name="settings" options={pushed} />
      <Stack.Screen name="wallet-history/index" options={pushed} />
      <Stack.Screen name="wallet-history/[category]" options={pushed} />
      <Stack.Screen name="blocked-accounts" options={pushed} />
      <Stack.Screen name="withdraw" options={pushed} />
      <Stack.Screen name="post/[id]" options={pushed} />
      <Stack.Screen name="u/[handle]" options={swipedBack} />
      <Stack.Screen name="followers/[handle]" options={swipedBack} />
      <Stack.Screen name="guilds" options={guildOptions} />
      <Stack.Screen name="bonus-guilds" options={pushed} />
      <Stack.Screen
        name="stories"
        options={{ presentation: 'fullScreenModal', animation: 'fade' }}
      />
    </Stack>
  );
}
