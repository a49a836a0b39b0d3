import { readViewerId } from '../../people/ownAccount';
import { ensureTradePost } from '../../server/endpoints/accounts';
import { getAggOrders, getUserOrders } from '../../server/endpoints/trading';
import {
  aggOrdersMayBeCut,
  NOTE_HINTS,
  noteErrorHint,
  pendingNoteOrder,
  pickNoteOrder,
} from './noteOrders';
import type { OwnNote } from './notes';

type Writer = {
  userId: string | null;
  /** The page shows a position of theirs. */
  holds: boolean;
  marketIds: readonly string[];
};

/** A note on the trade that it rides on, or the hint that says why there is none. */
export type Posted = OwnNote | { hint: string };

const ordersOf = (read: PromiseSettledResult<{ orders: object[] }>) =>
  read.status === 'fulfilled' ? read.value.orders : [];

export async function postNote(
  text: string,
  { userId, holds, marketIds }: Writer,
): Promise<Posted> {
  try {
    const writer = userId ?? (await readViewerId().catch(() => null));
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
    return { postId: post.id, marketId: order.venueMarketId };
  } catch (error) {
    return { hint: noteErrorHint(error) };
  }
}
