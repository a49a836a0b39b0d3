/*
 * Works out whether a market is open, closed or resolved, which outcomes won, and which rows can
 * still trade. marketResolution does this in order: it places the winner, derives a result for
 * each outcome, then the status, then the trading flags, each step resting on the one before. The
 * other exported functions turn that finished value into labels and notices, and asSplit must be
 * applied before them to have an effect. A grouped market, whose outcomes are markets of their
 * own, is judged row by row, while in others one winner settles all outcomes.
 */
import { areMarkets } from '../lib/conditionId';
import { sideOf } from '../money/marketSides';
import { serverNow } from '../server/serverClock';

type ResolvableOutcome = {
  outcomeId?: string;
  id?: string;
  name: string;
  outcomeIndex?: number | null;
  winner?: boolean | null;
  status?: string | null;
  tradeable?: boolean | null;
};

/** A market as its page or a match board has it. */
export type ResolvableMarket = {
  /**
   * Preferred over conditionId when the market looks for its own row among the outcomes.
   */
  key?: string;
  conditionId?: string;
  kind: string;
  event?: unknown;
  status?: string;
  tradeable?: boolean;
  winner?: string | null;
  winningOutcomeId?: string | null;
  closesAtMs?: number | null;
  outcomes?: readonly ResolvableOutcome[];
};

export type MarketResolution = {
  status: 'open' | 'closed' | 'resolved';
  label?: 'Resolved' | 'Awaiting result' | 'Not played';
  winnerName: string | null;
  /** Won, lost or not decided, in the order of the outcomes. */
  results: (boolean | null)[];
  canTrade: boolean;
  rowCanTrade: boolean[];
};

export const DISPUTED_ROW_LABEL = 'Under review';
export const PAID_HALF = '50/50 · each share paid 50¢';

const LABELS = { open: undefined, closed: 'Awaiting result', resolved: 'Resolved' } as const;

/**
 * Missing text becomes '', so absent ids and names can be compared without further checks.
 */
const normal = (text: string | null | undefined) => (text ?? '').trim().toLowerCase();

/** What a text says of a question: yes, no, or nothing. */
function readingOf(text: string | null | undefined): boolean | null {
  const side = sideOf(text);
  // A missing side passes through as null, which keeps "says nothing" apart from "says no".
  return side && side === 'yes';
}

/** The place of the only true entry. */
function onlyPlace(matches: readonly boolean[]): number | null {
  // First and last match must coincide: [false, true] gives 1, while [true, true] gives null,
  // since a doubtful winner is worse than none.
  const place = matches.indexOf(true);
  return place >= 0 && matches.lastIndexOf(true) === place ? place : null;
}

/** Its outcomes are markets of their own, each with an end of its own. */
const isGrouped = ({ event, kind, outcomes = [] }: ResolvableMarket) =>
  Boolean(event) || (kind === 'multi' && areMarkets(outcomes));

/**
 * Finds the winner by id, else by name, else by the yes or no the text stands for. Null means that
 * nothing matched or that more than one outcome did.
 */
function winnerPlace(
  outcomes: readonly ResolvableOutcome[],
  winningId: string,
  winnerText: string,
  grouped: boolean,
): number | null {
  // A given id settles the search. When no outcome has it, the text is not tried as a second
  // guess.
  if (winningId) {
    return onlyPlace(outcomes.map(({ outcomeId, id }) => normal(outcomeId ?? id) === winningId));
  }
  if (!winnerText) return null;
  const named = outcomes.map(({ name }) => normal(name) === normal(winnerText));
  const reading = readingOf(winnerText);
  // An exact name comes first. Reading the text as yes or no makes sense only for two outcomes
  // that share one question, so a ladder or a longer list stops here.
  if (named.includes(true) || grouped || outcomes.length !== 2 || reading === null) {
    return onlyPlace(named);
  }
  // 'Up' finds an outcome named 'Yes' this way, as both read as yes.
  const alike = outcomes.map(({ name }) => readingOf(name) === reading);
  if (alike.includes(true)) return onlyPlace(alike);
  // With names such as A and B, yes means outcomeIndex 0 and no means 1. The field counts here,
  // not the place in the list.
  return onlyPlace(outcomes.map(({ outcomeIndex }) => outcomeIndex === (reading ? 0 : 1)));
}

/** Brings the server's record and the oracle's word together, which come at different times. */
export function marketResolution(
  market: ResolvableMarket,
  liveOutcome?: string | null,
  now = serverNow(),
): MarketResolution {
  const { outcomes = [], tradeable, closesAtMs } = market;
  const grouped = isGrouped(market);
  const ownId = normal(market.key) || normal(market.conditionId);
  const live = liveOutcome?.trim() ?? '';
  const winnerText = live || (market.winner?.trim() ?? '');
  // The oracle's word sets the server's winning id aside. Otherwise the id would be looked up
  // first and would win.
  const winningId = live ? '' : normal(market.winningOutcomeId);
  const winner = winnerPlace(outcomes, winningId, winnerText, grouped);
  // The rows' own flags help only when neither id nor text led to a single outcome.
  const decided = winner ?? onlyPlace(outcomes.map((outcome) => outcome.winner === true));

  const results = outcomes.map((outcome, place): boolean | null => {
    const liveReading = readingOf(live);
    // In a grouped market the oracle's word concerns the page's own market, so it decides just the
    // row with that id.
    if (grouped && liveReading !== null && normal(outcome.id) === ownId) return liveReading;
    // Comes before the row's flag, so a server record that lags behind can't contradict the
    // oracle.
    if (!grouped && live && winner !== null) return place === winner;
    if (typeof outcome.winner === 'boolean') return outcome.winner;
    if (decided === null) return null;
    // One winner means the other outcome lost, but a rung's win says nothing of other rungs. With
    // place 0 decided, two rows give [true, false], or [true, null] when grouped.
    return place === decided || (grouped ? null : false);
  });

  // A row with a result counts as resolved, whatever status the server still reports for it.
  const rowStatuses = outcomes.map(({ status }, place) =>
    results[place] === null ? status : 'resolved',
  );
  const byRow = grouped && rowStatuses.some(Boolean);
  // The length is checked because every() is true for an empty list, which would resolve a market
  // without outcomes.
  const allResolved = outcomes.length > 0 && rowStatuses.every((status) => status === 'resolved');
  const isGame = market.kind === 'game' || market.kind === 'sport';
  // The closing moment itself counts as past. Games and sports don't close by the clock and wait
  // for a status or a result.
  const isPastClose = !isGame && typeof closesAtMs === 'number' && closesAtMs <= now;

  function statusNow(): MarketResolution['status'] {
    if (allResolved) return 'resolved';
    if (byRow) {
      const isOpen = outcomes.some((row, place) => {
        const status = rowStatuses[place];
        // The row's own flag goes first. Without one the market's flag applies, and a missing flag
        // there counts as trading.
        const trades = row.tradeable ?? tradeable !== false;
        return (!status || status === 'open') && trades;
      });
      return isOpen ? 'open' : 'closed';
    }
    // A single winner ends an ordinary market, even one that matches no outcome, but not a ladder.
    const hasWinner = !grouped && (winnerText !== '' || decided !== null);
    if (market.status === 'resolved' || hasWinner) return 'resolved';
    return market.status === 'closed' || isPastClose ? 'closed' : 'open';
  }

  const status = statusNow();
  // A row trades only in an open market, while undecided and not halted itself. A flag of true on
  // the row can outweigh a market flag of false, but only where rows carry statuses.
  const rowCanTrade = outcomes.map(
    (row, place) =>
      status === 'open' &&
      results[place] === null &&
      row.status !== 'closed' &&
      row.status !== 'resolved' &&
      row.tradeable !== false &&
      ((byRow && row.tradeable === true) || tradeable !== false),
  );
  // Several rungs can win, and their names are joined, as in '$1, $2'.
  const winners = outcomes.filter((_, place) => results[place]).map(({ name }) => name);
  // Keeps a winner that is no outcome, such as 'Void', so that it can be named although all
  // results stay null.
  const namedWinner = !grouped && status === 'resolved' ? winnerText : '';
  return {
    status,
    label: LABELS[status],
    winnerName: winners.join(', ') || namedWinner || null,
    results,
    canTrade:
      status === 'open' && (outcomes.length > 0 ? rowCanTrade.includes(true) : tradeable !== false),
    rowCanTrade,
  };
}

/**
 * A dispute matters only between the close and the result, and not for a market that was split.
 */
const isDisputed = ({ disputed }: { disputed?: boolean }, { status, label }: MarketResolution) =>
  status === 'closed' && label !== 'Not played' && disputed === true;

export const statusLabel = (view: { disputed?: boolean }, resolution: MarketResolution) =>
  isDisputed(view, resolution) ? 'Result disputed' : resolution.label;

/** Of a market that no result has ended: it paid half to each side, as its game was called off. */
export function asSplit(resolution: MarketResolution): MarketResolution {
  // A known result outranks the split, and the resolution is returned unchanged.
  if (resolution.status === 'resolved' || resolution.winnerName) return resolution;
  const rowCanTrade = resolution.rowCanTrade.map(() => false);
  return { ...resolution, status: 'closed', label: 'Not played', canTrade: false, rowCanTrade };
}

type Notice = { label?: string; description?: string };

/** What the page says about a market that doesn't trade. An empty notice has words of its own. */
export function resolutionNotice(
  view: { kind: string; disputed?: boolean },
  resolution: MarketResolution,
): Notice | null {
  const { status, label, results, winnerName, canTrade } = resolution;
  // Tested before the status, because a split is also 'closed' and would get the empty notice
  // below.
  if (label === 'Not played') return { label, description: PAID_HALF };
  if (isDisputed(view, resolution)) {
    const description =
      'Trading has ended. The proposed result was challenged and is under review on UMA, so the outcome may take a few days.';
    return { label: 'Result disputed', description };
  }
  // An empty object still says that trading has stopped, whereas null means there is nothing to
  // tell.
  if (status === 'closed') return {};
  if (status === 'resolved') {
    const rowsTell = view.kind === 'multi' && results.some((result) => result !== null);
    if (rowsTell) return null;
    const description = winnerName
      ? `Outcome: ${winnerName}`
      : 'The market has resolved. The final outcome is being updated.';
    return { label: 'Resolved', description };
  }
  if (canTrade) return null;
  const description = 'Trading is currently unavailable for this market.';
  return { label: 'Trading unavailable', description };
}

/** The word of a row that no longer trades, where its result alone doesn't say enough. */
export function resultLabel(
  view: { kind: string; disputed?: boolean },
  resolution: MarketResolution,
  place: number,
): string | undefined {
  const result = resolution.results[place] ?? null;
  // Tested before the result, since a split pays each side whatever the row says.
  if (resolution.label === 'Not played') return 'Paid 50¢';
  if (result === null) return isDisputed(view, resolution) ? DISPUTED_ROW_LABEL : undefined;
  if (view.kind === 'multi') return undefined;
  return result ? 'Won' : 'Lost';
}
