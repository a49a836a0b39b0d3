/*
 * Fades a strip's ends with a CSS mask on the wrapping element. An effect listens to the scroll
 * value and writes a new gradient string to the element at each change.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { type Animated, View } from 'react-native';
import { EDGE_ZONE, stripFades } from './tabStrip';

type Props = { scrollX: Animated.Value; maxX: number; children: ReactNode };

/**
 * Up to this many pixels from each end the mask keeps its outermost alpha, then climbs to solid at
 * `EDGE_ZONE`.
 */
const HIDDEN = 24;

/** The browser's own mask, written past React so that scrolling renders nothing. */
export function StripMask({ scrollX, maxX, children }: Props) {
  const frame = useRef<View>(null);

  useLayoutEffect(() => {
    const draw = (offset: number) => {
      const element: unknown = frame.current;
      if (element instanceof HTMLElement) element.style.maskImage = maskImage(offset, maxX);
    };
    const listener = scrollX.addListener(({ value }) => draw(value));
    // Calls `draw` with the current value, which paints the first mask before any scrolling; it
    // also halts an animation running on the value.
    scrollX.stopAnimation(draw);
    return () => scrollX.removeListener(listener);
  }, [scrollX, maxX]);

  return <View ref={frame}>{children}</View>;
}

function maskImage(offset: number, maxX: number) {
  const { left, right } = stripFades(offset, maxX);
  // A fade of 0 leaves the end opaque, 0.25 gives an alpha of 0.75, and 1 hides it.
  const outer = (fade: number) => `rgba(0,0,0,${1 - fade})`;
  return `linear-gradient(to right, ${outer(left)} ${HIDDEN}px, #000 ${EDGE_ZONE}px, #000 calc(100% - ${EDGE_ZONE}px), ${outer(right)} calc(100% - ${HIDDEN}px))`;
}
