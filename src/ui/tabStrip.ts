import type { Animated } from 'react-native';

export type AnimatedNumber = Animated.Value | Animated.AnimatedInterpolation<number>;

export type Span = { x: number; width: number };
export type Strip = { offset: number; visible: number; content: number };

export const EDGE_ZONE = 56;
const FADE_OVER = 16;
const PAGE = 0.6;

const farthest = ({ visible, content }: Strip) => Math.max(0, content - visible);

const within = (strip: Strip, offset: number) => Math.max(0, Math.min(offset, farthest(strip)));

export const stripEdges = (strip: Strip) => ({
  left: strip.offset > 1,
  right: strip.visible > 0 && strip.offset + strip.visible < strip.content - 1,
  maxX: farthest(strip),
});

/** Where a paging arrow takes the strip. */
export const pagedOffset = (strip: Strip, direction: -1 | 1) =>
  within(strip, strip.offset + direction * PAGE * strip.visible);

/** Where the strip must go for the tab to lie clear of both edge zones; null when it already does. */
export function revealingOffset(strip: Strip, { x, width }: Span): number | null {
  if (strip.visible <= 0) return null;
  if (x < strip.offset + EDGE_ZONE) return within(strip, x - EDGE_ZONE);
  if (x + width > strip.offset + strip.visible - EDGE_ZONE) {
    return within(strip, x + width - strip.visible + EDGE_ZONE);
  }
  return null;
}

/** How much of each end's fade shows, as interpolations of the strip's offset. */
export const edgeFades = (maxX: number) => ({
  left: { inputRange: [0, FADE_OVER], outputRange: [0, 1], extrapolate: 'clamp' as const },
  right: {
    inputRange: [maxX - FADE_OVER, maxX],
    outputRange: [1, 0],
    extrapolate: 'clamp' as const,
  },
});

const share = (value: number) => Math.max(0, Math.min(value, 1));

/** The same fades as numbers, for one offset. */
export const stripFades = (offset: number, maxX: number) => ({
  left: share(offset / FADE_OVER),
  right: share((maxX - offset) / FADE_OVER),
});
