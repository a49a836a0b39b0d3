export type BoundedCache<K, V> = {
  get: (key: K) => V | undefined;
  set: (key: K, value: V) => void;
  delete: (key: K) => void;
  clear: () => void;
  size: () => number;
};

type Options = {
  max: number;
  ttlMs?: number;
  /** Lets the entries written first leave first, however often they are read. */
  byWriting?: boolean;
  now?: () => number;
};

/** Leaves the `most` newest keys. */
export function dropOldest<K>(
  held: { size: number; keys: () => Iterable<K>; delete: (key: K) => boolean },
  most: number,
): void {
  for (const oldest of held.keys()) {
    if (held.size <= most) break;
    held.delete(oldest);
  }
}

/** A hit moves to the newest place, unless told otherwise; the oldest entries leave first. */
export function createBoundedCache<K, V>({
  max,
  ttlMs = Number.POSITIVE_INFINITY,
  byWriting = false,
  now = () => Date.now(),
}: Options): BoundedCache<K, V> {
  const held = new Map<K, { value: V; at: number }>();
  return {
    get(key) {
      const entry = held.get(key);
      if (!entry) return undefined;
      const age = now() - entry.at;
      const isValid = age >= 0 && age < ttlMs;
      if (isValid && byWriting) return entry.value;
      held.delete(key);
      if (!isValid) return undefined;
      held.set(key, entry);
      return entry.value;
    },
    set(key, value) {
      held.delete(key);
      held.set(key, { value, at: now() });
      dropOldest(held, max);
    },
    delete: (key) => void held.delete(key),
    clear: () => held.clear(),
    size: () => held.size,
  };
}
