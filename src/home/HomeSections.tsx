/*
 * Gathers the markets of both rails and the activity feed, follows their prices as one list and
 * deals the live results back to the sections that draw them. The lists are joined before
 * useLiveCards and cut apart by position after it, so the joining order and the cuts must agree.
 * In return, the rails report which cards are in view, and those windows choose the markets whose
 * comment activity is asked for.
 */
import { useEffect, useMemo, useState } from 'react';
import type { Animated } from 'react-native';
import { useLiveCards, useLivePriceFocus } from '../live/prices';
import { useSteadyList } from '../live/useSteadyList';
import { loadDiscover } from '../markets/discoverStore';
import type { MarketCategoryKey } from '../markets/marketLists';
import { upDownHiddenOnIos } from '../money/hiddenMarkets';
import { useActivityFeed } from '../people/feed/useActivityFeed';
import type { MarketSummary } from '../server/records/markets';
import { useIsSignedIn } from '../session/signedIn';
import { useLatest } from '../ui/useLatest';
import { ActivitySection } from './ActivitySection';
import type { RailWindow } from './MarketRail';
import type { Pulls } from './pulls';
import { RailSection } from './RailSection';
import { UpOrDownSection } from './UpOrDownSection';
import { useHomeCommentActivity } from './useHomeCommentActivity';
import { useHomeRails } from './useHomeRails';

const FEED_MARKETS = 12;
/**
 * Places 0 and 1, used until a rail reports a window of its own.
 */
const FIRST_WINDOW: RailWindow = { start: 0, end: 2 };

/**
 * slice stops at the end of the list, so a window that reaches past it gives fewer markets or
 * none.
 */
const seenOf = (markets: readonly MarketSummary[], { start, end }: RailWindow) =>
  markets.slice(start, end);

type Props = {
  category: MarketCategoryKey;
  pulls: Pulls;
  /** Grows with each pull. */
  refreshKey: number;
  /** Another one lets the rails take a new order. */
  rank: number;
  scrollY: Animated.Value;
};

/** All of Home whose prices move. */
export function HomeSections({ category, pulls, refreshKey, rank, scrollY }: Props) {
  const isSignedIn = useIsSignedIn();
  // A viewer who is not signed in counts as out of focus for everything below that takes
  // isFocused.
  const isFocused = useLivePriceFocus() && isSignedIn;
  // Comes up from the rounds section and goes back into useHomeRails; null until a market is told.
  const [btcMarket, setBtcMarket] = useState<string | null>(null);
  // Under politics, for instance, the rails get null for rounds and the section is not drawn.
  const hasRounds = !upDownHiddenOnIos() && (category === 'all' || category === 'crypto');
  const { rails, pullCategory } = useHomeRails(isFocused, {
    category,
    rank,
    rounds: hasRounds ? { btcMarket } : null,
  });
  const [trending, popular] = rails;
  const feed = useActivityFeed(isFocused, { marketLimit: FEED_MARKETS });

  // allSettled waits for both and does not reject when one fails, so a failed rail still lets the
  // feed finish and the pull end. The all category rereads the discover lists; any other one pulls
  // its own.
  const reload = useLatest(() =>
    Promise.allSettled([
      category === 'all' ? loadDiscover({ force: true }) : pullCategory(),
      feed.refresh(),
    ]),
  );
  // The ref is read when the pull happens, so the newest reload runs, with the current category,
  // without being added again at each draw. What add returns serves as the cleanup.
  useEffect(() => pulls.add(() => reload.current()), [pulls, reload]);

  // One list for all of Home: what a screen may follow is counted as a whole.
  const followed = useMemo(
    () => [...trending.markets, ...popular.markets, ...feed.markets],
    [trending.markets, popular.markets, feed.markets],
  );
  const live = useLiveCards<MarketSummary>(followed);
  // With 3 trending and 2 popular markets, popular starts at 3 and the feed at 5. This relies on
  // live having the same length and order as followed.
  const popularAt = trending.markets.length;
  const feedAt = popularAt + popular.markets.length;
  // A price redraws no other part of Home.
  const liveTrending = useSteadyList(live.slice(0, popularAt));
  const livePopular = useSteadyList(live.slice(popularAt, feedAt));
  const liveFeed = useSteadyList(live.slice(feedAt));

  // Both windows are held here because the comments of the two rails are asked for together.
  const [trendingWindow, setTrendingWindow] = useState(FIRST_WINDOW);
  const [popularWindow, setPopularWindow] = useState(FIRST_WINDOW);
  // Taken from the loaded markets, not the live ones, so a price alone does not make a new list.
  const seen = useMemo(
    () => [...seenOf(trending.markets, trendingWindow), ...seenOf(popular.markets, popularWindow)],
    [trending.markets, trendingWindow, popular.markets, popularWindow],
  );
  const comments = useHomeCommentActivity(seen, isFocused, rank);

  return (
    <>
      <RailSection
        {...trending}
        category={category}
        markets={liveTrending}
        comments={comments}
        onWindow={setTrendingWindow}
      />
      <RailSection
        {...popular}
        category={category}
        markets={livePopular}
        comments={comments}
        onWindow={setPopularWindow}
      />
      {hasRounds ? (
        <UpOrDownSection
          isFocused={isFocused}
          isNext={feedAt > 0 || trending.status !== 'loading'}
          scrollY={scrollY}
          refreshKey={refreshKey}
          onBtcMarket={setBtcMarket}
        />
      ) : null}
      <ActivitySection feed={feed} live={liveFeed} />
    </>
  );
}
