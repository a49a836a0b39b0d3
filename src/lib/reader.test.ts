/*
 * Runs each reader on one value and compares what it gives, or expects it to throw. The cases mark
 * the line between readers that refuse a wrong value and those that replace it, drop its row or
 * let it go missing.
 */
import {
  every,
  flag,
  id,
  list,
  nullable,
  number,
  oneOf,
  optional,
  orElse,
  type Reader,
  record,
  shown,
  table,
  text,
} from './reader';

/**
 * A row without an id is bad, while a wrong or missing price only turns into null; the list cases
 * rely on both.
 */
const row = record({ id, price: orElse(number, null) });
/**
 * A symbol can't be mistaken for a value that a reader gives, as null or undefined could.
 */
const FAILS = Symbol('fails');

test.each<[string, Reader<unknown>, unknown, unknown]>([
  ['text', text, 5, FAILS],
  ['an empty id', id, '', FAILS],
  ['an endless number', number, Number.POSITIVE_INFINITY, FAILS],
  ['a number as text', number, '5', FAILS],
  ['a known word', oneOf('buy', 'sell'), 'sell', 'sell'],
  ['an unknown word', oneOf('buy', 'sell'), 'constructor', FAILS],
  ['a missing value for null', nullable(number), undefined, null],
  ['null for a missing value', optional(number), null, undefined],
  ['a wrong value that may be missing', optional(number), 'five', FAILS],
  ['a wrong value with another for it', orElse(flag, true), 'no', true],
  ['a shown null', shown(text), null, null],
  ['a shown value of the wrong kind', shown(text), {}, undefined],
  [
    'a list without its bad rows',
    list(row),
    [{ id: 'a', price: 1 }, null, {}],
    [{ id: 'a', price: 1 }],
  ],
  ['a list that is none', list(row), {}, FAILS],
  ['every row', every(row), [{ id: 'a' }, null], FAILS],
  ['a table without its bad rows', table(number), { a: 1, b: 'x' }, { a: 1 }],
  [
    'what nobody checks',
    row,
    { id: 'a', price: 'x', more: [1] },
    { id: 'a', price: null, more: [1] },
  ],
  ['a list for a record', row, [], FAILS],
  ['an inherited field', record({ toString: optional(text) }), { a: 1 }, { a: 1 }],
])('%s', (_, read, value, expected) => {
  // Matches the start of the readers' own message, so an accidental TypeError doesn't pass for a
  // refusal.
  if (expected === FAILS) expect(() => read(value)).toThrow('Expected');
  else expect(read(value)).toEqual(expected);
});
