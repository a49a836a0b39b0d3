import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { AggQuote } from '../money/quote';
import type { AggTradingState } from '../trading/useAggTrading';
import { useLatest } from '../ui/useLatest';
import type { TradeSubmissionDetails } from './tradeSubmissionRows';

/** One opening of the review. It holds for the input that it was opened on. */
type Ticket = { scope: string; token: object; attempted: boolean };

/** What is being sent, as it stood when it was confirmed. */
export type SentTrade = {
  title: string;
  side: string;
  imageUrl?: string | null;
  details: TradeSubmissionDetails;
};

type Options = {
  identity: string | null;
  /** What the review is about. */
  scope: string;
  /** Everything that a control was drawn for: one that has been overtaken does nothing. */
  renderKey: string;
  trading: Pick<AggTradingState, 'pending' | 'submitting' | 'regionRefusal' | 'refusedTrade'>;
  preview: AggQuote | null;
  /** Asks for a quote in place of the one that was refused. */
  requote: () => void;
};

type Sent = { identity: string | null; quoteId: string | undefined; trade: SentTrade } | null;

/** From the swipe over the review to what is shown while the trade is sent. */
export function useTradeReview(options: Options) {
  const { identity, scope, renderKey, trading, preview, requote } = options;
  const { pending, submitting, regionRefusal, refusedTrade } = trading;
  const [ticket, setTicket] = useState<Ticket | null>(null);
  const liveToken = useRef<object | null>(null);
  const [quoteAtOpen, setQuoteAtOpen] = useState<AggQuote | null>(null);
  const [recovering, setRecovering] = useState(false);
  const [sent, setSent] = useState<Sent>(null);
  const latestKey = useLatest(renderKey);

  function close(): void {
    liveToken.current = null;
    setTicket(null);
  }
  // Another amount, user or market ends the review before it can be drawn once more.
  if (ticket && ticket.scope !== scope) close();

  // Whoever comes back may have traded by then, and must not be offered the same once more.
  useFocusEffect(useCallback(() => () => setTicket((open) => (open?.attempted ? null : open)), []));

  // Once per refusal: its mark stays, and must not close every later review.
  const refusalKey = JSON.stringify(
    [regionRefusal, refusedTrade].map((mark) => mark && [mark.key, mark.quoteId]),
  );
  const [seenRefusal, setSeenRefusal] = useState(refusalKey);
  if (seenRefusal !== refusalKey) {
    setSeenRefusal(refusalKey);
    if (regionRefusal || refusedTrade) close();
  }
  const refusedKey = refusedTrade && `${refusedTrade.key} ${refusedTrade.quoteId}`;
  useEffect(() => {
    if (refusedKey) requote();
  }, [requote, refusedKey]);

  const isOpen = ticket?.scope === scope;

  const isOwn = sent?.identity === identity && (!pending || sent.quoteId === pending.quoteId);
  const trade = isOwn && sent ? sent.trade : null;
  return {
    /** Null while a saved trade comes first. */
    ticket: isOpen && !pending ? ticket : null,
    isOpen,
    /** A quote that was there before is no answer to the review's own question. */
    isNews: preview !== quoteAtOpen,
    isCurrent: () => latestKey.current === renderKey,
    submission: submitting ? { trade, recovering: recovering || trade === null } : null,
    close,
    /** From here on only a newer quote counts as news. */
    awaitNews: () => setQuoteAtOpen(preview),
    open(): void {
      const token = {};
      liveToken.current = token;
      setTicket({ scope, token, attempted: false });
      setQuoteAtOpen(preview);
    },
    /** Submits what was opened, unless the review has ended since. */
    attempt(submit: () => boolean): boolean {
      if (!ticket || pending || liveToken.current !== ticket.token || !submit()) return false;
      setTicket({ ...ticket, attempted: true });
      return true;
    },
    /** Notes what was sent: nothing of its own when a saved trade was taken up again. */
    noteSent(own: SentTrade): void {
      // A review from before must not come back, ready to buy what was only asked about.
      if (pending) close();
      setRecovering(pending !== null);
      setSent(pending ? null : { identity, quoteId: preview?.quoteId, trade: own });
    },
  };
}

export function submissionDetails(
  action: 'buy' | 'sell',
  venue: string,
  preview: AggQuote | null,
): TradeSubmissionDetails {
  const { estimatedShares, estimatedAvgPrice, subtotalUsd } = preview?.quote ?? {};
  return {
    action,
    venue,
    amountAtomic: preview?.amountAtomic ?? null,
    estimate: {
      shares: estimatedShares ?? null,
      averagePrice: estimatedAvgPrice ?? null,
      valueUsd: subtotalUsd ?? null,
    },
  };
}
