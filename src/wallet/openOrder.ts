import { getMe } from '../server/endpoints/accounts';
import { getAggOrder } from '../server/endpoints/trading';
import { lookout } from './lookout';
import { clearPendingTrade, endsSavedTrade, orderEnd, readPendingTrade } from './pendingTrade';
import { moneySettled } from './tradingAccount';

/** Looks after an order whose sheet was closed before it was over. */
export function followOrder(orderId: string): void {
  let owner: string | null = null;
  lookout.follow(orderEnd(orderId), async (live) => {
    const check = {
      beforeDispatch() {
        if (!live()) throw new Error('Account changed.');
      },
    };
    owner ??= (await getMe(check)).userId;
    const { order } = await getAggOrder(orderId, check);
    if (!live() || order.orderId !== orderId) return false;
    const isOver = order.terminal === true;
    if (endsSavedTrade(order)) await clearPendingTrade(owner, orderId).catch(() => {});
    if (isOver) moneySettled(orderEnd(orderId));
    return isOver;
  });
}

/** The order of a trade that was on its way when the app was closed. */
export async function followSavedOrder(userId: string): Promise<void> {
  const trade = await readPendingTrade(userId).catch(() => null);
  if (trade?.orderId) followOrder(trade.orderId);
}
