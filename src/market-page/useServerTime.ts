import { serverNow } from '../server/serverClock';
import { useShown } from '../ui/useShown';

const everySecond = {
  subscribe(tick: () => void): () => void {
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      timer = setTimeout(
        () => {
          wait();
          tick();
        },
        1000 - (serverNow() % 1000),
      );
    };
    wait();
    return () => clearTimeout(timer);
  },
};

/**
 * What follows from the server's time; the component redraws only in the second that changes it.
 * The time is that second's: a finer one would be another at each look, and drawn without end.
 */
export const useServerTime = <T>(select: (now: number) => T): T =>
  useShown(everySecond.subscribe, () => select(Math.floor(serverNow() / 1000) * 1000));
