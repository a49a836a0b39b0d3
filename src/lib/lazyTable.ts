/** A table whose values are made when they are read. */
export const lazyTable = <Key extends string, Value>(
  makers: Record<Key, () => Value>,
): Readonly<Record<Key, Value>> =>
  Object.create(
    Object.prototype,
    Object.fromEntries(
      Object.entries<() => Value>(makers).map(([key, get]) => [key, { get, enumerable: true }]),
    ),
  );
