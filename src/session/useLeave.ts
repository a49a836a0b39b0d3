import { useNavigationContainerRef } from 'expo-router';
import { useCallback } from 'react';

/** Leads to the start screen and leaves no other behind it: the next person finds nothing there. */
export function useLeave() {
  const navigation = useNavigationContainerRef();
  return useCallback(
    (params?: Record<string, string>) => {
      const stack = navigation.current?.getRootState()?.routes[0]?.state;
      // Seen from the lowest screen, the start takes its place and all above it go.
      navigation.current?.dispatch({
        type: 'POP_TO',
        target: stack?.key,
        source: stack?.routes[0]?.key,
        payload: { name: 'index', params },
      });
    },
    [navigation],
  );
}
