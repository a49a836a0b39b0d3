/*
 * Puts together the board of one game from its groups of markets. Every group passes through the
 * same helper, which keeps its order, and gameOver follows from the sandbox's clock.
 */
import type { Sandbox } from '../sandbox';
import { isCancelled } from './marketState';
import { marketSummary } from './summary';
import type { Game, Market } from './types';

export function boardOf(sandbox: Sandbox, game: Game) {
  // Only cancelled markets get split; for others the key is absent, not false.
  const lines = (markets: Market[]) =>
    markets.map((market) => ({
      ...marketSummary(sandbox, market),
      ...(isCancelled(market, sandbox.now()) && { split: true }),
    }));
  return {
    gameKey: game.gameKey,
    title: game.title,
    startTimeMs: game.startsAtMs,
    gameOver: sandbox.now() >= game.endsAtMs,
    moneyline: lines(game.moneyline),
    winner: lines(game.winner),
    spreads: lines(game.spreads),
    totals: lines(game.totals),
    props: lines(game.props),
    other: lines(game.other),
    sections: game.sections.map(({ label, markets }) => ({ label, markets: lines(markets) })),
  };
}
