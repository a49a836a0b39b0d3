import type { Cadence } from './calendar';
import type { LeftOut } from './types';

export type Topic = {
  title: string;
  emoji: string;
  cadence: Cadence;
  /** Dollars over the question's life. */
  turnover: number;
  tags?: string[];
  source?: string;
  rules?: string;
  venues?: string[];
  trouble?: 'disputed' | 'slow';
  leftOut?: LeftOut;
} & (
  | { chance: number }
  /** Answers with their chances; of those that exclude each other, one comes true. */
  | { answers: [name: string, chance: number][]; exclusive?: false }
);

export type Shelf = { category: string; tint: string; topics: Topic[] };
