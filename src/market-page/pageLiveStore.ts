import { createListeners } from '../lib/listeners';
import type { MarketPageView } from './pageView';
import { type LiveLines, withLivePrices } from './sports/liveLines';

const NOTHING_LIVE: LiveLines = {
  quotes: () => undefined,
  freshBookQuotes: () => undefined,
  decidedWinner: () => null,
};

export type PageLive = ReturnType<typeof createPageLive>;

/** The live prices of one page, kept beside React: a price redraws what shows it, not the page. */
export function createPageLive() {
  const changed = createListeners();
  let lines = NOTHING_LIVE;
  let merged: { view: MarketPageView; lines: LiveLines; live: MarketPageView } | null = null;
  return {
    subscribe: changed.add,
    lines: () => lines,
    set(next: LiveLines) {
      lines = next;
      changed.emit();
    },
    /** The view at the prices of this moment, worked out once for all who ask. */
    viewOf(view: MarketPageView): MarketPageView {
      if (merged?.view !== view || merged.lines !== lines) {
        merged = { view, lines, live: withLivePrices(view, lines) };
      }
      return merged.live;
    },
  };
}
