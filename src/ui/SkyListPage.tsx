/*
 * Lays out a page as one refreshable list whose header block scrolls along, with a pinned header
 * drawn over it. A single scroll value, created here, goes to the list and to both headers, so all
 * three work from the same position. Optional art, the title and an optional head stand in that
 * order above the first row.
 */
import { type ReactElement, type ReactNode, useState } from 'react';
import { Animated, type FlatListProps, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { discoveryStyles } from './discoveryStyles';
import { HEADER_ARTBOARD_WIDTH, HOME_HEADER_HEIGHT } from './HeaderArt';
import { HomeRefreshFlatList } from './HomeRefreshFlatList';
import { PinnedPageHeader } from './PinnedPageHeader';
import { usePageWidth } from './pageWidth';
import { ScrollingPageHeader } from './ScrollingPageHeader';
import { homeRefreshRestingOffset } from './useHeaderRefresh';

/** Room under the status bar that a drawn header needs at least. */
const LEAST_ART_HEIGHT = 142;

type Props<Item> = Pick<
  FlatListProps<Item>,
  | 'data'
  | 'keyExtractor'
  | 'renderItem'
  | 'onViewableItemsChanged'
  | 'onEndReached'
  | 'onEndReachedThreshold'
  | 'initialNumToRender'
  | 'windowSize'
> & {
  title: string;
  onBack: () => void;
  /**
   * Not read here: it travels to the list in the rest spread, together with `onRefresh` and the
   * picked list props.
   */
  refreshing: boolean;
  onRefresh: () => void;
  /** Decorates the sky, which is then shown in full. */
  art?: ReactNode;
  /** Between the title and the first row. */
  head?: ReactNode;
  empty?: ReactElement | null;
  footer?: ReactElement | null;
  paddingBottom: number;
};

/** A page that is one long list under the home sky. */
export function SkyListPage<Item>({
  title,
  onBack,
  art,
  head,
  empty,
  footer,
  paddingBottom,
  ...list
}: Props<Item>) {
  const width = usePageWidth();
  const { top } = useSafeAreaInsets();
  const restingOffset = homeRefreshRestingOffset(top);
  // Starts where the list rests, not at 0. The state initialiser keeps the same object through
  // every render, even if the inset changes later.
  const [scrollY] = useState(() => new Animated.Value(restingOffset));
  const header = { title, onBack, scrollY, restingOffset };
  // Keeps the artboard's proportions at this page's width. With `art`, the header block is at
  // least this high and at least `top` + 142: under an inset of 50 that floor is 192.
  const artHeight = (HOME_HEADER_HEIGHT * width) / HEADER_ARTBOARD_WIDTH;
  return (
    <View style={discoveryStyles.canvas}>
      <HomeRefreshFlatList
        {...list}
        width={width}
        refreshOffset={top}
        scrollY={scrollY}
        statusBarBlur={false}
        contentContainerStyle={{ paddingBottom }}
        ListHeaderComponent={
          <View style={art ? { minHeight: Math.max(artHeight, top + LEAST_ART_HEIGHT) } : null}>
            {art}
            <ScrollingPageHeader {...header} />
            {head}
          </View>
        }
        ListEmptyComponent={empty}
        ListFooterComponent={footer}
      />
      <PinnedPageHeader {...header} />
    </View>
  );
}
