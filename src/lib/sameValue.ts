/*
 * Compares by content, however deeply objects and arrays are nested.
 */
import equal from 'fast-deep-equal/es6';

export const sameValue: (a: unknown, b: unknown) => boolean = equal;
