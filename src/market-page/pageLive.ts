import { useContext } from 'react';
import { useShown } from '../ui/useShown';
import { PageContext, usePage } from './page';
import { createPageLive } from './pageLiveStore';
import type { MarketPageView } from './pageView';
import type { LiveLines } from './sports/liveLines';

/** Beside a market's page nothing is live. */
const STILL = createPageLive();

/** A part of what the live topics say; the component redraws when that part changes. */
export function useLive<T>(select: (lines: LiveLines) => T): T {
  const { live } = useContext(PageContext) ?? { live: STILL };
  return useShown(live.subscribe, () => select(live.lines()));
}

/** A part of the page's view at live prices. */
export function useLiveView<T>(select: (view: MarketPageView) => T): T {
  const { live, view } = usePage();
  return useShown(live.subscribe, () => select(live.viewOf(view)));
}
