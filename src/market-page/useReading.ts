import { useCallback, useEffect, useRef, useState } from 'react';
import { isAbort } from '../lib/abort';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { readRetryDelay } from '../server/readRetry';

type Read<Value> = (signal: AbortSignal) => Promise<Value>;
type Held<Value> = { key: string; value?: Value; error?: unknown };

/**
 * Reads a value while there is a key for it and the screen is shown; the last good one stays, and
 * a failure that may pass is tried again.
 */
export function useReading<Value>(
  key: string | null,
  read: Read<Value>,
  { everyMs }: { everyMs?: number } = {},
) {
  const isShown = useLivePriceFocus();
  const [held, setHeld] = useState<Held<Value>>({ key: '' });
  const [busy, setBusy] = useState(false);
  const [round, setRound] = useState(0);
  const failures = useRef(0);
  const again = useCallback(() => setRound((count) => count + 1), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key names what is read; a new round reads it anew
  useEffect(() => {
    if (key === null || !isShown) return;
    const run = new AbortController();
    let timer: ReturnType<typeof setTimeout> | undefined;
    let wait: number | null = everyMs ?? null;
    setBusy(true);
    read(run.signal)
      .then(
        (value) => {
          if (run.signal.aborted) return;
          failures.current = 0;
          setHeld({ key, value });
        },
        (error: unknown) => {
          if (run.signal.aborted || isAbort(error)) return;
          failures.current += 1;
          wait = readRetryDelay(error, failures.current);
          setHeld((last) => ({ key, value: last.key === key ? last.value : undefined, error }));
        },
      )
      .finally(() => {
        if (run.signal.aborted) return;
        setBusy(false);
        if (wait !== null) timer = setTimeout(again, wait);
      });
    return () => {
      run.abort();
      clearTimeout(timer);
    };
  }, [key, round, everyMs, isShown]);

  const current = held.key === key ? held : undefined;
  return {
    value: current?.value,
    error: current?.error,
    busy,
    /** Nothing has come of it yet, neither a value nor a failure. */
    waiting: key !== null && current === undefined,
    again,
  };
}
