import type { Release, Tap, Touch } from './taps';

/** How often the pointer has come down: a button that is off hears of no click. */
let downs = 0;
let last = { thing: '', down: Number.NEGATIVE_INFINITY };

/** Whether one of the quick clicks in one place, which the browser counts, has pressed something. */
const isSecond = (clicks: number) => last.down > downs - clicks;

document.addEventListener('pointerdown', () => void downs++, { capture: true });

// A second click leaves the focus in the field that the first one opened.
document.addEventListener(
  'mousedown',
  (event) => {
    const field = document.activeElement;
    if (!isSecond(event.detail) || field === event.target) return;
    if (field?.matches('input, textarea')) event.preventDefault();
  },
  { capture: true },
);

/** A browser tells a double click itself; each other press there is one of its own. */
export const taps = {
  restsIn: () => 0,
  begin: (thing: string, _touch: Touch): Tap => ({
    isMeant: thing !== '',
    end({ pointerType, detail = 0 }: Release) {
      if (pointerType !== 'mouse' || !isSecond(detail)) last = { thing, down: downs };
      return last.thing === thing;
    },
  }),
  endInSystemWindow: () => undefined,
};
