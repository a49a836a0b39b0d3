import { type Href, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { openTab } from './openTab';

/** For an address that only leads to a tab. */
export function TabRedirect({ to }: { to: () => Href }): null {
  useFocusEffect(useCallback(() => openTab(to()), [to]));
  return null;
}
