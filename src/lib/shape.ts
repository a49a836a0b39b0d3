import { isRecord } from './record';

/** Says whether a value has a form, where a record is judged as a whole and kept as it was sent. */
export type Check = (value: unknown) => boolean;

export const isText: Check = (value) => typeof value === 'string';
export const isFilledText: Check = (value) => typeof value === 'string' && value.trim() !== '';
export const isFlag: Check = (value) => typeof value === 'boolean';
export const isFigure = (value: unknown): value is number => Number.isFinite(value);
export const figureOrNull = (value: unknown) => (isFigure(value) ? value : null);
export const isCount = (value: unknown): value is number =>
  typeof value === 'number' && Number.isSafeInteger(value) && value >= 0;

export const only =
  (...known: readonly unknown[]): Check =>
  (value) =>
    known.includes(value);
export const orNull =
  (is: Check): Check =>
  (value) =>
    value === null || is(value);
/** A field that may be left out; null is a value. */
export const orAbsent =
  (is: Check): Check =>
  (value) =>
    value === undefined || is(value);
export const listOf =
  (is: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(is);

export function shape(fields: Readonly<Record<string, Check>>): Check {
  const named = Object.entries(fields);
  return (value) => isRecord(value) && named.every(([name, is]) => is(value[name]));
}
