export type Size = { width: number; height: number };
/** A photo on the story: at zoom 1 it just covers it; x and y are how far its middle is off. */
export type Frame = { zoom: number; x: number; y: number };

const CLOSEST = 4;
export const FILLED: Frame = { zoom: 1, x: 0, y: 0 };

/** Of the photo at zoom 1. */
export function coverSize(photo: Size, stage: Size): Size {
  const scale = Math.max(stage.width / photo.width, stage.height / photo.height);
  return { width: photo.width * scale, height: photo.height * scale };
}

/** The zoom at which the photo is seen whole. */
export function wholeZoom(cover: Size, stage: Size): number {
  'worklet';
  return Math.min(stage.width / cover.width, stage.height / cover.height);
}

/** The nearest frame that leaves no gap which the photo could fill. */
export function settle({ zoom, x, y }: Frame, cover: Size, stage: Size): Frame {
  'worklet';
  const near = Math.min(CLOSEST, Math.max(wholeZoom(cover, stage), zoom));
  const spareX = Math.max(0, (cover.width * near - stage.width) / 2);
  const spareY = Math.max(0, (cover.height * near - stage.height) / 2);
  return {
    zoom: near,
    x: Math.min(spareX, Math.max(-spareX, x)),
    y: Math.min(spareY, Math.max(-spareY, y)),
  };
}

/** Zooms so that what lies under the fingers stays there; their place is told from the middle. */
export function zoomAround({ zoom, x, y }: Frame, by: number, at: { x: number; y: number }): Frame {
  'worklet';
  return { zoom: zoom * by, x: at.x - (at.x - x) * by, y: at.y - (at.y - y) * by };
}
