import { createListeners } from '../lib/listeners';

/** `sentAt`: when it left (`Date.now()`). It is over with its answer, or without one. */
type OwnChange = { sentAt: number; isOver: boolean };

const changed = createListeners<OwnChange>();

/** Hears of what the person changes of themselves and among people, as it leaves and when it is over. */
export const subscribeOwnChanges = changed.add;

export async function tellChange<T>(send: () => Promise<T>): Promise<T> {
  const sentAt = Date.now();
  changed.emit({ sentAt, isOver: false });
  try {
    return await send();
  } finally {
    // Also after a failure: only the answer may have been lost.
    changed.emit({ sentAt, isOver: true });
  }
}
