/*
 * Chooses and orders the blocks between hero and talk from three things in the page value: the
 * view, the market's class and its resolution. Games, up-or-down rounds and other coin markets
 * have their own buying blocks, and the plain outcome list covers the rest as well as anything no
 * longer in trade. Notices about failed or late readings come from the chart and holder contexts
 * and stand above the buying blocks.
 */
import { memo } from 'react';
import { type Animated, StyleSheet, Text } from 'react-native';
import { MatchedVenues } from '../markets/MatchedVenues';
import { colors, textStyles } from '../ui/theme';
import { useChart, useChartReplies } from './chart/chart';
import { MarketResolutionNotice } from './hero/MarketResolutionNotice';
import { useHolders } from './holders/holders';
import { MarketFacts } from './MarketFacts';
import { roundThemeOf } from './marketClass';
import { resolutionNotice } from './marketResolution';
import { OutcomeList } from './OutcomeList';
import { usePage } from './page';
import { PositionsBlock } from './positions/PositionsBlock';
import { RelatedMarkets } from './RelatedMarkets';
import { RoundActions } from './round/RoundActions';
import { canBuyOn } from './rowPurchase';
import { GameLines } from './sports/GameLines';
import { ThresholdActions } from './ThresholdActions';

/**
 * The venues style below counts on this distance, so a parent that spaces the sections differently
 * would shift that row.
 */
export const SECTION_GAP = 32;

type Props = { scrollY: Animated.Value };

/** What stands between a market's hero and what people say of it. */
export const MarketSections = memo(function MarketSections({ scrollY }: Props) {
  const { view, marketClass, resolution } = usePage();
  const { upOrDown, coinMarket } = marketClass;
  const isGame = view.kind === 'sport';
  const { canTrade } = resolution;
  // A coin market in trade has its action buttons and no list; when trading stops, the buttons go
  // and the list takes their place. A game follows the same rule.
  const listsOutcomes = !canTrade || !(isGame || coinMarket);
  // A market can be open with no row to buy. The notice is then worked out from a copy with
  // canTrade false, while the layout below keeps the real value.
  const offersNothing = !isGame && !view.outcomes.some((row) => canBuyOn(view, row));
  const notice = resolutionNotice(
    view,
    offersNothing ? { ...resolution, canTrade: false } : resolution,
  );
  // Where each row tells its own venues, the market's would only repeat them.
  const rowsTellVenues = !coinMarket && view.outcomes.some(({ matches }) => matches?.matchStatus);
  return (
    <>
      {view.sport ? null : <PositionsBlock gap={SECTION_GAP} />}
      {roundThemeOf(marketClass) || rowsTellVenues ? null : (
        <MatchedVenues matches={view.matches} style={styles.venues} />
      )}
      <ReadNotices />
      {isGame ? <GameLines /> : null}
      {notice ? <MarketResolutionNotice {...notice} /> : null}
      {canTrade && upOrDown ? <RoundActions /> : null}
      {canTrade && coinMarket && !upOrDown ? <ThresholdActions /> : null}
      {listsOutcomes ? <OutcomeList scrollY={scrollY} /> : null}
      <MarketFacts />
      <RelatedMarkets />
    </>
  );
});

/** What of the page could not be read lately. */
function ReadNotices() {
  const { marketClass } = usePage();
  const { mode } = useChart();
  const { chances, coinPrices } = useChartReplies();
  const { unavailable } = useHolders();
  // Price mode counts for coin markets alone. It decides which reading is reported on, so trouble
  // with the chart that isn't shown stays unmentioned.
  const showsPrice = marketClass.coinMarket && mode === 'Price';
  // Its words would push the buttons away, and go again with the next try.
  const isBusy = chances?.pending || chances?.refreshing || chances?.awaited.includes(true);
  // Each entry is its text or a falsy value, and the filter keeps the texts. They serve as keys
  // too: "Chart updates are delayed." is listed twice, but showsPrice rules out both at once.
  const notices = [
    showsPrice && coinPrices?.delayed && 'Chart updates are delayed.',
    !showsPrice &&
      chances?.unavailable &&
      !isBusy &&
      'Price history is unavailable for one or more outcomes.',
    !showsPrice && chances?.delayed && 'Chart updates are delayed.',
    unavailable && 'Holder rankings are unavailable.',
  ].filter((notice) => typeof notice === 'string');
  return notices.map((notice) => (
    <Text key={notice} accessibilityLiveRegion="polite" style={styles.notice}>
      {notice}
    </Text>
  ));
}

/**
 * The bottom margin is 12 - 32 = -20, which takes back part of the section gap and leaves 12.
 */
const styles = StyleSheet.create({
  // They belong to the buttons below them.
  venues: { marginTop: 0, marginBottom: 12 - SECTION_GAP },
  notice: {
    paddingVertical: 24,
    ...textStyles.bodySmall,
    textAlign: 'center',
    color: colors.textMid,
  },
});
