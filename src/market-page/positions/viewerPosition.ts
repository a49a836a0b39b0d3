/*
 * Works out which of the viewer's positions belong to a market or to the other lines of its game.
 * `readViewerAccount` fetches the person, the funding authority and the snapshot;
 * `loadViewerPosition` takes that account, or one begun earlier, and has `bindAll` tie the
 * positions to markets. The sign-in guard captured at the start is checked again after the waits,
 * so a read that has been overtaken ends in null. A failure while the read is still wanted
 * rejects, and a result with possible gaps carries `stale`.
 */
import { isConditionId } from '../../lib/conditionId';
import { isRecord } from '../../lib/record';
import { sameText } from '../../lib/sameText';
import { isFigure } from '../../lib/shape';
import type { Holding } from '../../markets/holding';
import { capturePushAuth, isCurrentPushGuard, type PushAuthGuard } from '../../push/session';
import { getMe } from '../../server/endpoints/accounts';
import { getMarket } from '../../server/endpoints/markets';
import { getAggInsights, getLegacyBalance } from '../../server/endpoints/trading';
import type { AggPosition, InsightsOrder, InsightsSnapshot } from '../../server/records/insights';
import type { MarketDetail } from '../../server/records/markets';
import { serverNow } from '../../server/serverClock';
import {
  bindAgg,
  bindLadderRow,
  type GameLine,
  linesFor,
  merged,
  type PositionBinding,
} from './positionBinding';
import { activeLegs, isLadder, venueMatch } from './positionProofs';

type IsCurrent = () => boolean;

export type ViewerAccount = {
  userId: string;
  fundingAuthority: string;
  /** Only of accounts whose money runs over all venues. */
  snapshot: InsightsSnapshot | null;
};

export type ViewerAccountRead = { guard: PushAuthGuard; result: Promise<ViewerAccount> };

/** What the viewer holds of a market, and on the other lines of its game. */
export type ViewerPosition = {
  userId: string;
  guard: PushAuthGuard;
  positions: Holding[];
  /** The one position in the market itself; null with none, and with several. */
  position: Holding | null;
  /** Something may be missing. */
  stale?: true;
};

type Options = {
  now?: () => number;
  isCurrent?: IsCurrent;
  account?: ViewerAccountRead;
  lines?: readonly GameLine[];
};

const AT_ONCE = 4;

/** Lets no request leave once the person, the market or the page has changed. */
export const onlyWhile = (isCurrent: IsCurrent) => ({
  beforeDispatch: () => {
    if (!isCurrent()) throw new Error('Viewer read is no longer current');
  },
});

/**
 * A missing balance record gives undefined here and so fails as a mismatch too.
 */
function checkOwner(userId: unknown, owner: string | null): void {
  if (userId !== owner) throw new Error('Account mismatch');
}

export function readViewerAccount({
  isCurrent = () => true,
}: {
  isCurrent?: IsCurrent;
} = {}): ViewerAccountRead | null {
  const guard = capturePushAuth();
  const identity = guard?.identity;
  if (!guard || !identity || !isCurrent()) return null;
  const options = onlyWhile(() => isCurrent() && isCurrentPushGuard(guard));
  async function read(owner: string): Promise<ViewerAccount> {
    // The guard already names the owner, so both requests can run at once; the snapshot has to
    // wait for the authority.
    const [{ userId }, balance] = await Promise.all([
      getMe(options),
      getLegacyBalance(owner, options),
    ]);
    checkOwner(userId, owner);
    checkOwner(balance?.userId, userId);
    const fundingAuthority = balance?.fundingAuthority ?? '';
    const snapshot = fundingAuthority === 'agg' ? await getAggInsights('lifetime', options) : null;
    return { userId, fundingAuthority, snapshot };
  }
  const result = read(identity);
  // Nobody may come to wait for it.
  result.catch(() => undefined);
  // The guard travels with the promise so that a later load can tell whether the account was read
  // under its own sign-in.
  return { guard, result };
}

export const sameGuard = (a: PushAuthGuard, b: PushAuthGuard) =>
  a.authEpoch === b.authEpoch && a.identity === b.identity && a.version === b.version;

/** Two positions under one key can't be told apart. */
function keyOf({ conditionId, outcome, positionId, agg }: Holding): string {
  // Empty legs are left out and the rest sorted, so the same legs in another order give the same
  // key. Without any, `positionId` stands in.
  const legs = (agg?.venues ?? [])
    .filter(({ size }) => size > 0)
    .map((leg) => JSON.stringify([leg.venue, leg.venueMarketId, leg.venueMarketOutcomeId]))
    .sort();
  const own = JSON.stringify(['polymarket', null, positionId]);
  return JSON.stringify([conditionId, outcome, legs.length > 0 ? legs : [own]]);
}

/** A market that doesn't tell counts as tradeable, as on its page. */
const asOpen = (market: MarketDetail): MarketDetail => ({
  ...market,
  tradeable: market.tradeable ?? true,
});

/**
 * Carries either a finished binding or the id of a market still to be read.
 */
type Candidate = {
  agg: AggPosition;
  bound?: PositionBinding | null;
  /** The market that must be read before it can be bound. */
  marketId?: string;
  isLine?: boolean;
};

function candidatesOf(
  agg: AggPosition,
  market: MarketDetail,
  lines: readonly GameLine[] | undefined,
  now: number,
): Candidate[] {
  // Null legs rule the position out altogether.
  const active = activeLegs(agg);
  if (!active) return [];
  if (!isLadder(market)) {
    const bound = bindAgg(agg, market, now);
    if (bound) return [{ agg, bound }];
    // One position may yield several candidates here, one per possible line; `bindAll` settles
    // which of them holds.
    return linesFor(agg, lines, market.conditionId).map((marketId) => ({
      agg,
      marketId,
      isLine: true,
    }));
  }
  const [row, ...others] = market.outcomes.filter(
    (each) =>
      isConditionId(each.id) &&
      active.legs.some(
        ({ venue, venueMarketId }) => venueMatch(each, now, venue)?.venueMarketId === venueMarketId,
      ),
  );
  // A position that fits no row, or two of them, is dropped, since choosing a row would be a
  // guess.
  if (!row?.id || others.length > 0) return [];
  const bound = bindLadderRow(agg, market, row, now);
  // This candidate isn't marked `isLine`, so a failed read of the row's market rejects the whole
  // load.
  return [bound ? { agg, bound } : { agg, marketId: row.id.toLowerCase() }];
}

/**
 * `ofLines` recognises positions by object identity, so the holdings must not be copied between
 * here and the split in `loadViewerPosition`.
 */
type Bound = { bindings: PositionBinding[]; ofLines: Set<Holding>; stale: boolean };

/** Null once the read is no longer wanted. */
async function bindAll(
  positions: readonly AggPosition[],
  orders: readonly InsightsOrder[],
  market: MarketDetail,
  { lines, now, isCurrent }: Required<Pick<Options, 'now' | 'isCurrent'>> & Options,
): Promise<Bound | null> {
  // Keeps promises rather than results, so candidates in the same batch share one request for a
  // market. A failed read is shared as well.
  const markets = new Map<string, Promise<MarketDetail>>();
  const marketOf = (id: string) => {
    const reading =
      markets.get(id) ?? getMarket(id, undefined, { own: true, ...onlyWhile(isCurrent) });
    markets.set(id, reading);
    return reading;
  };
  const bindings: PositionBinding[] = [];
  // Kept apart until all candidates are through, because a second line that binds makes the first
  // one doubtful.
  const onLines = new Map<AggPosition, PositionBinding[]>();
  let stale = false;

  async function bind({ agg, bound, marketId, isLine }: Candidate) {
    if (bound || !marketId) return bound;
    try {
      const read = await marketOf(marketId);
      // A reply about a different market is discarded.
      return sameText(read.conditionId, marketId) ? bindAgg(agg, asOpen(read), now()) : null;
    } catch (error) {
      if (!isLine) throw error;
      stale = true;
      return null;
    }
  }

  const candidates = positions.flatMap((agg) => candidatesOf(agg, market, lines, now()));
  // Nine candidates go as batches of four, four and one. Checking between batches keeps the later
  // ones from starting once the read is unwanted.
  for (let at = 0; at < candidates.length; at += AT_ONCE) {
    const slice = candidates.slice(at, at + AT_ONCE);
    const found = await Promise.all(slice.map(bind));
    if (!isCurrent()) return null;
    for (const [place, { agg, isLine }] of slice.entries()) {
      const binding = found[place];
      if (!binding) continue;
      if (isLine) onLines.set(agg, [...(onLines.get(agg) ?? []), binding]);
      else bindings.push(merged(binding, orders));
    }
  }
  const ofLines = new Set<Holding>();
  for (const [only, ...others] of onLines.values()) {
    // If a position fits two lines, neither is listed; if one of the two reads binds and the other
    // gives null, the one that binds is kept.
    if (!only || others.length > 0) continue;
    const binding = merged(only, orders);
    bindings.push(binding);
    ofLines.add(binding.position);
  }
  return { bindings, ofLines, stale };
}

/**
 * Null means the list may have gaps, which makes the result stale; an empty array means that
 * nothing is held.
 */
function positionsIn(snapshot: InsightsSnapshot): AggPosition[] | null {
  const { coverage, positions } = snapshot;
  const isComplete = coverage?.positions?.complete === true && Array.isArray(positions);
  return isComplete ? positions.filter(isRecord) : null;
}

export async function loadViewerPosition(
  market: MarketDetail,
  options: Options = {},
): Promise<ViewerPosition | null> {
  const { now = serverNow, lines } = options;
  const guard = capturePushAuth();
  const isCurrent = () => (options.isCurrent?.() ?? true) && isCurrentPushGuard(guard);
  if (!guard?.identity || !isCurrent()) return null;
  if (!isConditionId(market.conditionId) || !Array.isArray(market.outcomes)) return null;

  try {
    const given = options.account;
    // An account begun under another sign-in is passed over and read anew.
    const account =
      given && sameGuard(given.guard, guard) ? given : readViewerAccount({ isCurrent });
    if (!account) return null;
    const { userId, fundingAuthority, snapshot } = await account.result;
    if (!isCurrent()) return null;
    checkOwner(userId, guard.identity);
    if (fundingAuthority !== 'agg' || !snapshot) {
      // No `stale` here: for such an account the empty list is a definite answer.
      return { userId, guard, positions: [], position: null };
    }
    checkOwner(snapshot.userId, userId);
    if (snapshot.source !== 'agg' || snapshot.timeframe !== 'lifetime') {
      throw new Error('Invalid position source');
    }

    const held = positionsIn(snapshot);
    const orders = Array.isArray(snapshot.orders) ? snapshot.orders.filter(isRecord) : [];
    const bound = await bindAll(held ?? [], orders, asOpen(market), { lines, now, isCurrent });
    if (!bound) return null;

    // The authority is read again after the markets, because the snapshot counts only if the money
    // stayed in the same system throughout.
    const balance = await getLegacyBalance(userId, onlyWhile(isCurrent));
    if (!isCurrent()) return null;
    checkOwner(balance?.userId, userId);
    if (balance?.fundingAuthority !== fundingAuthority) {
      throw new Error('Account authority changed');
    }

    // Taken after the last wait, as a match that was valid when bound may have run out since; one
    // that ends exactly now is dropped too.
    const atEnd = now();
    // Keys cover the expired bindings as well, which keeps the indexes aligned and lets an expired
    // twin still count. With keys a, b, a, both a's go and b stays.
    const keys = bound.bindings.map(({ position }) => keyOf(position));
    const positions = bound.bindings
      .filter(
        ({ expiresAt }, at) =>
          expiresAt > atEnd && keys.indexOf(keys[at] ?? '') === keys.lastIndexOf(keys[at] ?? ''),
      )
      .map(({ position }) => position);
    const own = positions.filter((position) => !bound.ofLines.has(position));
    // Once matches have run out, finding no position of the market's own proves nothing, so that
    // case is stale.
    const hasExpired = market.outcomes.some(
      ({ matchesExpiresAtMs: end }) => isFigure(end) && end <= atEnd,
    );
    const isStale = !held || bound.stale || (own.length === 0 && hasExpired);
    return {
      userId,
      guard,
      positions,
      position: own.length === 1 ? (own[0] ?? null) : null,
      ...(isStale && { stale: true }),
    };
  } catch (error) {
    // Errors thrown by `onlyWhile` after a change of person or page end here as null.
    if (!isCurrent()) return null;
    throw error;
  }
}
