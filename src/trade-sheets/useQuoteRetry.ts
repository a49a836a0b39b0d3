import type { BuyQuoteState } from '../money/quote';
import { isQuoteBusy } from '../money/quoteState';
import { useHeldWhile } from '../ui/useHeldWhile';

/** Whether a quote that failed is being asked for again, just as it was. */
export function useQuoteRetry(quote: BuyQuoteState): boolean {
  const failedKey = useHeldWhile(quote.status !== 'error', quote.key);
  return isQuoteBusy(quote) && quote.key === failedKey;
}
