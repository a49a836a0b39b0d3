import { fieldsOf, isRecord } from '../../lib/record';
import { socialRefusal } from '../../server/failures';

/** The fields that tell whether a note can ride on an order. */
type LegacyOrder = {
  id?: unknown;
  venueMarketId?: unknown;
  side?: unknown;
  state?: unknown;
  createdAt?: unknown;
};
type AggOrder = Omit<LegacyOrder, 'state'> & { terminal?: unknown; filledSizeAtomic?: unknown };

export const NOTE_HINTS = {
  empty: 'Write your note first.',
  account: 'Could not load your account. Try again.',
  noPosition: 'Take a position first — notes ride your trades.',
  filling: 'Your trade is still filling. Try again in a moment.',
  noTrade: 'Could not find the trade behind your position. Try again later.',
  failed: 'Could not post your note. Try again.',
} as const;

const FILLED_STATES: readonly unknown[] = ['filled', 'settled', 'placed', 'working'];
const LISTED_ORDERS = 100;

/** The place of an order's market among those of the page; below zero for any other. */
const rankOf = ({ venueMarketId }: LegacyOrder, marketIds: readonly string[]) =>
  typeof venueMarketId === 'string'
    ? marketIds.findIndex((id) => id.toLowerCase() === venueMarketId.toLowerCase())
    : -1;

const isFilled = (size: unknown) =>
  typeof size === 'string' && /^\d{1,78}$/.test(size) && /[1-9]/.test(size);

export type NoteOrder = { id: string; venueMarketId: string };

const isNoteOrder = (order: LegacyOrder): order is NoteOrder =>
  typeof order.id === 'string' && order.id !== '' && typeof order.venueMarketId === 'string';

/** The trade that a note rides on: of the nearest market, the latest. */
export function pickNoteOrder(
  legacyOrders: readonly LegacyOrder[],
  aggOrders: readonly AggOrder[],
  marketIds: readonly string[],
): NoteOrder | null {
  const candidates = [
    ...legacyOrders.filter(
      (order) => isRecord(order) && order.side !== 'sell' && FILLED_STATES.includes(order.state),
    ),
    ...aggOrders.filter(
      ({ side, terminal, filledSizeAtomic }) =>
        side === 'buy' && terminal === true && isFilled(filledSizeAtomic),
    ),
  ].flatMap((order) => {
    const { createdAt } = order;
    const rank = rankOf(order, marketIds);
    if (rank < 0 || !isNoteOrder(order)) return [];
    return { order, rank, at: typeof createdAt === 'string' ? createdAt : '' };
  });
  const [best] = candidates.sort(
    (a, b) => a.rank - b.rank || (a.at === b.at ? 0 : a.at < b.at ? 1 : -1),
  );
  return best?.order ?? null;
}

export const pendingNoteOrder = (
  aggOrders: readonly AggOrder[],
  marketIds: readonly string[],
): boolean =>
  aggOrders.some(
    (order) => order.side === 'buy' && order.terminal === false && rankOf(order, marketIds) >= 0,
  );

/** The server lists no more orders than these, so that the one behind a position may be missing. */
export const aggOrdersMayBeCut = (aggOrders: readonly unknown[]): boolean =>
  aggOrders.length >= LISTED_ORDERS;

export function noteErrorHint(error: unknown): string {
  const { code } = fieldsOf(error);
  if (code === 'NOT_FILLED') return NOTE_HINTS.filling;
  if (code === 'NOT_FOUND') return NOTE_HINTS.noTrade;
  return socialRefusal(error) ?? NOTE_HINTS.failed;
}

const MAX_NOTE = 500;

/** Never ends in half of an emoji. */
export const cutNote = (text: string): string =>
  text.slice(0, MAX_NOTE).replace(/[\uD800-\uDBFF]$/, '');
