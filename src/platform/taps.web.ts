import type { Release, Tap, Touch } from './taps';

let last = '';

/** A browser tells a double click itself; each other press there is one of its own. */
export const taps = {
  restsIn: () => 0,
  begin: (thing: string, _touch: Touch): Tap => ({
    isMeant: thing !== '',
    end({ pointerType, detail = 0 }: Release) {
      if (pointerType !== 'mouse' || detail < 2) last = thing;
      return last === thing;
    },
  }),
  endInSystemWindow: () => undefined,
};
