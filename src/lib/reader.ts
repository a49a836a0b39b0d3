import { isRecord, own, type UnknownRecord } from './record';

/** Gives a value from outside its type, or throws when it is something else. */
export type Reader<T> = (value: unknown) => T;
export type Read<R> = R extends Reader<infer T> ? T : never;

function a<T>(kind: string, is: (value: unknown) => value is T): Reader<T> {
  return (value) => {
    if (is(value)) return value;
    throw new Error(`Expected ${kind}.`);
  };
}

export const text = a('text', (value) => typeof value === 'string');
export const id = a('an id', (value): value is string => typeof value === 'string' && value !== '');
export const number = a('a number', (value): value is number => Number.isFinite(value));
export const flag = a('true or false', (value) => typeof value === 'boolean');
export const oneOf = <const T extends string | number>(...known: readonly T[]): Reader<T> =>
  a(`one of ${known.join(', ')}`, (value): value is T => known.some((each) => each === value));

const rowsOf = a('a list', (value): value is unknown[] => Array.isArray(value));
const recordOf = a('a record', isRecord);

/** Hands a value on unread, for callers with checks of their own. */
export const asSent: Reader<unknown> = (value) => value;

export const nullable =
  <T>(read: Reader<T>): Reader<T | null> =>
  (value) =>
    value == null ? null : read(value);

export const optional =
  <T>(read: Reader<T>): Reader<T | undefined> =>
  (value) =>
    value == null ? undefined : read(value);

/** For what a record can do without: a wrong value counts as a missing one. */
export function orElse<T>(read: Reader<T>, other: NoInfer<T>): Reader<T>;
export function orElse<T, Other>(read: Reader<T>, other: Other): Reader<T | Other>;
export function orElse<T, Other>(read: Reader<T>, other: Other): Reader<T | Other> {
  return (value) => {
    if (value == null) return other;
    try {
      return read(value);
    } catch {
      return other;
    }
  };
}

/** For what is only shown: a missing value stays as it is, and a wrong one goes missing. */
export function shown<T>(read: Reader<T>): Reader<T | null | undefined> {
  const readValue = orElse(read, undefined);
  return (value) => (value == null ? value : readValue(value));
}

/** One bad row fails the list. */
export const every =
  <T>(read: Reader<T>): Reader<T[]> =>
  (value) =>
    rowsOf(value).map((row) => read(row));

const BAD = Symbol('bad');
const lengths = new WeakMap<object, number>();

/** A bad row leaves the list. */
export function list<T>(read: Reader<T>): Reader<T[]> {
  const readRow = orElse(read, BAD);
  return (value) => {
    const rows = rowsOf(value);
    const good = rows.flatMap((row) => {
      const read = readRow(row);
      return read === BAD ? [] : [read];
    });
    lengths.set(good, rows.length);
    return good;
  };
}

/** How many rows such a list came with, those that have left it among them. */
export const lengthSent = (rows: readonly unknown[]): number => lengths.get(rows) ?? rows.length;

/** Like a list, with a name of the server's choosing for each row. */
export function table<T>(read: Reader<T>): Reader<Record<string, T>> {
  const readRow = orElse(read, BAD);
  return (value) =>
    Object.fromEntries(
      Object.entries(recordOf(value)).flatMap(([name, row]) => {
        const good = readRow(row);
        return good === BAD ? [] : [[name, good]];
      }),
    );
}

/** For an answer that may leave its list out when it holds nothing. */
export const orEmpty =
  <T>(name: string, read: Reader<T>): Reader<T> =>
  (value) =>
    read(isRecord(value) ? { ...value, [name]: own(value, name) ?? [] } : value);

type Fields = Readonly<Record<string, Reader<unknown>>>;
type Optional<F extends Fields> = {
  [Name in keyof F]: undefined extends Read<F[Name]> ? Name : never;
}[keyof F];
type Reading<F extends Fields> = { [Name in Exclude<keyof F, Optional<F>>]: Read<F[Name]> } & {
  [Name in Optional<F>]?: Read<F[Name]>;
};
type Flat<T> = { [Name in keyof T]: T[Name] } & {};

/** Checks the named fields and lets the rest through. */
export function record<F extends Fields>(fields: F): Reader<Flat<Reading<F>>> {
  const named = Object.entries(fields);
  return (value) => {
    const sent = recordOf(value);
    const changes: UnknownRecord = {};
    for (const [name, read] of named) {
      const field = own(sent, name);
      const good = read(field);
      if (good !== field) changes[name] = good;
    }
    return { ...sent, ...changes } as Flat<Reading<F>>;
  };
}
