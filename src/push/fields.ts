/*
 * Checks the values exchanged with the push service and stored on the device, and does arithmetic
 * on revisions, which are decimal strings. The is-functions answer true or false, while the
 * validate-functions and exact pass through must, which fails with push_protocol.
 */
import { isRecord } from '../lib/record';
import { fail } from './pushError';

const ID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/;
const DIGEST = /^[0-9a-f]{64}$/;
const REVISION = /^(?:0|[1-9][0-9]{0,18})$/;
const LARGEST_REVISION = 9223372036854775807n;

export const isId = (value: unknown): value is string =>
  typeof value === 'string' && ID.test(value);

export const isDigest = (value: unknown): value is string =>
  typeof value === 'string' && DIGEST.test(value);

const isOwner = (value: unknown): value is string =>
  typeof value === 'string' && value.length >= 1 && value.length <= 512;

/**
 * The pattern is tested first because BigInt throws on malformed text. The limit is still needed:
 * nineteen digits can reach 9999999999999999999, above the largest signed 64-bit number.
 */
export const isRevision = (value: unknown): value is string =>
  typeof value === 'string' && REVISION.test(value) && BigInt(value) <= LARGEST_REVISION;

export function must(holds: boolean): asserts holds {
  if (!holds) fail('push_protocol');
}

function checked<T>(isValid: (value: unknown) => value is T): (value: unknown) => T {
  return (value) => {
    must(isValid(value));
    return value;
  };
}

export const validateId = checked(isId);
export const validateDigest = checked(isDigest);
export const validateOwner = checked(isOwner);
export const validateRevision = checked(isRevision);

/**
 * Compared as numbers, since as text "10" would sort below "9". Both arguments must already be
 * valid revisions.
 */
export function isAbove(revision: string, other: string): boolean {
  return BigInt(revision) > BigInt(other);
}

/**
 * At the largest revision the sum fails validation, so it throws instead of wrapping.
 */
export function nextRevision(revision: string): string {
  return validateRevision(String(BigInt(revision) + 1n));
}

export function hasExactly<K extends string>(
  value: unknown,
  keys: readonly K[],
): value is Record<K, unknown> {
  return (
    isRecord(value) &&
    Object.keys(value).length === keys.length &&
    keys.every((key) => Object.hasOwn(value, key))
  );
}

export function exact<K extends string>(
  value: unknown,
  keys: readonly K[],
): asserts value is Record<K, unknown> {
  must(hasExactly(value, keys));
}

/**
 * Iterating by code point counts a surrogate pair once, as four bytes: "aé😀" gives 1 + 2 + 4 = 7.
 */
export function utf8Size(text: string): number {
  let size = 0;
  for (const character of text) {
    const point = character.codePointAt(0) ?? 0;
    size += point <= 0x7f ? 1 : point <= 0x7ff ? 2 : point <= 0xffff ? 3 : 4;
  }
  return size;
}
