import { useMemo, useState } from 'react';
import { serverNow } from '../server/serverClock';
import { PLOT_INSET } from './plot';

export type LiveTapeAxis = {
  totalMs: number;
  /** Where the present moment stands on screen. */
  span: number;
  /** Pixels a millisecond. */
  scale: number;
  canvasW: number;
  /** The window had already ended when it was first seen. */
  closed: boolean;
};

type Seen = { startMs: number; endMs: number; closed: boolean };

/** How the time of a live window is laid out on its scrolling tape. */
export function useLiveTapeAxis(
  startMs: number,
  endMs: number,
  width: number,
  visibleMs?: number | null,
  enabled = true,
): LiveTapeAxis {
  const [held, setHeld] = useState<Seen | null>(null);
  const isSame = held && Object.is(held.startMs, startMs) && Object.is(held.endMs, endMs);
  let seen = held;
  if (!enabled) seen = null;
  else if (!isSame) seen = { startMs, endMs, closed: serverNow() >= endMs };
  if (seen !== held) setHeld(seen);

  const closed = seen?.closed ?? false;
  return useMemo(() => {
    const totalMs = endMs - startMs;
    const span = width - PLOT_INSET;
    const scale = span / (closed ? totalMs : Math.min(visibleMs ?? totalMs, totalMs));
    return {
      totalMs,
      span,
      scale,
      canvasW: Math.max(width, totalMs * scale + PLOT_INSET),
      closed,
    };
  }, [startMs, endMs, width, visibleMs, closed]);
}
