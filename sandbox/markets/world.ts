export type Fill = {
  conditionId: string;
  outcomeIndex: number;
  userId: string;
  side: 'buy' | 'sell';
  costUsd: number;
  atMs: number;
};

export type Note = {
  id: string;
  conditionId: string;
  userId: string;
  body: string;
  createdAtMs: number;
  /** Likes of people outside the sandbox, and the accounts in it that like the note. */
  likes: number;
  likedBy: string[];
  trade: { side: 'buy' | 'sell'; outcome: string } | null;
};

/** What happened to markets. What they would do on their own follows from the clock. */
export type MarketsWorld = {
  /** Chances that somebody has set, each holding from its time on. */
  prices: Record<string, { atMs: number; chance: number }[]>;
  decisions: Record<string, { winner: 0 | 1; atMs: number; settled: boolean }>;
  fills: Fill[];
  /** By condition id, filled when somebody first reads them. */
  notes: Record<string, Note[]>;
};

export const freshMarkets = (): MarketsWorld => ({
  prices: {},
  decisions: {},
  fills: [],
  notes: {},
});
