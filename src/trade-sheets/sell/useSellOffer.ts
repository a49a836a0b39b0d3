/*
 * Works out on each render what the sell sheet shows and can do. The route's target and the
 * verified outcome make up sheetKey; with the venue it becomes the scope of the quote and of the
 * share recovery. Each new preview of a sale that isn't fixed teaches where shares are held, and
 * that feeds the share count for the chosen venue back into the quote. Choice and learned venues
 * are stored along with their sheetKey, so they lapse by themselves when it changes. The handlers
 * type, pick and chooseVenue do nothing during a submission.
 */
import { useEffect, useState } from 'react';
import { useMarketRecord } from '../../markets/marketRecord';
import { executionReady } from '../../money/evidence';
import type { AggQuote } from '../../money/quote';
import { QUOTE_SEED_MARGIN_MS } from '../../money/quoteChecks';
import { executableTrade } from '../../money/tradeAmounts';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { matchStartedWithoutBook } from '../../trading/matchStart';
import { sellPickerVenues } from '../../trading/sellLegs';
import type { SellMode } from '../../trading/sellSizing';
import { useAggTrading } from '../../trading/useAggTrading';
import { useDollarSellQuote } from '../../trading/useDollarSellQuote';
import { useMatchStart } from '../../trading/useMatchStart';
import { useQuoteRetry } from '../useQuoteRetry';
import { useRedrawAt } from '../useRedrawAt';
import { useRouteTexts } from '../useRouteTexts';
import { learnHeldVenues, noHeldVenues } from './heldVenues';
import { heldSideLabel, saleNames } from './saleNames';
import { readSellParams, type SellParam, type SellTarget, sellableTogether } from './sellParams';
import { sellTexts } from './sellTexts';
import { useHeldOutcome } from './useHeldOutcome';
import { useHeldRecord } from './useHeldRecord';
import { useHeldRecovery } from './useHeldRecovery';

const NO_BOOK = 'no_orderbooks';

/** The venue's own id of what is sold there. */
function outcomeIdAt({ legs, heldOutcomeId }: SellTarget, venue: string): string | null {
  // The leg at this venue has the more exact id; the holding's own id serves where no leg matches,
  // as it may for 'all'.
  const leg = legs.find((each) => each.venue === venue);
  return leg?.venueMarketOutcomeId ?? heldOutcomeId;
}

/** What the sell sheet has to offer: the wished sale, its quote, and what stands in the way. */
export function useSellOffer() {
  const target = readSellParams(useRouteTexts<SellParam>());
  const { conditionId, heldOutcomeId, exit, fixed, legs, startVenue } = target;
  const { identity } = useSignedIn();
  const outcome = useHeldOutcome(target);
  // With a venue's own id the sale goes by that id, so the index is 0 at once. Otherwise it stays
  // null until the market's record has proved the side.
  const verifiedIndex = heldOutcomeId ? 0 : (outcome.verified?.index ?? null);
  // Lets a quote start before the proof is in, and is dropped if the proof fails. It never
  // suffices for submitting a new sale, which needs verifiedIndex.
  const hint = outcome.error ? null : target.outcomeIndex;
  const outcomeIndex = verifiedIndex ?? hint;

  // Holds what makes this another sale. If the proof turns a hinted 1 into 0, the key changes too,
  // and what was chosen or learned for the wrong side no longer counts.
  const sheetKey = JSON.stringify([
    identity,
    conditionId,
    outcomeIndex,
    heldOutcomeId,
    exit,
    startVenue,
  ]);
  const [choice, setChoice] = useState({ sheetKey: '', venue: 'all' });
  // A choice made under another key is ignored rather than reset, which needs no effect and no
  // extra render.
  const chosen = choice.sheetKey === sheetKey ? choice.venue : startVenue;
  const venue = fixed ? startVenue : chosen;
  // A route with amountUsd "25" opens in dollars with 25 filled in; without it the wish is to sell
  // the maximum.
  const [wish, setWish] = useState<{ mode: SellMode; amount: string }>({
    mode: target.amountUsd === null ? 'max' : 'dollars',
    amount: target.amountUsd ?? '',
  });

  const trading = useAggTrading({ recentAccount: true });
  const { account, submitting, pending, onRestriction } = trading;
  const busy = submitting || pending !== null;

  const [learned, setLearned] = useState(noHeldVenues);
  const legVenues = legs.map((leg) => ({ venue: leg.venue, availableShares: leg.shares }));
  // Learned venues outrank the route's legs, even as an empty list, because an empty array is
  // truthy. Only another key or null falls back to the legs.
  const heldVenues = (learned.sheetKey === sheetKey && learned.venues) || legVenues;
  // Undefined if the venue isn't listed. The quote is then sized by all legs together for a whole
  // holding, or else by the shares from the route.
  const atVenue = heldVenues.find((held) => held.venue === venue)?.availableShares;
  const isWholeHolding = venue === 'all' && legs.length > 0;
  const outcomeId = outcomeIdAt(target, venue);
  const legIds = legs.map((leg) => leg.venueMarketOutcomeId);

  const scope = JSON.stringify([sheetKey, venue, 'sell']);
  const sale = useDollarSellQuote(
    {
      conditionId: outcomeIndex === null ? '' : conditionId,
      outcomeIndex: outcomeIndex ?? 0,
      venue,
      ...(outcomeId && { venueMarketOutcomeId: outcomeId }),
      ...(exit && { positionExit: true }),
      ...(isWholeHolding && { heldOutcomeIds: legIds }),
      ...(legs.length > 0 && { heldVenues: legs.map((leg) => leg.venue) }),
    },
    scope,
    atVenue ?? (isWholeHolding ? target.legShares : target.shares),
    wish.amount,
    wish.mode,
    busy,
  );
  const { quoteState } = sale;
  const { refusal, errorCode } = quoteState;
  const retrying = useQuoteRetry(quoteState);
  useEffect(() => onRestriction(errorCode), [onRestriction, errorCode]);

  // A quote that the server refused is never offered again.
  const refusedId = (trading.regionRefusal ?? trading.refusedTrade)?.quoteId;
  // Without the check for an id, having neither a refusal nor a preview would compare undefined
  // with undefined and count as refused.
  const isRefused = Boolean(refusedId) && sale.preview?.quoteId === refusedId;
  const preview = isRefused ? null : sale.preview;
  // State set during render makes React render again at once. The new record stores this very
  // preview and key, so the condition is false on the next pass; leaving either out would loop.
  if (preview && !fixed && (learned.quote !== preview || learned.sheetKey !== sheetKey))
    setLearned(learnHeldVenues(learned, sheetKey, preview));

  // The same shortage can arrive as an error code or as a refusal's status.
  const insufficient =
    errorCode === 'AGG_INSUFFICIENT_POSITION' ||
    refusal?.providerStatus === 'insufficient_position';
  // One known id is enough; otherwise the ids of the verified outcome at its venues are read.
  const ownIds = outcomeId ? [outcomeId] : (outcome.verified?.outcomeIds ?? []);
  const recovery = useHeldRecovery({
    scope,
    outcomeIds: isWholeHolding ? legIds : ownIds,
    insufficient,
    requestedShares: sale.requestedShares,
    // Asks for a new quote with the shares just read. A count over several legs is first brought
    // to a step that one sale can name.
    onHeld: (shares) =>
      sale.refresh({ held: isWholeHolding ? sellableTogether(legs, shares) : shares }),
  });

  const seen: AggQuote | null = quoteState.preview;
  // A missing order book may show in the refusal or in either field of the last preview, even one
  // that is no longer offered.
  const noBook = [refusal?.providerStatus, seen?.providerStatus, seen?.reason].includes(NO_BOOK);
  // The start of the match is looked up only if there is no book and the route didn't bring a
  // time.
  const foundStart = useMatchStart(target.buyOrderId, noBook && target.gameStartMs === null);
  const expiresAt = preview?.expiresAtMs ?? null;
  // The quote counts as spent a margin before it expires. As the clock is read during render, this
  // moment also goes to useRedrawAt; clearOfExpiry can't change without a new render.
  const lastMoment = expiresAt === null ? null : expiresAt - QUOTE_SEED_MARGIN_MS;
  const redraw = useRedrawAt([lastMoment]);
  const now = serverNow();

  const ready = executionReady(account, now);
  const isExecutable =
    account !== null && sale.input !== null && executableTrade(account, preview, sale.input, now);
  // Only a definite true restricts, so an unknown state doesn't. An exit is allowed even then.
  const mayTrade = trading.accountRestricted !== true || exit;
  // The quote must have been asked for the proven side: one requested on a hint of 1 can't be
  // submitted once the proof says 0.
  const isVerified = verifiedIndex !== null && verifiedIndex === sale.input?.outcomeIndex;
  // A pending trade needs neither a fresh quote nor a proven side to go on, while a new sale needs
  // all three conditions.
  const canSubmit =
    trading.usable && !submitting && (pending !== null || (mayTrade && isVerified && isExecutable));
  const regionText = isRefused ? (trading.regionRefusal?.message ?? null) : null;
  const held = useHeldRecord(trading.userId, heldOutcomeId);
  // A holding tells no category, not always a picture, and of its side only a word.
  const { value: market } = useMarketRecord(held?.conditionId, { own: true });
  // A verified outcome is taken whole. Otherwise the record is pieced together from the holding
  // and its market, with the holding's own picture first.
  const record = outcome.verified ?? {
    sideLabel: market && held ? heldSideLabel(market, held) : null,
    imageUrl: held?.imageUrl || market?.imageUrl,
    category: market?.category,
  };
  // The outcome is looked up again only if that had failed. After a shortage the held shares are
  // read first, and onHeld then refreshes the quote with the right count.
  const refreshSale = () => {
    outcome.again();
    if (insufficient) recovery.recover();
    else sale.refresh();
  };
  return {
    target,
    identity,
    names: saleNames(target, record),
    wish,
    reviewScope: JSON.stringify([sheetKey, wish.mode, wish.amount]),
    verifiedIndex,
    venue,
    outcomeId,
    options: sellPickerVenues({ venue, heldVenues, fixed }),
    heldVenues,
    /** Every venue that holds shares is among the options. */
    legsKnown:
      legs.length > 0 ||
      startVenue === 'all' ||
      (learned.sheetKey === sheetKey && learned.complete),
    trading,
    sale,
    retrying,
    preview,
    shortfall: wish.mode === 'max' && preview && !insufficient ? sale.maxShortfall : null,
    refusal,
    insufficient,
    gone: recovery.gone,
    ready,
    canSubmit,
    isExecutable,
    clearOfExpiry: lastMoment === null || lastMoment > now,
    texts: sellTexts({
      trading,
      sale,
      preview,
      regionText,
      ready,
      mayTrade,
      canSubmit,
      verifiedIndex,
      positionError: outcome.error,
      checkingShares: recovery.checking,
      gone: recovery.gone,
      matchStarted:
        !regionText && matchStartedWithoutBook(noBook, target.gameStartMs ?? foundStart, now),
    }),
    // Typing always switches to dollars, also from 'max'. After a shortage it reads the held
    // shares again as well, since the earlier count was wrong.
    type(amount: string): void {
      if (submitting) return;
      setWish({ mode: 'dollars', amount });
      trading.refreshIfStale();
      if (insufficient) recovery.recover();
    },
    // Clears the typed amount, so that going back to dollars doesn't bring an old figure with it.
    pick(mode: SellMode): void {
      if (submitting) return;
      setWish({ mode, amount: '' });
      trading.refreshIfStale();
    },
    // Returns whether the venue was taken. A fixed sale, a running submission or a venue outside
    // the current options leaves everything as it was.
    chooseVenue(next: string): boolean {
      if (submitting || fixed || !sellPickerVenues({ venue, heldVenues, fixed }).includes(next))
        return false;
      setChoice({ sheetKey, venue: next });
      trading.refreshIfStale();
      return true;
    },
    refreshSale,
    redraw,
  };
}

export type SellOffer = ReturnType<typeof useSellOffer>;
