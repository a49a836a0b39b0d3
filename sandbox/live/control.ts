import { callerAt } from '../control/call';
import type { MarketSort } from '../markets/examples';

export type ListedMarket = {
  conditionId: string;
  slug: string;
  question: string;
  kind: string;
  category: string;
  status: string;
  tradeable: boolean;
  disputed: boolean;
  /** Lists, rails and the search show it. */
  inLists: boolean;
  closesAtMs: number;
  venues: string[];
  outcomes: { id: string; name: string }[];
};

/** Steers the socket and the prices of a running sandbox from a test, over HTTP. */
export function liveControlOf(url: string) {
  const call = callerAt(`${url}/sandbox/live`);
  return {
    /** Withhold the welcome or the pong, or say nothing at all, until told otherwise. */
    conduct: (change: { welcome?: boolean; pong?: boolean; silent?: boolean }) =>
      call('conduct', change),
    close: () => call('close'),
    /** A frame exactly as given; without a text, one that is cut off. */
    send: (text?: string) => call('send', { text }),
    /** What the first outcome is worth from now on: the price stays there. */
    setPrice: (conditionId: string, chance: number) => call('price', { conditionId, chance }),
    /** Leaves the book with one side while trading goes on. */
    decideBook: (conditionId: string, winningIndex: 0 | 1) =>
      call('decide', { conditionId, winningIndex }),
    /** Every market there is, past ones included. */
    markets: () => call<ListedMarket[]>('markets'),
    /** A market of the sort, at any hour. */
    example: (sort: MarketSort) => call<ListedMarket>('example', { sort }),
  };
}
