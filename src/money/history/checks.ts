/*
 * Guards that either let an unchecked history value through with a narrower type or throw. A wrong
 * owner has an error class of its own; the other failures share one fixed message that does not
 * repeat the value.
 */
import { hasControlCharacter } from '../../lib/opaqueId';
import { isRecord, type UnknownRecord } from '../../lib/record';

const LONGEST_TEXT = 512;
const INSTANT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d+)?(?:Z|[+-]\d\d:\d\d)$/;

/** A record of somebody else: nothing that came with it may be shown. */
export class HistoryOwnerError extends Error {
  constructor() {
    super('History belongs to a different account. Please refresh.');
  }
}

export function valid(holds: boolean): asserts holds {
  if (!holds) throw new Error('History details could not be verified. Please refresh.');
}

export function owner(userId: unknown, expected: string): void {
  if (userId !== expected) throw new HistoryOwnerError();
}

/** Some records don't name their owner; one that does must name this one. */
export function optionalOwner(value: unknown, userId: string): void {
  // A key that is present with null or undefined still counts as naming an owner, and is refused.
  if (isRecord(value) && Object.hasOwn(value, 'userId')) owner(value.userId, userId);
}

export function unique(items: readonly { id: string }[]): void {
  // Two items with one id make a set of 1 against a length of 2 and throw; an empty list passes.
  valid(new Set(items.map(({ id }) => id)).size === items.length);
}

export function recordOf(value: unknown): UnknownRecord {
  valid(isRecord(value));
  return value;
}

export const isShortText = (value: unknown): value is string =>
  typeof value === 'string' &&
  value.length > 0 &&
  value.length <= LONGEST_TEXT &&
  !hasControlCharacter(value);

export function shortText(value: unknown): string {
  valid(isShortText(value));
  return value;
}

export function instant(value: unknown): string {
  // The pattern insists on a time zone, and Date.parse turns down a month 13 that the pattern
  // would let through.
  valid(typeof value === 'string' && INSTANT.test(value) && !Number.isNaN(Date.parse(value)));
  return value;
}

/**
 * Both bounds are included. NaN, fractions and numbers too large to be exact are refused.
 */
export const isWhole = (value: unknown, least: number, most = Number.MAX_SAFE_INTEGER) =>
  typeof value === 'number' && Number.isSafeInteger(value) && value >= least && value <= most;
