/*
 * Checks which order a note is attached to, which hint an error turns into, and where a long note
 * is cut.
 */
import { cutNote, noteErrorHint, pendingNoteOrder, pickNoteOrder } from './noteOrders';

test('a note rides on the latest filled buy of the nearest market', () => {
  const ids = ['0xA', '0xB'];
  const agg = (id: string, venueMarketId: string, createdAt: string, change: object = {}) => ({
    id,
    venueMarketId,
    createdAt,
    side: 'buy',
    terminal: true,
    filledSizeAtomic: '10',
    ...change,
  });
  const legacy = {
    id: 'old',
    venueMarketId: '0xb',
    side: 'buy',
    state: 'filled',
    createdAt: '2026-09',
  };
  const orders = [
    agg('first', '0xa', '2026-01'),
    agg('second', '0xa', '2026-02'),
    agg('sold', '0xa', '2026-03', { side: 'sell' }),
  ];
  // The older order is the newest of all but sits in the second market, and nearness outranks
  // date. The later sell does not count, which leaves the February buy; ids match whatever their
  // case.
  expect(pickNoteOrder([legacy], orders, ids)?.id).toBe('second');
  expect(pickNoteOrder([legacy], [], ids)?.id).toBe('old');
  // Each fails for one reason: a size of only zeros, an order not yet terminal, a market that is
  // not on the page. Only y counts as pending.
  const unfilled = [
    agg('x', '0xa', '', { filledSizeAtomic: '000' }),
    agg('y', '0xa', '', { terminal: false }),
    agg('z', '0xc', ''),
  ];
  expect(pickNoteOrder([{ ...legacy, side: 'sell' }], unfilled, ids)).toBeNull();
  expect(pendingNoteOrder(unfilled, ids)).toBe(true);
  expect(pendingNoteOrder(orders, ids)).toBe(false);
});

test('a refusal speaks for itself', () => {
  expect(noteErrorHint({ code: 'CONTENT_NOT_ALLOWED', message: 'Be kind.' })).toBe('Be kind.');
  expect(noteErrorHint({ code: 'SOCIAL_SUSPENDED' })).toContain('Could not post');
  expect(noteErrorHint({ code: 'NOT_FILLED', message: 'x' })).toContain('still filling');
  expect(noteErrorHint(undefined)).toContain('Could not post');
});

test('a long note never ends in half an emoji', () => {
  // The emoji takes two code units, so the cut at 500 would keep its first half; that half is
  // dropped and 499 remain.
  expect(cutNote(`${'a'.repeat(499)}😀`)).toBe('a'.repeat(499));
  expect(cutNote(`${'a'.repeat(498)}😀b`)).toBe(`${'a'.repeat(498)}😀`);
});
