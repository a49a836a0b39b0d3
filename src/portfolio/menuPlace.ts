export type Anchor = { x: number; y: number; width: number; height: number };

const EDGE = 12;
const GAP = 4;

/** Where a menu stands under its trigger, with all of it inside the window. */
export function menuPlace(
  { x, y, width, height }: Anchor,
  {
    align,
    menuWidth,
    windowWidth,
  }: { align: 'left' | 'right'; menuWidth: number; windowWidth: number },
): { top: number; left: number } | { top: number; right: number } {
  const top = y + height + GAP;
  return align === 'left'
    ? { top, left: Math.max(EDGE, Math.min(x, windowWidth - EDGE - menuWidth)) }
    : { top, right: Math.max(EDGE, windowWidth - x - width) };
}
