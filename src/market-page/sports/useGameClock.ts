/*
 * Works out a game's clock at each render, and redraws every 30 seconds while the page is focused
 * and the game is live or still to start.
 */
import { useEffect, useReducer } from 'react';
import { serverNow } from '../../server/serverClock';
import { usePage } from '../page';
import { useLive } from '../pageLive';
import { type GameClock, gameClock, isGameOver, wholeGameOf } from './gameClock';

const EVERY_MS = 30_000;

/** The game's clock at this moment; its time moves nothing but who asks. */
export function useGameClock(): GameClock {
  const { focused, view, resolution, game } = usePage();
  const board = game?.board ?? null;
  const isOver = useLive(({ decidedWinner }) => {
    const own = board && wholeGameOf(board);
    return board !== null && isGameOver(board, Boolean(own && decidedWinner(own.conditionId)));
  });
  const [, tick] = useReducer((count: number) => count + 1, 0);
  const now = serverNow();
  const clock = gameClock({ board, gameKey: view.gameKey, resolution, isOver }, now);
  // A start that lies ahead keeps the timer going as well, so the page notices when it passes.
  // Without a start time the 0 is behind now.
  const moves = focused && (clock.live || (board?.startTimeMs ?? 0) > now);
  useEffect(() => {
    if (!moves) return;
    const timer = setInterval(tick, EVERY_MS);
    return () => clearInterval(timer);
  }, [moves]);
  return clock;
}
