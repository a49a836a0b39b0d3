/*
 * Joins the route, the account, the market record and the quote into one object for the form, the
 * footer and the review. Amount and venue make the selection, the selection gets a quote, quote
 * and account decide canSubmit, and buyTexts puts the outcome into words. setAmount and setVenue
 * start the round again. The venue choice and the learned venues carry a sheetKey, so they lapse
 * when the identity, market, side or start venue changes.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useMarketRecord } from '../../markets/marketRecord';
import { matchedVenueIds } from '../../markets/venues';
import { executionReady } from '../../money/evidence';
import type { AggQuote, TradeSelection } from '../../money/quote';
import { QUOTE_SEED_MARGIN_MS } from '../../money/quoteChecks';
import { executableTrade } from '../../money/tradeAmounts';
import { ROUND_BUY_MARGIN_MS, roundBuysClosed } from '../../rounds/roundRules';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { useAggTrading } from '../../trading/useAggTrading';
import { useBuyQuote } from '../../trading/useBuyQuote';
import { useStableValue } from '../../ui/Image';
import { useQuoteRetry } from '../useQuoteRetry';
import { useRedrawAt } from '../useRedrawAt';
import { buyBalance } from './buyBalance';
import { buyNames } from './buyNames';
import { readBuyParams, type TradeBuyParams } from './buyParams';
import { buyTexts } from './buyTexts';
import { learnVenues, noVenues, quoteFillVenues, singleVenues } from './quotedVenues';
import { useCashbackLabel } from './useCashbackLabel';

/**
 * No quote, or one without an expiry time, counts as in time. A quote that expires exactly at the
 * margin doesn't.
 */
const inTime = (quote: AggQuote | null, now: number): boolean =>
  typeof quote?.expiresAtMs !== 'number' || quote.expiresAtMs > now + QUOTE_SEED_MARGIN_MS;

/** What the buy sheet has to offer: the typed amount, the quote for it, and what stands in the way. */
export function useBuyOffer() {
  const target = readBuyParams(useLocalSearchParams<TradeBuyParams>());
  const { identity } = useSignedIn();
  const { conditionId, outcomeIndex, startVenue, onlyVenue, roundEndMs } = target;
  // The id is lowercased so that a different letter case doesn't discard the venue choice.
  const sheetKey = JSON.stringify([identity, conditionId.toLowerCase(), outcomeIndex, startVenue]);

  const [amount, setAmount] = useState(target.amount);
  const [choice, setChoice] = useState({ sheetKey: '', venue: 'all' });
  // A choice made under another key is ignored, not cleared; the start venue applies until a new
  // choice is made.
  const venue = choice.sheetKey === sheetKey ? choice.venue : startVenue;
  const selection: TradeSelection = { conditionId, outcomeIndex, amountUsd: amount, venue };

  const trading = useAggTrading({ recentAccount: true });
  const { account, submitting, pending, regionRefusal, refusedTrade, onRestriction } = trading;
  const quote = useBuyQuote(selection, submitting);
  useEffect(() => onRestriction(quote.errorCode), [onRestriction, quote.errorCode]);
  const retrying = useQuoteRetry(quote);

  // A quote that the server refused is never offered again.
  const refusedId = (regionRefusal ?? refusedTrade)?.quoteId;
  // The Boolean test keeps two missing ids from matching, which would mark an absent quote as
  // refused.
  const previewRefused = Boolean(refusedId) && quote.preview?.quoteId === refusedId;
  const preview = previewRefused ? null : quote.preview;

  // Passing time alone causes no render, so one is asked for at the moments when the answers
  // change: when the quote reaches its expiry margin and when the round stops taking purchases.
  const redraw = useRedrawAt([
    typeof preview?.expiresAtMs === 'number' ? preview.expiresAtMs - QUOTE_SEED_MARGIN_MS : null,
    roundEndMs && roundEndMs - ROUND_BUY_MARGIN_MS,
  ]);
  // Read once per render, so that expiry, round and readiness are judged by the same moment.
  const now = serverNow();

  const { value: market = null } = useMarketRecord(conditionId);
  const [quoted, setQuoted] = useState(noVenues);
  // React allows a component to set its own state while rendering, but the condition must then
  // turn false or it would loop. learnVenues stores this very preview and key, which ends it after
  // one pass.
  if (preview && (quoted.quote !== preview || quoted.sheetKey !== sheetKey)) {
    setQuoted(learnVenues(quoted, sheetKey, preview));
  }
  // The current venue is always added, so the picker can't lack its own selection. The Set removes
  // repeats and keeps "all" in front.
  const options = useStableValue(
    onlyVenue
      ? [onlyVenue]
      : [
          ...new Set([
            'all',
            ...singleVenues(matchedVenueIds(market, now)),
            ...(quoted.sheetKey === sheetKey ? quoted.venues : []),
            ...quoteFillVenues(preview?.quote ?? null),
            venue,
          ]),
        ],
  );

  const roundClosed = roundBuysClosed(roundEndMs, now);
  const busy = submitting || pending !== null;
  const isExecutable = account !== null && executableTrade(account, preview, selection, now);
  // A pending trade skips the tests for restriction and for an executable quote, which apply to
  // new trades only.
  const canSubmit =
    trading.usable &&
    !submitting &&
    (pending !== null || (trading.accountRestricted !== true && isExecutable));
  const balance = buyBalance(trading, amount, quote.refusal);
  const texts = buyTexts({
    trading,
    quote,
    preview,
    previewRefused,
    amount,
    balance,
    venue,
    options,
    onlyVenue,
    roundClosed,
    canSubmit,
    now,
  });

  // inputKey changes with the typed amount but not with a venue picked in the sheet. needsFunds
  // holds only while the shortage is what stands in the way: a busy trade, an account or trading
  // error, a closed round or a region refusal of this quote turns it off.
  return {
    target,
    identity,
    inputKey: JSON.stringify([sheetKey, amount]),
    names: buyNames(target, market, preview),
    market,
    amount,
    setAmount,
    venue,
    setVenue: (next: string) => setChoice({ sheetKey, venue: next }),
    options,
    selection,
    trading,
    cashback: useCashbackLabel(identity, trading.userId),
    quote,
    retrying,
    preview,
    balance,
    roundClosed,
    busy,
    ready: executionReady(account, now),
    isExecutable,
    canSubmit,
    clearOfExpiry: inTime(preview, now),
    needsFunds:
      balance.shortUsd !== null &&
      !busy &&
      !texts.accountError &&
      !trading.error &&
      !roundClosed &&
      !(previewRefused && regionRefusal),
    texts,
    redraw,
  };
}

export type BuyOffer = ReturnType<typeof useBuyOffer>;
