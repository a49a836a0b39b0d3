import { createContext, useContext } from 'react';
import type { MarketDetail } from '../server/records/markets';
import type { MarketHeroProps } from './hero/MarketHero';
import type { MarketClass } from './marketClass';
import type { MarketResolution } from './marketResolution';
import type { PageLive } from './pageLiveStore';
import type { MarketPageView } from './pageView';
import type { HeldActions } from './positions/heldSides';
import type { Viewer } from './positions/viewer';
import type { Game } from './sports/game';

/**
 * What the sections of a market's page share. It changes with the market's record, the viewer's
 * positions and the game, never with a price or a clock: those come from `useLive` and its like.
 */
export type Page = {
  /** As the address gave it. */
  id: string;
  /** Null for a sample. */
  conditionId: string | null;
  /** The page is in front, and the app is not in the background. */
  focused: boolean;
  /** The last record of the server; null while the page stands on what a list knew. */
  detail: MarketDetail | null;
  /** With the rows first that the viewer holds, and with the prices of the record. */
  view: MarketPageView;
  marketClass: MarketClass;
  resolution: MarketResolution;
  live: PageLive;
  /** Null where the market belongs to no game. */
  game: Game | null;
  viewer: Viewer;
  held: HeldActions;
  /** The markets whose live prices the page follows; none while nobody looks. */
  followedIds: readonly string[];
  /** Every row is shown, and not only the first ones. */
  expanded: boolean;
  toggleExpanded: () => void;
  /** Grows with each "Try again" and each pull: what was read is read anew. */
  reloads: number;
  openPost: (postId: string) => void;
};

/** What every hero gets from the page around it. */
export type HeroFrame = Pick<
  MarketHeroProps,
  'onBack' | 'onCopy' | 'onShare' | 'skyHold' | 'onLayout'
>;

export const PageContext = createContext<Page | null>(null);

export function usePage(): Page {
  const page = useContext(PageContext);
  if (!page) throw new Error('This belongs on a market’s page.');
  return page;
}
