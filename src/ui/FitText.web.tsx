import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

const DEFAULT_SIZE = 14;

/** The browser doesn't shrink text by itself. */
function shrink(element: HTMLElement, fullSize: number, least: number) {
  element.style.fontSize = `${fullSize}px`;
  const { clientWidth, scrollWidth } = element;
  if (clientWidth === 0 || scrollWidth <= clientWidth) return;
  element.style.fontSize = `${fullSize * Math.max(least, (clientWidth - 1) / scrollWidth)}px`;
}

export function FitText({ minimumFontScale = 0, adjustsFontSizeToFit, ...props }: TextProps) {
  const text = useRef<Text>(null);
  const fullSize = StyleSheet.flatten(props.style)?.fontSize ?? DEFAULT_SIZE;

  useLayoutEffect(() => {
    const element: unknown = text.current;
    if (!(element instanceof HTMLElement)) return;
    const refit = () => shrink(element, fullSize, minimumFontScale);
    refit();
    const room = new ResizeObserver(refit);
    room.observe(element);
    return () => room.disconnect();
  });

  return <Text ref={text} numberOfLines={1} {...props} />;
}
