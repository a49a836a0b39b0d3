import { useIsFocused, useScrollToTop } from 'expo-router';
import { createContext, type RefObject, useContext, useMemo } from 'react';

type Scrollable =
  | { scrollTo: (to: { y: number; animated: boolean }) => void }
  | { scrollToOffset: (to: { offset: number; animated: boolean }) => void };

/** Of several pages side by side, only the one in view answers. */
export const ScrollTopActive = createContext(true);

/**
 * Scrolls the view back to its top when the tab of the screen already showing is pressed. Answers
 * whether the view is the one to take the system's own scroll-to-top gesture.
 */
export function useTabScrollToTop(view: RefObject<Scrollable | null>, top = 0): boolean {
  const isActive = useContext(ScrollTopActive);
  useScrollToTop(
    useMemo(
      () => ({
        current: {
          scrollToTop() {
            const scrollable = view.current;
            if (!scrollable || !isActive) return;
            if ('scrollTo' in scrollable) scrollable.scrollTo({ y: top, animated: true });
            else scrollable.scrollToOffset({ offset: top, animated: true });
          },
        },
      }),
      [view, top, isActive],
    ),
  );
  return useIsFocused() && isActive;
}
