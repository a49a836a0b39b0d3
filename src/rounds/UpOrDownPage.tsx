/*
 * Lists every coin's round for one chosen length, under a header that scrolls and a pinned one.
 * The page holds what the rows share: the length, which coins are in view, and the pull to
 * refresh. Each row follows its own round, and only while the page is focused, the length is known
 * and its card is seen. Rows hand their retry up to the page and report when they are done, which
 * is how the page knows when a pull has ended.
 */
import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View, type ViewToken } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import type { CoinSymbol } from '../markets/coins';
import { discoveryStyles } from '../ui/discoveryStyles';
import { goBack } from '../ui/goBack';
import {
  HEADER_ARTBOARD_WIDTH,
  HOME_HEADER_HEIGHT,
  UpOrDownHeaderDecorations,
} from '../ui/HeaderArt';
import { HomeRefreshFlatList } from '../ui/HomeRefreshFlatList';
import { PinnedPageHeader } from '../ui/PinnedPageHeader';
import { usePageWidth } from '../ui/pageWidth';
import { ScrollingPageHeader } from '../ui/ScrollingPageHeader';
import { homeRefreshRestingOffset } from '../ui/useHeaderRefresh';
import { LengthSwitch } from './LengthSwitch';
import { BtcFiveMinuteRailCard } from './RoundCard';
import { ROUND_LENGTH_LABEL, type RoundLength } from './roundLengths';
import { FIVE_MINUTE_COINS } from './roundRules';
import { readUpDownLength, rememberedUpDownLength, saveUpDownLength } from './upDownLength';
import { useUpDownRound } from './useUpDownRound';

/** The length that is shown; no round is followed before it is known. */
function useLength() {
  // A length already remembered settles the page on its first render; null means that it must be
  // read first, and 5m is shown meanwhile.
  const [remembered] = useState(rememberedUpDownLength);
  const [length, setLength] = useState<RoundLength>(remembered ?? '5m');
  const [isSettled, setSettled] = useState(remembered !== null);
  useEffect(() => {
    if (isSettled) return;
    // If the person picks a length before the read is done, isSettled changes and the cleanup
    // clears this flag, so the late answer can't overwrite the choice.
    let isWanted = true;
    void readUpDownLength().then((stored) => {
      if (!isWanted) return;
      setLength(stored);
      setSettled(true);
    });
    return () => {
      isWanted = false;
    };
  }, [isSettled]);
  const choose = (next: RoundLength) => {
    // Pressing the tab already shown still counts while unsettled: it confirms the length and
    // saves it.
    if (next === length && isSettled) return;
    setLength(next);
    setSettled(true);
    void saveUpDownLength(next);
  };
  return { length, isSettled, choose };
}

type Coins = readonly CoinSymbol[];

/**
 * Pairs a threshold with a callback in the shape FlatList expects, and reduces its tokens to the
 * coins.
 */
const viewReport = (percent: number, report: (coins: Coins) => void) => ({
  viewabilityConfig: { itemVisiblePercentThreshold: percent },
  onViewableItemsChanged: ({ viewableItems }: { viewableItems: ViewToken<CoinSymbol>[] }) =>
    report(viewableItems.map(({ item }) => item)),
});

/** The coins whose cards are in view, and those that are so by half. */
function useSeen() {
  // One percent of a card is enough to follow its round; motion waits for fifty.
  const [inView, setInView] = useState<Coins>([]);
  const [inMotion, setInMotion] = useState<Coins>([]);
  // The list takes no others once it is mounted.
  const [reports] = useState(() => [viewReport(1, setInView), viewReport(50, setInMotion)]);
  return { inView, inMotion, reports };
}

/** A pull asks every round for another try, and lasts until none of them is being looked for. */
function useRefresh() {
  // Holds the retry of each round now followed, in a ref, since nothing drawn depends on it.
  const retries = useRef(new Map<CoinSymbol, () => boolean>());
  const [awaited, setAwaited] = useState<Coins>([]);
  // Returns its own undoing, so an effect can return the result as its cleanup.
  const follow = useCallback((coin: CoinSymbol, retry: () => boolean) => {
    retries.current.set(coin, retry);
    return () => void retries.current.delete(coin);
  }, []);
  const settle = useCallback((coin: CoinSymbol) => {
    // Returning the same array when the coin isn't awaited lets React skip the render.
    setAwaited((coins) => (coins.includes(coin) ? coins.filter((each) => each !== coin) : coins));
  }, []);
  // Only coins whose retry returns true are awaited. If BTC gives true and ETH false, the pull
  // lasts until BTC settles; if none does, it ends at once.
  const refresh = () =>
    setAwaited([...retries.current].flatMap(([coin, retry]) => (retry() ? [coin] : [])));
  return { refreshing: awaited.length > 0, refresh, follow, settle };
}

type RoundProps = Pick<ReturnType<typeof useRefresh>, 'follow' | 'settle'> & {
  coin: CoinSymbol;
  length: RoundLength;
  active: boolean;
  motion: boolean;
};

/** It follows its round itself, so that a second of one round draws no other. */
const Round = memo(function Round({ follow, settle, ...card }: RoundProps) {
  const { coin, length, active } = card;
  const state = useUpDownRound(coin, length, active);
  // A round registers its retry only while active, so a pull passes over cards out of view.
  const { retry, refreshing } = state;
  useEffect(() => (active ? follow(coin, retry) : undefined), [follow, coin, retry, active]);
  // Also runs on mount, where settling a coin that isn't awaited changes nothing.
  useEffect(() => {
    if (!refreshing) settle(coin);
  }, [settle, coin, refreshing]);
  return <BtcFiveMinuteRailCard {...card} state={state} style={styles.card} />;
});

/** The live rounds of every coin, of one length at a time. */
export function UpOrDownPage() {
  const width = usePageWidth();
  const { top, bottom } = useSafeAreaInsets();
  const focused = useLivePriceFocus();
  const { length, isSettled, choose } = useLength();
  const { inView, inMotion, reports } = useSeen();
  // What remains in pull is follow and settle. Both keep their identity between renders, so
  // spreading them into Round doesn't defeat its memo.
  const { refreshing, refresh, ...pull } = useRefresh();
  const restingOffset = homeRefreshRestingOffset(top);
  // The value is made once and starts at the resting offset, which both headers also receive.
  const [scrollY] = useState(() => new Animated.Value(restingOffset));

  // Both headers take the same props and the same switch, so they agree in title, scroll position
  // and length.
  const header = { title: 'Up or Down', onBack: goBack, scrollY, restingOffset };
  const lengths = <LengthSwitch value={length} onChange={choose} />;
  // The art's height grows with the page's width; on a narrow page the minimum takes over, so the
  // title, tabs and subtitle keep their room.
  const headerHeight = Math.max(
    (HOME_HEADER_HEIGHT * width) / HEADER_ARTBOARD_WIDTH,
    top + LEAST_HEADER,
  );
  return (
    <View style={discoveryStyles.canvas}>
      <HomeRefreshFlatList
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={() => {
          // A second pull during a refresh would replace the awaited coins, so it is ignored, as
          // is one without focus.
          if (focused && !refreshing) refresh();
        }}
        scrollY={scrollY}
        statusBarBlur={false}
        data={FIVE_MINUTE_COINS}
        keyExtractor={(coin) => coin}
        viewabilityConfigCallbackPairs={reports}
        ListHeaderComponent={
          <View style={{ minHeight: headerHeight }}>
            <View style={[styles.art, { top: top - ART_INSET }]}>
              <UpOrDownHeaderDecorations width={width} />
            </View>
            <ScrollingPageHeader {...header}>{lengths}</ScrollingPageHeader>
            <Text style={discoveryStyles.skySubtitle}>{ROUND_LENGTH_LABEL[length].subtitle}</Text>
          </View>
        }
        renderItem={({ item: coin }) => (
          <Round
            {...pull}
            coin={coin}
            length={length}
            active={focused && isSettled && inView.includes(coin)}
            motion={inMotion.includes(coin)}
          />
        )}
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      />
      <PinnedPageHeader {...header}>{lengths}</PinnedPageHeader>
    </View>
  );
}

/**
 * Counted from below the top inset, which is added to it.
 */
const LEAST_HEADER = 142;
/** The coins were drawn beside a title that begins this far down. */
const ART_INSET = 47;

const styles = StyleSheet.create({
  art: { position: 'absolute' },
  card: { width: 'auto', marginHorizontal: 16, marginBottom: 16 },
});
