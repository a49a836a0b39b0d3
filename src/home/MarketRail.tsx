import { memo, useEffect, useMemo, useRef } from 'react';
import {
  FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native';
import { LiveMarketCard } from '../markets/LiveMarketCard';
import { MARKET_CARD_WIDTH, MarketCardSkeleton } from '../markets/MarketCard';
import type { CommentActivity } from '../markets/MarketCardFooter';
import type { LiveMarket } from '../markets/types';
import { FadeInOver } from '../ui/FadeInOver';
import { usePageWidth } from '../ui/pageWidth';
import { openMarket, openMarketComments } from './openMarket';

const GAP = 12;
/** What a narrow screen shows of the next card, so that the row looks as if it went on. */
const PEEK = 24;

/** The places of the cards that can be seen; the end is not among them. */
export type RailWindow = { start: number; end: number };

export const useRailCardWidth = () => Math.min(MARKET_CARD_WIDTH, usePageWidth() - 2 * GAP - PEEK);

type Props = {
  title: string;
  markets: readonly LiveMarket[];
  comments: ReadonlyMap<string, CommentActivity>;
  /** When its skeleton was first shown, if it ever was. */
  loadingSince: number | null;
  onWindow: (window: RailWindow) => void;
};

export const MarketRail = memo(function MarketRail({
  title,
  markets,
  comments,
  loadingSince,
  onWindow,
}: Props) {
  const screen = usePageWidth();
  const width = useRailCardWidth();
  const stride = width + GAP;
  const told = useRef<RailWindow>({ start: 0, end: Math.ceil(screen / stride) });
  // A rail begins at its first card, wherever the one before it stood.
  useEffect(() => onWindow(told.current), [onWindow]);
  // The same object for every card and price: a card is drawn again for whatever is new to it.
  const cardStyle = useMemo(() => ({ width }), [width]);

  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const { x } = nativeEvent.contentOffset;
    const start = Math.max(0, Math.floor(x / stride));
    const end = Math.ceil((x + screen) / stride);
    if (start === told.current.start && end === told.current.end) return;
    told.current = { start, end };
    onWindow(told.current);
  }

  return (
    <FadeInOver
      fill={false}
      loadingSince={loadingSince}
      renderUnder={() => <MarketRailSkeleton title={title} />}
    >
      <FlatList
        horizontal
        data={markets}
        keyExtractor={({ conditionId }) => conditionId}
        renderItem={({ item }) => (
          <LiveMarketCard
            market={item}
            commentActivity={comments.get(item.conditionId)}
            onOpen={openMarket}
            onOpenComments={openMarketComments}
            style={cardStyle}
          />
        )}
        getItemLayout={(_, index) => ({ index, length: stride, offset: GAP + index * stride })}
        initialNumToRender={2}
        windowSize={5}
        onScroll={onScroll}
        scrollEventThrottle={100}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.row}
      />
    </FadeInOver>
  );
});

export function MarketRailSkeleton({ title }: { title: string }) {
  const width = useRailCardWidth();
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={`Loading ${title.toLowerCase()} markets`}
      aria-busy
      style={[styles.row, styles.still]}
    >
      <MarketCardSkeleton showComments style={{ width }} />
      <MarketCardSkeleton showComments style={{ width }} />
    </View>
  );
}

const styles = StyleSheet.create({
  // The room above and below keeps the cards' shadows whole.
  row: { paddingHorizontal: GAP, paddingTop: 12, paddingBottom: 16, gap: GAP },
  still: { flexDirection: 'row', overflow: 'hidden' },
});
