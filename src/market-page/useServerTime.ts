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

/** What follows from the server's time; the component redraws only in the second that changes it. */
export const useServerTime = <T>(select: (now: number) => T): T =>
  useShown(everySecond.subscribe, () => select(serverNow()));
