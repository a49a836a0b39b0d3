import { own } from '../../lib/record';
import { readViewerId } from '../../people/ownAccount';
import { ensureTradePost, getPostDetail, getTradePosts } from '../../server/endpoints/accounts';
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
  /** Asked when the trade carries another note already, which the new one would replace. */
  mayReplace: () => Promise<boolean>;
};

/** A note on the trade that it rides on, or the hint that says why there is none, if any. */
export type Posted = OwnNote | { hint: string | null };

const ordersOf = (read: PromiseSettledResult<{ orders: object[] }>) =>
  read.status === 'fulfilled' ? read.value.orders : [];

/** What the viewer has said of a trade, as far as can be told. */
async function noteOn(userId: string, orderId: string): Promise<string> {
  try {
    const { posts } = await getTradePosts(userId, [orderId]);
    const known = own(posts, orderId);
    return known ? (await getPostDetail(known.postId)).post.body.trim() : '';
  } catch {
    return '';
  }
}

export async function postNote(
  text: string,
  { userId, holds, marketIds, mayReplace }: Writer,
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
    const earlier = await noteOn(writer, order.id);
    if (earlier && earlier !== text && !(await mayReplace())) return { hint: null };
    const { post } = await ensureTradePost(writer, order.id, text);
    return { postId: post.id, marketId: order.venueMarketId };
  } catch (error) {
    return { hint: noteErrorHint(error) };
  }
}
