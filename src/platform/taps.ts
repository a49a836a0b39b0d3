import { monotonicNow } from './monotonic';

/** Where a finger came down, and when, as the device tells it: this code may hear of it late. */
export type Touch = { timestamp: number; pageX: number; pageY: number };

/** What ends a press: in a browser a click, which says whether it is the second of two. */
export type Release = { timestamp?: number; pointerType?: string; detail?: number };

export type Tap = {
  /** False where it was meant for something else, which stood there until a moment ago. */
  isMeant: boolean;
  /** Told when it has become a press: false where only that shows that it was meant for another. */
  end: (release: Release) => boolean;
};

const SOON_MS = 400;
/** Half the smallest control: a tap any further away is clearly on another one. */
const SAME_SPOT = 22;

/**
 * People tap twice. A quick second tap in one place is for what was tapped first: whatever has come
 * there since, be it a layer, a screen or another button, must not hear it.
 */
export function createTaps(now: () => number) {
  /** What was tapped last; null where that was in a window of the system's, which tells no place. */
  let last: (Touch & { thing: string }) | null = null;
  let endedAt = Number.NEGATIVE_INFINITY;

  /** How long a second tap may still come. */
  const restsIn = () => Math.max(0, SOON_MS - (now() - endedAt));

  function isSecond({ timestamp, pageX, pageY }: Touch): boolean {
    if (!last) return restsIn() > 0;
    const isNear = Math.hypot(pageX - last.pageX, pageY - last.pageY) < SAME_SPOT;
    return isNear && timestamp - last.timestamp <= SOON_MS;
  }

  return {
    restsIn,
    /** `thing` is empty for what does nothing yet: that begins no pair of taps, but may end one. */
    begin(thing: string, { timestamp, pageX, pageY }: Touch): Tap {
      const again = isSecond({ timestamp, pageX, pageY });
      const first = again ? (last?.thing ?? '') : thing;
      // On a control that is busy it ends in no press, and a third one is for the first thing too.
      if (again) last = { thing: first, timestamp, pageX, pageY };
      return {
        isMeant: thing !== '' && first === thing,
        end({ timestamp: left = timestamp }) {
          last = { thing: first, timestamp: left, pageX, pageY };
          endedAt = now();
          return true;
        },
      };
    },
    endInSystemWindow() {
      last = null;
      endedAt = now();
    },
  };
}

export const taps = createTaps(monotonicNow);
