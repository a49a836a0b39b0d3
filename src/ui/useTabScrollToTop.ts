import { useIsFocused, useScrollToTop } from 'expo-router';
import { type RefObject, useMemo } from 'react';

type Scrollable =
  | { scrollTo: (to: { y: number; animated: boolean }) => void }
  | { scrollToOffset: (to: { offset: number; animated: boolean }) => void };

/**
 * Scrolls the view back to its top when the tab of the screen already showing is pressed. Answers
 * whether the view is the one to take the system's own scroll-to-top gesture.
 */
export function useTabScrollToTop(view: RefObject<Scrollable | null>, top = 0): boolean {
  useScrollToTop(
    useMemo(
      () => ({
        current: {
          scrollToTop() {
            const scrollable = view.current;
            if (!scrollable) return;
            if ('scrollTo' in scrollable) scrollable.scrollTo({ y: top, animated: true });
            else scrollable.scrollToOffset({ offset: top, animated: true });
          },
        },
      }),
      [view, top],
    ),
  );
  return useIsFocused();
}
