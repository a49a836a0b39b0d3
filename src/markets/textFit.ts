/** For values in cells and bubbles. */
export const VALUE_FIT = {
  numberOfLines: 1,
  adjustsFontSizeToFit: true,
  minimumFontScale: 0.6,
} as const;

/** For large figures and profit and loss. */
export const FIGURE_FIT = { ...VALUE_FIT, minimumFontScale: 0.5 } as const;

/** The most that the system's text size may enlarge figures. */
export const XXXL_FONT_SCALE = 1.353;

export const WIDEST_CELL_WORD_PT = 54.6;

/** What margins, paddings and gaps leave to each of a position card's three cells. */
export const positionCellRoom = (windowWidth: number) => (windowWidth - 130) / 3;

/** How far position texts may grow before the widest word no longer fits its cell. */
export function positionTextCap(windowWidth: number): number {
  const fits = Math.floor((positionCellRoom(windowWidth) / WIDEST_CELL_WORD_PT) * 1000) / 1000;
  return Math.min(XXXL_FONT_SCALE, Math.max(1, fits));
}
