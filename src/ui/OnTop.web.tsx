import { useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';

/** Stands in a layer over the window: what lies below is there for nobody. */
export function OnTop() {
  const mark = useRef<View>(null);
  useLayoutEffect(() => {
    const own: unknown = mark.current;
    if (!(own instanceof HTMLElement)) return;
    const all = document.querySelectorAll('body > div:not([aria-hidden], [aria-live])');
    const below = [...all].filter((part) => !part.contains(own));
    for (const part of below) part.setAttribute('aria-hidden', 'true');
    return () => {
      for (const part of below) part.removeAttribute('aria-hidden');
    };
  }, []);
  return <View ref={mark} />;
}
