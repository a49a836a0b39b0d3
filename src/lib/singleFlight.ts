/** Calls made while one is running join it. */
export function singleFlight<T>(run: () => Promise<T>): () => Promise<T> {
  const flight = keyedFlight<'only', T>();
  return () => flight('only', run);
}

/** One running call per key; later callers of that key join it. */
export function keyedFlight<K, T>(): (key: K, run: () => Promise<T>) => Promise<T> {
  const running = new Map<K, Promise<T>>();
  return (key, run) => {
    const held = running.get(key);
    if (held) return held;
    const started = (async () => run())().finally(() => {
      if (running.get(key) === started) running.delete(key);
    });
    running.set(key, started);
    return started;
  };
}
