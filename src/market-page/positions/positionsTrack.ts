const SIDE = 16;
const PEEK = 22;
export const CARD_GAP = 10;

/** Where the cards of a row lie in a frame of this width, and where it comes to rest for each. */
export function positionsTrack(frame: number, count: number) {
  const card = Math.max(0, frame - 2 * SIDE - PEEK);
  const end = Math.max(0, 2 * SIDE + count * card + (count - 1) * CARD_GAP - frame);
  const offsets = Array.from({ length: count }, (_, place) => {
    if (place === 0) return 0;
    if (place === count - 1) return end;
    return Math.min(end, SIDE + place * (card + CARD_GAP) - (frame - card) / 2);
  });
  return { card, end, offsets };
}
