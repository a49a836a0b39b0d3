/*
 * Keeps a quote ready for the venue that the review suggests. The review yields that venue and the
 * figures its row shows; both go with the other parameters to a controller, which does the
 * fetching. The caller gets take, touch and halt in one object that stays the same across renders
 * and reaches the controller through a ref.
 */
import { useEffect, useMemo, useRef } from 'react';
import { buyQuoteKey } from '../money/quoteState';
import { getBuyQuote } from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import { useLatest } from '../ui/useLatest';
import { buildTradeVenueReview, warmVenueFor } from './venueReview';
import type { TradeVenueReviewInput } from './venueReviewTypes';
import type { SeenRow, WarmEvidence } from './warmEvidence';
import {
  createWarmQuoteController,
  type WarmQuoteParams,
  type WarmTake,
} from './warmQuoteController';

type Props = Pick<WarmQuoteParams, 'scope' | 'input' | 'enabled'> &
  Partial<Pick<WarmQuoteParams, 'locked' | 'blocked' | 'session'>> & {
    review: TradeVenueReviewInput | null;
  };

/**
 * Works the review out anew at the server's present time. Without a review both parts are null,
 * and the evidence is also null when no row belongs to the suggested venue.
 */
function suggestionOf(review: TradeVenueReviewInput | null): {
  venue: string | null;
  evidence: WarmEvidence | null;
} {
  const model = review && buildTradeVenueReview(review, serverNow());
  const venue = model && warmVenueFor(model);
  const row = model?.rows.find((shown) => shown.venue === venue);
  const evidence = row
    ? {
        status: row.status,
        estimatedAvgPrice: row.quote?.estimatedAvgPrice ?? null,
        estimatedShares: row.quote?.estimatedShares ?? null,
      }
    : null;
  return { venue, evidence };
}

/** Has the quote at hand of the venue that the review suggests to change to. */
export function useWarmQuote({
  scope,
  input,
  review,
  enabled,
  locked = false,
  blocked = false,
  session = null,
}: Props) {
  const controller = useRef<ReturnType<typeof createWarmQuoteController> | null>(null);
  // While disabled no review is worked out, so the controller is handed neither a venue nor
  // evidence.
  const { venue, evidence } = suggestionOf(enabled ? review : null);
  const params: WarmQuoteParams = {
    scope,
    input,
    venue,
    venues: review?.options ?? [],
    enabled,
    locked,
    blocked,
    session: review ? session : null,
    evidence,
  };
  const latest = useLatest(params);

  useEffect(() => {
    const own = createWarmQuoteController({ fetchQuote: getBuyQuote });
    controller.current = own;
    return () => {
      own.dispose();
      controller.current = null;
    };
  }, []);

  // Evidence is a new object on each render, so it is compared as text; the same venue and prices
  // don't reach setInput twice.
  const shown = JSON.stringify([scope, buyQuoteKey(input), venue, params.venues, evidence]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these tell when the parameters say something new
  useEffect(
    () => controller.current?.setInput(latest.current),
    [shown, enabled, locked, blocked, review?.preview, params.session],
  );

  return useMemo(
    () => ({
      // Null too when there is no controller, as before the mount effect and after unmount.
      take: (selection: WarmQuoteParams['input'], seen?: SeenRow): WarmTake =>
        controller.current?.take(selection, seen) ?? null,
      touch: () => controller.current?.touch(),
      halt: () => controller.current?.halt(),
    }),
    [],
  );
}
