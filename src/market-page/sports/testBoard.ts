import { type BoardMarket, type MatchBoard, readMatchBoard } from '../../server/records/markets';

const GAME_KEY = 'nba-gsw-lal-2026-01-01';

type Line = {
  id: string;
  question: string;
  sides?: [string, string];
  sports?: object | null;
} & Partial<Omit<BoardMarket, 'sports' | 'question'>>;

/** A game's line for tests, with the fields that the server would send. */
export const testLine = ({ id, sides = ['Yes', 'No'], sports = {}, ...more }: Line) => ({
  conditionId: id,
  kind: 'game',
  status: 'open',
  outcomes: sides.map((name, at) => ({
    id: `${id}-${at}`,
    name,
    probability: at === 0 ? 0.6 : 0.4,
    priceCents: null,
  })),
  sports: sports && { gameKey: GAME_KEY, ...sports },
  ...more,
});

/** Warriors at Lakers, with the lists named. */
export const testBoard = (lists: object): MatchBoard =>
  readMatchBoard({ gameKey: GAME_KEY, title: 'Warriors vs Lakers', ...lists });
