/*
 * Turns a board's start time into the words of a game's clock and decides whether the game counts
 * as live. Nothing here reads the system clock: the caller passes `now`, and hands in `isOver`,
 * for which `isGameOver` gives an answer from the board.
 */
import { dateText } from '../../lib/dateText';
import { own } from '../../lib/record';
import { BALLOON_LEAGUES } from '../../markets/teams/balloonLeagues';
import type { BoardMarket, MatchBoard } from '../../server/records/markets';
import type { MarketResolution } from '../marketResolution';

const HOUR_MS = 3_600_000;

/** How long after its start a game still counts as being played. */
export const GAME_LIVE_MAX_MS: Record<string, number> = {
  nba: 3.5 * HOUR_MS,
  nhl: 5 * HOUR_MS,
  nfl: 4.5 * HOUR_MS,
  mlb: 5 * HOUR_MS,
  kbo: 5 * HOUR_MS,
  soccer: 4 * HOUR_MS,
};

/**
 * The league is the key's first part in lower case, so "nba-gsw-lal-2026-01-01" gives "nba" and
 * 3.5 hours. `BALLOON_LEAGUES` may first map it to a wider entry such as "soccer"; an unlisted
 * league gets six hours.
 */
export function gameLiveMaxMs(gameKey: string): number {
  const league = gameKey.split('-', 1)[0]?.toLowerCase();
  return own(GAME_LIVE_MAX_MS, own(BALLOON_LEAGUES, league) ?? league) ?? 6 * HOUR_MS;
}

function countdown(leftMs: number): string {
  const minutes = Math.floor(leftMs / 60_000);
  const hours = Math.floor(minutes / 60);
  // A start less than a minute away would otherwise read "0m".
  if (hours < 1) return `${Math.max(1, minutes)}m`;
  if (hours < 24) return `${hours}h ${minutes % 60}m`;
  return `${Math.floor(hours / 24)}d ${hours % 24}h`;
}

/** The market that tells who won the game. */
export const wholeGameOf = ({ moneyline }: MatchBoard): BoardMarket | undefined =>
  moneyline.find(({ sports }) => ['full', 'match'].includes(sports?.linePeriod ?? 'full'));

/**
 * Any one sign is enough. Results of other periods don't count, because only the market of the
 * whole game is looked at, and a board without one relies on the other two signs.
 */
export function isGameOver(board: MatchBoard, hasDecidedBook: boolean): boolean {
  const { winner, split, pendingResult } = wholeGameOf(board) ?? {};
  return board.gameOver || hasDecidedBook || Boolean(winner || split || pendingResult);
}

type Facts = {
  board: MatchBoard | null;
  gameKey?: string;
  resolution: Pick<MarketResolution, 'status' | 'winnerName'>;
  isOver: boolean;
};

export type GameClock = { live: boolean; period: string; clock: string };

/** Whether a game is being played at this time, and the words for it. */
export function gameClock(
  { board, gameKey = '', resolution, isOver }: Facts,
  now: number,
): GameClock {
  const startMs = board?.startTimeMs;
  // Without a board or a start time there is nothing to count from, so both texts stay empty.
  if (typeof startMs !== 'number') return { live: false, period: '', clock: '' };
  if (startMs > now) return { live: false, period: 'Starts in', clock: countdown(startMs - now) };
  // Time alone can't prove that a game goes on, so a closed market, a named winner or `isOver`
  // each end it early.
  const live =
    now - startMs < gameLiveMaxMs(gameKey) &&
    resolution.status === 'open' &&
    !resolution.winnerName &&
    !isOver;
  return {
    live,
    period: live ? 'Started' : dateText(startMs, 'Mar 4'),
    clock: dateText(startMs, '3:05 PM'),
  };
}
