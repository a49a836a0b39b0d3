/**
 * Puts the time and its timers behind one type, so that another clock can take the device's place;
 * starting a timer gives the function that stops it.
 */
type Stop = () => void;

export type LiveClock = {
  now: () => number;
  after: (ms: number, run: () => void) => Stop;
  every: (ms: number, run: () => void) => Stop;
};

export const deviceClock: LiveClock = {
  now: () => Date.now(),
  after(ms, run) {
    const timer = setTimeout(run, ms);
    return () => clearTimeout(timer);
  },
  every(ms, run) {
    const timer = setInterval(run, ms);
    return () => clearInterval(timer);
  },
};
