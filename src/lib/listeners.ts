export type Remove = () => void;

export type Listeners<T = void> = {
  add: (listener: (value: T) => void) => Remove;
  emit: (value: T) => void;
  size: () => number;
};

export function createListeners<T = void>(): Listeners<T> {
  // Each subscription is its own entry, so one function added twice is heard and removed twice.
  const entries = new Set<{ listener: (value: T) => void }>();
  return {
    add(listener) {
      const entry = { listener };
      entries.add(entry);
      return () => {
        entries.delete(entry);
      };
    },
    emit(value) {
      for (const entry of [...entries]) if (entries.has(entry)) entry.listener(value);
    },
    size: () => entries.size,
  };
}

/** For news that holds whatever a listener makes of it: the others hear of it all the same. */
export const safely =
  <News extends unknown[]>(listener: (...news: News) => void) =>
  (...news: News): void => {
    try {
      listener(...news);
    } catch {}
  };
