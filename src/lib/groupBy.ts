/** Groups in the order in which their first member comes; Hermes has no `Map.groupBy`. */
export function groupBy<T, K>(list: readonly T[], keyOf: (item: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>();
  for (const item of list) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}

/** `groupBy` of lists that don't change: each is gone through once, however often it is asked. */
export function groupedOnce<T, K>(keyOf: (item: T) => K) {
  const held = new WeakMap<readonly T[], Map<K, T[]>>();
  return (list: readonly T[]): ReadonlyMap<K, readonly T[]> => {
    const groups = held.get(list) ?? groupBy(list, keyOf);
    held.set(list, groups);
    return groups;
  };
}
