/*
 * Builds the holder rows and the one-line summary from server replies. holdersOf picks the lists
 * that belong to a market or its ladder, drops blocked people and ranks the rest; holdersFor then
 * takes one list by its key and adds or renames the viewer. withNotes attaches posts to rows by
 * account. Lists and replies are looked up by lower-case keys, which the caller must have used
 * when filling the replies. Apart from the cache of recent replies, nothing here keeps state
 * between calls.
 */
import { createBoundedCache } from '../../lib/boundedCache';
import { sameText } from '../../lib/sameText';
import { isFigure } from '../../lib/shape';
import type { Holding, ReasonText } from '../../markets/holding';
import type { TradersSummary } from '../../markets/types';
import { displayChange, displayMoney } from '../../money/format';
import { sideOf } from '../../money/marketSides';
import type { ModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import type { MarketHolder, MarketHolders, MarketNote } from '../../server/records/markets';
import { marketPositionView } from '../positions/positionViews';
import type { HolderRow } from './HolderLine';

type LadderRows = readonly { id: string; name: string }[];

/** The replies of the last minute, by keys of the caller's own. */
export const { get: recentHolders, set: rememberHolders } = createBoundedCache<
  string,
  MarketHolders
>({ max: 100, ttlMs: 60_000, byWriting: true });

/**
 * Largest first, since the search takes the first unit that fits.
 */
const UNITS = [
  [1e9, 'B'],
  [1e6, 'M'],
  [1e3, 'K'],
] as const;

const signOf = (value: number) => {
  // Negative zero equals zero too, so an amount rounded up from just below it gets no sign.
  if (value === 0) return '';
  return value > 0 ? '+' : '-';
};

export function holderPnl(
  usd: number | null | undefined,
  percent?: number | null,
): HolderRow['pnl'] {
  if (!isFigure(usd)) return undefined;
  // Rounding to cents comes before the sign and the flags: -0.004 becomes a neutral zero instead
  // of a loss of $0.00.
  const amount = Math.round(usd * 100) / 100;
  const size = Math.abs(amount);
  const sign = signOf(amount);
  // The unit is chosen by size, whatever the sign: -1234.5 finds K, is divided to 1.2345 and shows
  // as -$1.2K. Below a thousand nothing is found and the full amount is used.
  const [scale, unit] = UNITS.find(([least]) => size >= least) ?? [];
  const full = displayChange(amount);
  // The percentage takes its sign before rounding, so -0.004 reads -0.00%.
  const pct = isFigure(percent) ? `${signOf(percent)}${Math.abs(percent).toFixed(2)}%` : undefined;
  return {
    usd: scale ? `${sign}$${(size / scale).toFixed(1).replace('.0', '')}${unit}` : full,
    pct,
    positive: amount >= 0,
    neutral: amount === 0,
    accessibilityLabel: `Unrealized P&L: ${full}${pct ? ` (${pct})` : ''}`,
  };
}

const holderName = ({ murn, name, address }: MarketHolder) =>
  nameOf(murn, name || `${address.slice(0, 6)}…${address.slice(-4)}`);
/**
 * The seed doubles as identity: a user id for an account, an address for anyone else. Code that
 * compares it with a user id must check isMurn as well.
 */
const seedOf = ({ murn, address }: MarketHolder) => murn?.userId ?? address;
const photoOf = ({ murn, avatarUrl }: MarketHolder) => murn?.avatarUrl || avatarUrl || undefined;

export const toDisplay = (holder: MarketHolder, place: number): HolderRow => ({
  name: holderName(holder),
  avatarSeed: seedOf(holder),
  avatarUrl: photoOf(holder),
  rank: place + 1,
  isMurn: Boolean(holder.murn),
  valueUsd: displayMoney(holder.sharesUsd),
  pnl: holderPnl(holder.unrealizedPnlUsd, holder.unrealizedPnlPct),
});

/**
 * An unknown value ranks below every figure, zero included.
 */
const heldUsd = ({ sharesUsd }: MarketHolder) =>
  isFigure(sharesUsd) ? sharesUsd : Number.NEGATIVE_INFINITY;

/** Someone who holds several outcomes counts once, with the largest. */
export function rankHoldersByValue(holders: readonly MarketHolder[]): MarketHolder[] {
  const largest = new Map<string, MarketHolder>();
  for (const holder of holders) {
    const address = holder.address.toLowerCase();
    const known = largest.get(address);
    // On a tie the one met first stays.
    if (!known || heldUsd(holder) > heldUsd(known)) largest.set(address, holder);
  }
  // Equal values are caught first because subtracting two negative infinities gives NaN, which is
  // no valid order.
  return [...largest.values()].sort((a, b) =>
    heldUsd(a) === heldUsd(b) ? 0 : heldUsd(b) - heldUsd(a),
  );
}

export function tradersSummary(
  holders: readonly MarketHolder[],
  total?: number | null,
): TradersSummary | undefined {
  const ranked = rankHoldersByValue(holders);
  const [lead] = ranked;
  if (!lead) return undefined;
  // A total of zero counts as unknown, and the distinct holders are counted instead. The lead is
  // taken off either number: a total of 7 gives 6 others.
  const totalKnown = isFigure(total) && total > 0;
  const shown = ranked.slice(0, 3);
  return {
    lead: holderName(lead),
    others: (totalKnown ? total : ranked.length) - 1,
    avatars: shown.map(photoOf),
    avatarSeeds: shown.map((holder) => seedOf(holder) || holderName(holder)),
    totalKnown,
  };
}

/** Rows that are markets of their own may share a name. */
const holdersKey = (name: string, id?: string): string => (id ?? name).toLowerCase();

/** The lists by the keys of their rows, and one line about them all. */
export function holdersOf(
  replies: ReadonlyMap<string, MarketHolders>,
  conditionId: string,
  ladderRows: LadderRows,
  isBlocked: ModerationSlot['isBlocked'] = () => false,
): { byOutcome: Map<string, HolderRow[]>; traders?: TradersSummary } {
  const listed: { key: string; holders: MarketHolder[] }[] = [];
  const own = replies.get(conditionId.toLowerCase());
  // With several rows each is a market of its own, with its own reply, and contributes one list.
  // With one row or none, the market's own outcomes are listed by name.
  if (ladderRows.length > 1) {
    for (const row of ladderRows) {
      const key = holdersKey(row.name, row.id);
      const outcomes = replies.get(key)?.outcomes ?? [];
      // Where no outcome reads as yes, the first one stands in; a row without a reply is left out.
      const yes = outcomes.find(({ outcomeName }) => sideOf(outcomeName) === 'yes') ?? outcomes[0];
      if (yes) listed.push({ key, holders: yes.holders });
    }
  } else {
    for (const { outcomeName, holders } of own?.outcomes ?? []) {
      listed.push({ key: holdersKey(outcomeName), holders });
    }
  }
  // A holder without an account has no user id to block.
  const isShown = ({ murn }: MarketHolder) => !murn || !isBlocked(murn.userId);
  // Places are numbered over the full list before anyone is dropped. The summary merges a person
  // found in several lists, and for a ladder it gets no total, since one market's total wouldn't
  // cover the others.
  return {
    byOutcome: new Map(
      listed.map(({ key, holders }) => [
        key,
        // The others keep their ranks.
        holders.flatMap((holder, place) => (isShown(holder) ? [toDisplay(holder, place)] : [])),
      ]),
    ),
    traders: tradersSummary(
      listed.flatMap(({ holders }) => holders.filter(isShown)),
      ladderRows.length > 1 ? null : own?.totalHolders,
    ),
  };
}

/**
 * A userId of null matches no row, though a position can still add one.
 */
export type HolderViewer = { userId: string | null; avatarUrl?: string; position: Holding | null };

/** Whether the viewer is one of the row's holders; the other side of a rung has no list. */
function isHolderOf(
  name: string,
  id: string | undefined,
  { conditionId, outcome }: Holding,
): boolean {
  // Without an id the row is an outcome of the market itself, so its name decides. With one, the
  // market must match as well, because rungs may share a name.
  if (!id) return sameText(outcome, name);
  const isListed = sideOf(outcome) === 'yes' || sameText(outcome, name);
  return isListed && sameText(id, conditionId);
}

function ownPnl(position: Holding): HolderRow['pnl'] {
  const { currentPrice, currentValueUsd, unrealizedPnlUsd, avgEntryPrice } = position;
  // A profit is trusted only next to a price or a positive value; otherwise it is treated as
  // unknown.
  const isPriced = isFigure(currentPrice) || (isFigure(currentValueUsd) && currentValueUsd > 0);
  const usd = isPriced && isFigure(unrealizedPnlUsd) ? unrealizedPnlUsd : null;
  const bought = (avgEntryPrice ?? 0) * (position.currentSharesBalance ?? 0);
  const implied = isFigure(currentValueUsd) && usd !== null ? currentValueUsd - usd : 0;
  // The cost is entry price times shares, or else value less profit: a value of 5 with a profit of
  // 1 implies a cost of 4, hence 25%. Without a positive cost there is no percentage, which also
  // avoids dividing by zero.
  const cost = bought > 0 ? bought : implied;
  return holderPnl(usd, usd !== null && cost > 0 ? (usd / cost) * 100 : null);
}

/**
 * Anything smaller at another venue is treated as not held there.
 */
const OTHER_VENUE_SHARES = 0.01;

/** What the viewer holds at other venues is no part of the ranking, which is Polymarket's. */
function elsewhere(position: Holding, reasonText: ReasonText): Partial<HolderRow> | null {
  const { agg, outcome } = position;
  const isElsewhere = agg?.venues.some(
    ({ venue, size }) => venue !== 'polymarket' && size >= OTHER_VENUE_SHARES,
  );
  // Null spreads into nothing, so the caller's row stays as it was built.
  if (!isElsewhere) return null;
  const { venue, summary } = marketPositionView(position, null, reasonText);
  const { pnl, pnlLabel, pnlTone, pnlPercent } = summary;
  // The percentage text gets its sign from the tone; an empty one stays empty instead of becoming
  // a lone sign.
  const isDown = pnlTone === 'down';
  return {
    murnOnly: true,
    detail: `Holds ${outcome || 'this side'} on ${venue || 'another venue'}`,
    pnl:
      pnl === '—'
        ? undefined
        : {
            usd: pnl,
            pct: pnlPercent && `${isDown ? '-' : '+'}${pnlPercent}`,
            positive: !isDown,
            neutral: !pnlTone,
            accessibilityLabel: `${pnlLabel} ${pnl}`,
          },
  };
}

/** The holders of an outcome as the viewer sees them: one of them may be "You". */
export function holdersFor(
  name: string,
  byOutcome: ReadonlyMap<string, HolderRow[]>,
  { userId, avatarUrl, position }: HolderViewer,
  reasonText: ReasonText,
  /** Of a row that is a market of its own. */
  id?: string,
): HolderRow[] {
  // The account check keeps a wallet address from being taken for a user id.
  const isViewer = ({ isMurn, avatarSeed }: HolderRow) =>
    isMurn && userId !== null && avatarSeed === userId;
  // A renamed holder is a copy, so the shared lists stay unchanged for the next call.
  const rows = (byOutcome.get(holdersKey(name, id)) ?? []).map((holder) =>
    isViewer(holder)
      ? { ...holder, name: 'You', avatarUrl: avatarUrl ?? holder.avatarUrl }
      : holder,
  );
  if (!position || !((position.currentSharesBalance ?? 0) > 0)) return rows;
  if (!isHolderOf(name, id, position) || rows.some(isViewer)) return rows;
  // The viewer's row goes on top without a rank, as it has no known place in the list. The spread
  // must come last: for a holding elsewhere its profit replaces the one computed here, even when
  // it is undefined.
  const own: HolderRow = {
    name: 'You',
    avatarSeed: userId ?? 'viewer',
    avatarUrl,
    rank: null,
    isMurn: true,
    valueUsd: displayMoney(position.currentValueUsd),
    pnl: ownPnl(position),
    ...elsewhere(position, reasonText),
  };
  return [own, ...rows];
}

/** A name can be anyone's: a note goes only to the account that wrote it. */
export function withNotes(
  rows: readonly HolderRow[],
  notes: readonly MarketNote[],
  openNote: (postId: string) => void,
): HolderRow[] {
  return rows.map((row) => {
    // Account, user id and name must all agree, and the first matching note with a body wins. A
    // row already renamed "You" therefore gets no note unless its author goes by exactly that
    // name.
    const written = notes.find(
      ({ post, author }) =>
        row.isMurn &&
        post.body &&
        post.userId === row.avatarSeed &&
        row.name === nameOf(author, ''),
    );
    if (!written) return row;
    const { id, body } = written.post;
    return { ...row, note: body, onOpenNote: () => openNote(id) };
  });
}
