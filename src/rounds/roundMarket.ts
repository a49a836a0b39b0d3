/*
 * Decides whether a market is the up-or-down market of the round that runs now. The round is
 * worked out anew from the clock and compared with the given window, then the market's identity,
 * state and two sides are checked in turn. One mismatch gives null; otherwise the same object
 * comes back.
 */
import { isConditionId } from '../lib/conditionId';
import { sameText } from '../lib/sameText';
import type { MarketOutcome, MarketSummary } from '../server/records/markets';
import type { RoundLength } from './roundLengths';
import { type RoundWindow, roundWindow } from './roundRules';

const isTokenId = (id = '') => /^(?:0|[1-9]\d{0,77})$/.test(id);
/**
 * Null passes as a value not known; both ends of the range are allowed, so 0 and most itself pass.
 */
const isWithin = (value: number | null, most: number) =>
  value === null || (Number.isFinite(value) && value >= 0 && value <= most);

const isSide = ({ id, name, probability, priceCents }: MarketOutcome, side: string) =>
  sameText(name, side) && isTokenId(id) && isWithin(probability, 1) && isWithin(priceCents, 100);

/** The market itself if it is that of the round which runs now, and can be traded; else null. */
export function roundMarketOf<Market extends MarketSummary>(
  coin: string,
  length: RoundLength,
  market: Market | null | undefined,
  window: RoundWindow,
  conditionId: string,
  nowMs: number,
): Market | null {
  const { slug, startMs, endMs } = roundWindow(coin, length, nowMs);
  // A window kept past its end is refused here, even if the market fits it.
  const isLive = window.slug === slug && window.startMs === startMs && window.endMs === endMs;
  if (!isLive || !market || !isConditionId(conditionId)) return null;

  const { kind, tradeable, winner, venues, event, outcomes } = market;
  const isNamed =
    sameText(market.conditionId, conditionId) &&
    market.slug === slug &&
    market.closesAtMs === endMs;
  const isOpen = kind === 'binary' && tradeable === true && !winner;
  if (!isNamed || !isOpen) return null;

  // Missing venues count as a refusal, a missing event does not.
  const standsAlone = venues?.includes('polymarket') && (!event || event.marketCount === 1);
  // The order matters: Up must come first, and a third outcome is refused.
  const [up, down, ...more] = outcomes ?? [];
  const hasSides =
    up &&
    down &&
    more.length === 0 &&
    isSide(up, 'up') &&
    isSide(down, 'down') &&
    up.id !== down.id;
  return standsAlone && hasSides ? market : null;
}
