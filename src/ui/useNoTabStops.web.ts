import { type RefObject, useLayoutEffect } from 'react';

/** Keeps the Tab key out of a copy that assistive technology does not see. */
export function useNoTabStops(view: RefObject<unknown>) {
  useLayoutEffect(() => {
    const { current } = view;
    if (!(current instanceof HTMLElement)) return;
    for (const stop of current.querySelectorAll<HTMLElement>('[tabindex="0"], a, button, input')) {
      stop.tabIndex = -1;
    }
  });
}
