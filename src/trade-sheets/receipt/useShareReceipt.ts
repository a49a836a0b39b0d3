/*
 * Shares a receipt as text and tracks the progress and failure of that attempt. State is stored
 * together with the receipt it belongs to, so a newer receipt starts with no pending mark and no
 * error.
 */
import { useRef, useState } from 'react';
import { shareText } from '../../platform/share';
import type { TradeReceipt } from './receipt';
import { receiptMessage } from './shownReceipt';

type Share = { receipt: TradeReceipt; pending: boolean; error: string | null };

export function useShareReceipt(receipt: TradeReceipt | null, isCurrent: () => boolean) {
  const [share, setShare] = useState<Share | null>(null);
  // Blocks a second press at once; the state above changes only with the next render.
  const inFlight = useRef<TradeReceipt | null>(null);
  const { pending = false, error = null } = share?.receipt === receipt ? (share ?? {}) : {};

  async function start(): Promise<void> {
    if (!receipt || !isCurrent() || inFlight.current === receipt) return;
    inFlight.current = receipt;
    setShare({ receipt, pending: true, error: null });
    const failure = await shareText(receiptMessage(receipt)).then(
      () => null,
      () => 'Couldn’t open sharing. Try again.',
    );
    // If A is still being shared when B starts, the end of A must leave B's mark in place.
    if (inFlight.current === receipt) inFlight.current = null;
    // A result for a receipt that has been replaced is dropped, so it cannot overwrite the state
    // of the newer one.
    if (isCurrent()) setShare({ receipt, pending: false, error: failure });
  }

  return { pending, error, start };
}
