import { useEffect, useReducer } from 'react';
import { serverNow } from '../server/serverClock';

/** Draws anew once the server's clock has passed a time; gives a way to do so by hand. */
export function useRedrawAt(times: readonly (number | null)[]): () => void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const key = JSON.stringify(times);
  useEffect(() => {
    const timers = (JSON.parse(key) as (number | null)[]).flatMap((time) =>
      time === null ? [] : [setTimeout(redraw, Math.max(0, time + 1 - serverNow()))],
    );
    return () => timers.forEach(clearTimeout);
  }, [key]);
  return redraw;
}
