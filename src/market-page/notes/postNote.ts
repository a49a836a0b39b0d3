import { mergeNotes, type NoteSort, readPageNotes } from '../../markets/marketNotes';
import { ensureTradePost, getMe } from '../../server/endpoints/accounts';
import { getMarketNotes } from '../../server/endpoints/markets';
import { getAggOrders, getUserOrders } from '../../server/endpoints/trading';
import type { MarketNote } from '../../server/records/markets';
import {
  aggOrdersMayBeCut,
  NOTE_HINTS,
  type NoteOrder,
  noteErrorHint,
  pendingNoteOrder,
  pickNoteOrder,
} from './noteOrders';

type Writer = {
  userId: string | null;
  /** The page shows a position of theirs. */
  holds: boolean;
  marketIds: readonly string[];
};

/** A note on the trade that it rides on, or the hint that says why there is none. */
export type Posted = { postId: string; order: NoteOrder } | { hint: string };

const ordersOf = (read: PromiseSettledResult<{ orders: object[] }>) =>
  read.status === 'fulfilled' ? read.value.orders : [];

export async function postNote(
  text: string,
  { userId, holds, marketIds }: Writer,
): Promise<Posted> {
  try {
    const writer = userId ?? (await getMe().catch(() => null))?.userId;
    if (!writer) return { hint: NOTE_HINTS.account };
    const reads = await Promise.allSettled([getUserOrders(writer), getAggOrders()]);
    if (reads.every(({ status }) => status === 'rejected')) return { hint: NOTE_HINTS.failed };
    const [legacy, agg] = reads.map(ordersOf);
    const order = pickNoteOrder(legacy ?? [], agg ?? [], marketIds);
    if (!order) {
      if (pendingNoteOrder(agg ?? [], marketIds)) return { hint: NOTE_HINTS.filling };
      const mayExist = holds || aggOrdersMayBeCut(agg ?? []);
      return { hint: mayExist ? NOTE_HINTS.noTrade : NOTE_HINTS.noPosition };
    }
    const { post } = await ensureTradePost(writer, order.id, text);
    return { postId: post.id, order };
  } catch (error) {
    return { hint: noteErrorHint(error) };
  }
}

/** The page's notes with the new one among them, wherever the server lists it. */
export async function notesAfterPost(
  { postId, order }: Extract<Posted, { postId: string }>,
  marketIds: readonly string[],
  sort: NoteSort,
  shown: readonly MarketNote[],
): Promise<readonly MarketNote[]> {
  const [pageId = ''] = marketIds;
  const list = await readPageNotes(getMarketNotes, pageId, sort, marketIds).catch(() => shown);
  const isListed = list.some(({ post }) => post.id === postId);
  if (isListed || order.venueMarketId.toLowerCase() === pageId.toLowerCase()) return list;
  const further = await getMarketNotes(order.venueMarketId, sort).catch(() => null);
  return mergeNotes(list, further?.notes ?? [], sort);
}
