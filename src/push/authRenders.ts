import type { PushAuthObservation } from './pushState';

/** The sign-in state as screens last drew it; the same object for as long as nothing changed. */
export interface PushAuthRender extends PushAuthObservation {
  readonly version: number;
}

const MOST_PENDING = 8;

export function createAuthRenders() {
  let current: PushAuthRender = Object.freeze({ ready: false, identity: null, version: 0 });
  let observedVersion = 0;
  let pending: PushAuthObservation[] = [];

  return {
    current: () => current,

    record({ ready, identity }: PushAuthObservation): PushAuthRender {
      if (ready === current.ready && identity === current.identity) return current;
      current = Object.freeze({ ready, identity, version: current.version + 1 });
      if (pending.length >= MOST_PENDING) pending = [{ ready: false, identity: null }];
      pending.push({ ready, identity });
      return current;
    },

    /** What was recorded since the last hand-over, oldest first. */
    handOver(): PushAuthObservation[] {
      const taken = pending;
      pending = [];
      observedVersion = current.version;
      return taken;
    },

    isCurrent: (render: PushAuthRender) =>
      render === current && render.ready && render.version === observedVersion,
  };
}
