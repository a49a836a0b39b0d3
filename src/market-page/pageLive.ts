import { useShown } from '../ui/useShown';
import { usePage } from './page';
import type { MarketPageView } from './pageView';
import type { LiveLines } from './sports/liveLines';

/** A part of what the live topics say; the component redraws when that part changes. */
export function useLive<T>(select: (lines: LiveLines) => T): T {
  const { live } = usePage();
  return useShown(live.subscribe, () => select(live.lines()));
}

/** A part of the page's view at live prices. */
export function useLiveView<T>(select: (view: MarketPageView) => T): T {
  const { live, view } = usePage();
  return useShown(live.subscribe, () => select(live.viewOf(view)));
}
