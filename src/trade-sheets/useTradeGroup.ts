import { router, useNavigation } from 'expo-router';
import { useMemo } from 'react';

/** The trade sheets as one, seen from the screens beneath them. */
export function useTradeGroup() {
  const group = useNavigation().getParent();
  return useMemo(
    () => ({
      /** The screens beneath and the group itself, from the bottom up. */
      routes: () => group?.getState()?.routes ?? [],
      /** Leaves every trade sheet at once. */
      leave: () => (group?.canGoBack() ? group.goBack() : router.replace('/home')),
    }),
    [group],
  );
}
