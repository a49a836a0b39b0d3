import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/**
 * Goes where an answer leads, on behalf of the screen that asked: at once while it is shown, else
 * when somebody comes back to it, and nowhere once it has been left for good.
 */
export function useLeadOn(): (lead: () => void) => void {
  const isShown = useRef(false);
  const held = useRef<(() => void) | null>(null);
  useFocusEffect(
    useCallback(() => {
      isShown.current = true;
      const lead = held.current;
      held.current = null;
      lead?.();
      return () => {
        isShown.current = false;
      };
    }, []),
  );
  return useCallback((lead) => {
    if (isShown.current) lead();
    else held.current = lead;
  }, []);
}
