/*
 * Builds the scrolling page of a market: a hero over a sky, the sections, and the discussion at
 * the end. One animated scroll position is shared by the sky, the sections, the discussion and the
 * compact title bar, so they move together. Layout callbacks measure the hero to size the sky, and
 * the sections and discussion to find where comments begin. A link to the comments scrolls there
 * once those places are known and the content above has settled.
 */
import { useLocalSearchParams } from 'expo-router';
import { memo, useCallback, useMemo, useRef, useState } from 'react';
import { Animated, type LayoutChangeEvent, type ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MarketHeroSky } from '../markets/HeroSky';
import { goBack } from '../ui/goBack';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { usePageWidth } from '../ui/pageWidth';
import { TabBar, useTabBarClearance } from '../ui/TabBar';
import { homeRefreshRestingOffset } from '../ui/useHeaderRefresh';
import { CompactTitleBar, TITLE_BAR_HEIGHT } from './hero/CompactTitleBar';
import { GameHero } from './hero/GameHero';
import { PlainHero } from './hero/PlainHero';
import { MarketSections, SECTION_GAP } from './MarketSections';
import { roundThemeOf } from './marketClass';
import { copyMarket, shareMarket } from './marketLink';
import { Discussion } from './notes/Discussion';
import { useNotes } from './notes/notes';
import { type HeroFrame, usePage } from './page';
import { PositionsBlock } from './positions/PositionsBlock';
import { RoundHero } from './round/RoundHero';

/**
 * Extra end padding while the last read has failed. With a bottom inset of 34 the room is 50, or
 * 106 after a failure.
 */
const RETRY_ROOM = 56;

type Props = {
  refreshing: boolean;
  /** The last read of the market failed. */
  failed: boolean;
  onRefresh: () => void;
  /**
   * Suppresses the jump to the comments even when the address asks for it.
   */
  keepsPlace: boolean;
};

/**
 * Height is 0 until the first layout, and the sky isn't drawn before then.
 */
const useHeight = () => {
  const [height, setHeight] = useState(0);
  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height),
    [],
  );
  return [height, onLayout] as const;
};

/** Where a view begins inside its parent. */
const useTop = () => {
  // Null means not measured yet, which must stay distinct from a real position of 0.
  const [top, setTop] = useState<number | null>(null);
  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => setTop(nativeEvent.layout.y),
    [],
  );
  return [top, onLayout] as const;
};

/** The scrolling part of a market's page: its hero, and all that follows. */
export const MarketBody = memo(function MarketBody({
  refreshing,
  failed,
  onRefresh,
  keepsPlace,
}: Props) {
  const { id, view, marketClass } = usePage();
  const width = usePageWidth();
  const { top, bottom } = useSafeAreaInsets();
  const resting = homeRefreshRestingOffset(top);
  const scrollRef = useRef<ScrollView>(null);
  // Created once with the first resting offset, so later renders keep the same value and its
  // listeners.
  const [scrollY] = useState(() => new Animated.Value(resting));
  // Follows a pull beyond the resting offset point for point and stays at 0 otherwise: 30 short of
  // resting gives -30, and scrolling up the page gives 0.
  const skyHold = useMemo(
    () =>
      scrollY.interpolate({
        inputRange: [resting - 1, resting],
        outputRange: [-1, 0],
        extrapolateRight: 'clamp',
      }),
    [scrollY, resting],
  );
  const [heroHeight, onLayout] = useHeight();
  const [sectionsTop, onSectionsLayout] = useTop();
  const [talkTop, onTalkLayout] = useTop();
  const tabBarRoom = useTabBarClearance();
  const isRound = roundThemeOf(marketClass) !== null;
  const room = bottom + 16 + (failed ? RETRY_ROOM : 0);

  const { title } = view;
  // Memoised so the hero gets the same callbacks until the market, its title or the sky's motion
  // changes.
  const frame = useMemo(
    (): HeroFrame => ({
      onBack: goBack,
      onCopy: () => copyMarket(id),
      onShare: () => shareMarket(id, title),
      skyHold,
      onLayout,
    }),
    [id, title, skyHold, onLayout],
  );

  const talkIsReady = useTalkIsReady(failed);
  const { section } = useLocalSearchParams<{ section?: string }>();
  const isMeasured = sectionsTop !== null && talkTop !== null;
  // Each top is relative to its own parent, so the two add up to a place in the scrolled content.
  // The inset, the title bar and 8 more are taken off to keep the bar from covering the start.
  // With tops of 500 and 900 and an inset of 50, that is 1342 less the bar's height.
  const talkY = isMeasured ? sectionsTop + talkTop - top - TITLE_BAR_HEIGHT - 8 : null;
  // The target exists with a null y while things above may still move, and gets its number later;
  // a negative place becomes 0. The key contains the market's id, so another market makes a new
  // target.
  const scrollTarget =
    section === 'comments' && !keepsPlace
      ? { key: `${id}:comments`, y: talkIsReady && talkY !== null ? Math.max(0, talkY) : null }
      : null;

  return (
    <>
      <HomeRefreshScrollView
        keyboardAware
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={onRefresh}
        scrollRef={scrollRef}
        scrollY={scrollY}
        scrollTarget={scrollTarget}
        paddingBottom={isRound ? tabBarRoom : room}
        background={
          heroHeight > 0 ? <MarketHeroSky cryptoBinary={isRound} height={heroHeight} /> : null
        }
      >
        <Hero frame={frame} />
        <View
          onLayout={onSectionsLayout}
          style={[styles.sections, { paddingTop: isRound ? 12 : 16 }]}
        >
          <MarketSections scrollY={scrollY} />
          <View onLayout={onTalkLayout}>
            <Discussion scrollRef={scrollRef} scrollY={scrollY} />
          </View>
        </View>
      </HomeRefreshScrollView>
      <CompactTitleBar scrollY={scrollY} resting={resting} />
      {isRound ? <TabBar /> : null}
    </>
  );
});

/**
 * Sport is tested first, so a game keeps its own hero whatever its market class says. Only that
 * hero carries the positions block below its sky.
 */
function Hero({ frame }: { frame: HeroFrame }) {
  const { view, marketClass } = usePage();
  if (view.sport) {
    return <GameHero {...frame} sport={view.sport} belowSky={<PositionsBlock above={16} />} />;
  }
  return marketClass.upOrDown ? <RoundHero {...frame} /> : <PlainHero {...frame} />;
}

/** Nothing above the discussion will still push it down. */
function useTalkIsReady(failed: boolean): boolean {
  // All hooks run before the early return, as React needs the same order on every render.
  const { conditionId, detail, viewer, game } = usePage();
  const notes = useNotes();
  if (!conditionId) return true;
  // A failed read counts as known, or the jump would wait for details that may not come. Otherwise
  // both the details and the viewer's state must be in.
  const isKnown = failed || (detail !== null && viewer.settled);
  // A page without a game has nothing to wait for there and counts as settled.
  return isKnown && (game?.settled ?? true) && notes.settled;
}

const styles = StyleSheet.create({
  sections: { paddingHorizontal: 16, gap: SECTION_GAP },
});
