/** Milliseconds on a clock that never goes back. */
export function monotonicNow(): number {
  return performance.now();
}
