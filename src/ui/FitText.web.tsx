import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

const DEFAULT_SIZE = 14;

/** The browser doesn't shrink text by itself. */
function shrink(element: HTMLElement, fullSize: number, least: number) {
  let size = fullSize;
  const draw = (next: number) => {
    size = Math.max(fullSize * least, next);
    element.style.fontSize = `${size}px`;
  };
  draw(fullSize);
  if (element.clientWidth === 0) return;
  // A text's own padding stays as it is, so one pass may not be enough.
  for (let pass = 0; pass < 3 && element.scrollWidth > element.clientWidth; pass += 1) {
    draw((size * (element.clientWidth - 1)) / element.scrollWidth);
  }
  while (size > Math.max(1, fullSize * least) && losesLine(element, size)) draw(size - 1);
}

/** Letters may stand out of their line a little; a hidden line stands out by more. */
const losesLine = ({ clientHeight, scrollHeight }: HTMLElement, size: number) =>
  scrollHeight - clientHeight > size / 2;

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
