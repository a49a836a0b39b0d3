export const SCALE_FADE_MS = 200;

/** One axis label while the scale changes: the old text fades out, then the new one in. */
export type LabelRow = { text: string; out: string | null; outFrom: number; inFrom: number };

type Range = { inputRange: [number, number]; outputRange: [number, number] };

export function labelFadeProgress(elapsedMs: number): number {
  const t = Math.min(1, Math.max(0, elapsedMs / SCALE_FADE_MS));
  return t < 0.5 ? 2 * t * t : 1 - 2 * (1 - t) ** 2;
}

/** How each text's opacity follows the progress of the fade; none for a text that keeps still. */
export function labelRowRanges(row: LabelRow): { out?: Range; in?: Range } {
  return {
    ...(row.out !== null && { out: { inputRange: [0, 0.5], outputRange: [row.outFrom, 0] } }),
    ...(row.inFrom < 1 && { in: { inputRange: [0.5, 1], outputRange: [row.inFrom, 1] } }),
  };
}

export function fadeAt(
  { inputRange: [start, end], outputRange: [from, to] }: Range,
  progress: number,
) {
  const share = Math.min(1, Math.max(0, (progress - start) / (end - start)));
  return from + (to - from) * share;
}

export function labelRowOpacity(row: LabelRow, progress: number): { out: number; in: number } {
  const ranges = labelRowRanges(row);
  return {
    out: ranges.out ? fadeAt(ranges.out, progress) : 0,
    in: ranges.in ? fadeAt(ranges.in, progress) : 1,
  };
}

const settled = (text: string): LabelRow => ({ text, out: null, outFrom: 0, inFrom: 1 });

export const settledLabelRows = (labels: string[] | null): LabelRow[] | null =>
  labels?.map(settled) ?? null;

export const labelRowsFading = (rows: LabelRow[] | null): boolean =>
  rows?.some((row) => row.out !== null || row.inFrom < 1) ?? false;

/** The next fade, taking over from wherever the one before had got to. */
export function handOffLabelRows(
  previous: LabelRow[] | null,
  labels: string[] | null,
  progress: number,
  animate: boolean,
): LabelRow[] | null {
  if (!labels || !animate || previous?.length !== labels.length) return settledLabelRows(labels);
  return labels.map((text, index) => {
    const row = previous[index];
    if (!row) return settled(text);
    const opacity = labelRowOpacity(row, progress);
    const leaving = row.out !== null && opacity.out > 0;
    const visible = leaving ? row.out : row.text;
    const from = leaving ? opacity.out : opacity.in;
    if (visible === text) return { text, out: null, outFrom: 0, inFrom: from };
    return from > 0
      ? { text, out: visible, outFrom: from, inFrom: 0 }
      : { text, out: null, outFrom: 0, inFrom: 0 };
  });
}
