import { useMemo, useState } from 'react';
import { ApiError } from '../../server/apiError';
import { getMatchBoard } from '../../server/endpoints/markets';
import type { BoardMarket, MatchBoard } from '../../server/records/markets';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';
import { FIRST_ROWS } from '../pageView';
import type { GameLine } from '../positions/positionBinding';
import {
  buildSportsMarketTabs,
  currentTab,
  gameLinesOf,
  isBoardOf,
  ownPropOf,
  PLAYER_PROPS,
  type SportsMarketTab,
} from './sportsTabs';

const EVERY_MS = 30_000;

/** The game that a market belongs to, with all its lines and what the viewer chose of them. */
export type Game = {
  board: MatchBoard | null;
  /** The last read of the board came to nothing. */
  unavailable: boolean;
  /** The board is there, or can't be had. */
  settled: boolean;
  /** Everything that can be held of the game; undefined until the board is there. */
  lines?: readonly GameLine[];
  tabs: readonly SportsMarketTab[];
  tab?: SportsMarketTab;
  chooseTab: (label: string) => void;
  /** The page's own market, where that is a player's prop. */
  ownProp?: BoardMarket;
  /** The current tab shows all that it has. */
  unfolded: boolean;
  toggleUnfolded: () => void;
  /** The numbers picked of groups of lines, by the group's key. */
  picks: ReadonlyMap<string, number>;
  pick: (groupKey: string, value: number) => void;
  /** Lines whose prices the page follows, the most wanted first. */
  followedIds: readonly string[];
};

type Asked = { gameKey: string; conditionId: string };

const matchBoard = createReading('game', async ({ gameKey, conditionId }: Asked, signal) => {
  const board = await getMatchBoard(gameKey, signal, conditionId);
  if (isBoardOf(board, gameKey, conditionId)) return board;
  throw new ApiError(502, 'INVALID_MATCH_BOARD', 'Lines are temporarily unavailable.');
});

function followedOf(board: MatchBoard | null, tab?: SportsMarketTab, unfolded = false): string[] {
  if (!board) return [];
  const props = tab?.label === PLAYER_PROPS ? tab.markets : [];
  const traded = props
    .filter(({ tradeable }) => tradeable !== false)
    .sort((a, b) => (b.volume24hUsd ?? 0) - (a.volume24hUsd ?? 0))
    .slice(0, unfolded ? undefined : FIRST_ROWS);
  const { moneyline, winner, spreads, totals } = board;
  return [traded, moneyline, winner, spreads, totals].flat().map((market) => market.conditionId);
}

const NO_PICKS: ReadonlyMap<string, number> = new Map();

export function useGame(conditionId: string | null, gameKey: string | undefined): Game | null {
  const asked = gameKey && conditionId ? { gameKey, conditionId } : null;
  const { value: board = null, error } = useReading(matchBoard, asked, { everyMs: EVERY_MS });
  const [chosen, setChosen] = useState<string | null>(null);
  const [unfoldedTab, setUnfoldedTab] = useState<string | null>(null);
  const [picks, setPicks] = useState(NO_PICKS);

  const read = useMemo(() => {
    const tabs = board ? buildSportsMarketTabs(board) : [];
    return {
      board,
      tabs,
      lines: board ? gameLinesOf(board) : undefined,
      ownProp: conditionId ? ownPropOf(tabs, conditionId) : undefined,
    };
  }, [board, conditionId]);

  const unavailable = error !== undefined;
  return useMemo(() => {
    if (!gameKey || !conditionId) return null;
    const tab = currentTab(read.tabs, chosen, read.ownProp);
    const unfolded = tab !== undefined && unfoldedTab === tab.label;
    return {
      ...read,
      unavailable,
      settled: board !== null || unavailable,
      tab,
      chooseTab(label) {
        setChosen(label);
        setUnfoldedTab(null);
      },
      unfolded,
      toggleUnfolded: () => setUnfoldedTab(unfolded || !tab ? null : tab.label),
      picks,
      pick: (key, value) => setPicks((before) => new Map(before).set(key, value)),
      followedIds: followedOf(board, tab, unfolded),
    };
  }, [gameKey, conditionId, board, read, unavailable, chosen, unfoldedTab, picks]);
}
