export type Pause = ReturnType<typeof createPause>;

/** A time before which nothing is asked. A clock that is set back doesn't stretch the wait. */
export function createPause(now: () => number) {
  let end = 0;
  let seenAt = Number.NEGATIVE_INFINITY;

  function followClock(): number {
    const at = now();
    end = Math.max(0, end - Math.max(0, seenAt - at));
    seenAt = at;
    return end;
  }
  return {
    end: followClock,
    extend(until: number): void {
      followClock();
      if (Number.isFinite(until)) end = Math.max(end, until);
    },
    set(until: number): void {
      followClock();
      end = until;
    },
  };
}
