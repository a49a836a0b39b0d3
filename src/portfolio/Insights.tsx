/*
 * Lays out the insights screen: a profit headline over a sky, tabs for three sections, a status
 * line and one scrolling section. One call of useInsightsData feeds them all, and its result is
 * turned into a period, the open holdings and their breakdown, which are then handed down.
 * Timeframe, filter, scrubbing and the open sheet are held here, because several parts need them
 * or because they must outlive a change of section. A pull or a tap on the error runs the same
 * refresh.
 */
import { router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { insightsReason } from '../money/insightsReasons';
import type { InsightsTimeframe } from '../server/records/insights';
import { AlertText } from '../ui/AlertText';
import { AppTopBar } from '../ui/AppTopBar';
import { bundledCopy } from '../ui/bundledImages';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { useTabBarClearance } from '../ui/TabBar';
import { colors, textStyles } from '../ui/theme';
import { UnderlineTabs } from '../ui/UnderlineTabs';
import { withHaptic } from '../ui/withHaptic';
import { MoneyStatusOnFocus } from '../wallet/MoneyStatusSession';
import { refreshShownBalance } from '../wallet/useAccountBalance';
import { AnalyticsSection } from './AnalyticsSection';
import { byVenue, toBreakdown } from './allocation';
import { InsightsSky, PnlDetails, PnlHeader } from './PnlHeader';
import { PositionsSection } from './PositionsSection';
import { periodOf } from './period';
import { pnlHeadline } from './pnlHeadline';
import { openHoldings, type PositionFilter } from './positionLists';
import { StatsSection } from './StatsSection';
import { useInsightsData } from './useInsightsData';

const SECTIONS = [
  { key: 'positions', label: 'Positions' },
  { key: 'stats', label: 'Stats' },
  { key: 'analytics', label: 'Analytics' },
];
/**
 * Added to the top inset and the headline's height to size the sky. With an inset of 47 and a
 * headline of 136, that is 47 + 44 + 136 = 227.
 */
const TOP_BAR_HEIGHT = 44;
/**
 * Used until the headline reports its real height. It equals the minHeight of the headline style
 * in PnlHeader, so a headline that fits its minimum doesn't make the sky jump.
 */
const HEADLINE_HEIGHT = 136;
/**
 * Goes both to the content's style and to PositionsSection as a prop, so that the rows of the list
 * stand as far apart as the parts of the page.
 */
const GAP = 12;

/** Each section is a page of its own, and begins at its top. */
const pageOf = (section: string) => ({ section, scrollY: new Animated.Value(0) });

/** Decoded before they are first seen. */
const ART = [
  murnAssets.inRankSky,
  murnAssets.inRankArt,
  murnAssets.inCatCrypto,
  murnAssets.inCatPolitics,
  murnAssets.inCatSports,
];

export function Insights() {
  const { top } = useSafeAreaInsets();
  // The section and its scroll value sit in one state, so no render can pair a new section with
  // the old offset. The scroll view is keyed by section and mounts afresh along with it.
  const [{ section, scrollY }, setPage] = useState(() => pageOf('positions'));
  // Choosing the section already shown returns the same object, so React keeps the state and the
  // page stays where it was scrolled.
  const setSection = useCallback(
    (next: string) => setPage((page) => (page.section === next ? page : pageOf(next))),
    [],
  );
  // What the user picked, which can differ from the filter in use below. The pick is kept, so it
  // applies again if the data later allows it.
  const [chosenFilter, setFilter] = useState<PositionFilter>('open');
  const [timeframe, setTimeframe] = useState<InsightsTimeframe>('lifetime');
  const [headlineHeight, setHeadlineHeight] = useState(HEADLINE_HEIGHT);
  const [isScrubbing, setScrubbing] = useState(false);
  // Tells a refresh the user asked for from loading of another cause, such as a new timeframe.
  // Only the first shows the scroll view's spinner.
  const [isPulled, setPulled] = useState(false);
  // Reads the chosen filter, since the effective one depends on data that this very flag helps to
  // fetch. The fallback below changes only 'orders', so 'closed' comes out the same either way.
  const isListingClosed = section === 'positions' && chosenFilter === 'closed';
  const insights = useInsightsData(timeframe, isListingClosed);
  const { data, loading, error, identity, refresh, isCurrent } = insights;
  // Accounts of the older money system list no orders of their own.
  const filter = chosenFilter === 'orders' && data && !data.agg ? 'open' : chosenFilter;

  // A route parameter stays in place, so a screen opened with section=positions returns to that
  // section at each later focus too.
  const { section: asked } = useLocalSearchParams<{ section?: string }>();
  useFocusEffect(
    useCallback(() => {
      if (asked === 'positions') setSection('positions');
    }, [asked, setSection]),
  );
  useEffect(() => {
    for (const picture of ART) bundledCopy(picture, false);
  }, []);
  // Runs only when loading changes, so the flag set by a pull survives the render before loading
  // turns true, and is dropped once loading ends.
  useEffect(() => {
    if (!loading) setPulled(false);
  }, [loading]);

  // The status fields are picked out one by one, so that the memo depends on their values and not
  // on the identity of the insights object.
  const period = useMemo(
    () => periodOf({ data, loading, error }, timeframe),
    [data, loading, error, timeframe],
  );
  // Shared by two sections: Stats takes the count and the breakdown, Analytics the breakdown
  // alone.
  const open = useMemo(() => openHoldings(data), [data]);
  const breakdown = useMemo(() => toBreakdown(byVenue(open)), [open]);

  const headline = pnlHeadline(period);
  // Closed by whatever the sheet was opened for.
  const [explained, setExplained] = useState<string | null>(null);
  // The sheet shows only while the stored key equals this one. A change of account or timeframe
  // alters the key, so an explanation never stays up beside the figures of another.
  const explanation = JSON.stringify([identity, timeframe]);

  const choice = {
    timeframe,
    // Clears the key as well. Otherwise going from one timeframe to another and back would match
    // the old key again and reopen the sheet.
    onTimeframe(next: InsightsTimeframe) {
      setExplained(null);
      setTimeframe(next);
    },
  };
  // Also the retry of the status line, so a tap on the error shows the spinner too. The balance is
  // refreshed beside the insights, without waiting for them.
  const pull = () => {
    setPulled(true);
    void refresh();
    refreshShownBalance();
  };

  return (
    <View style={styles.page}>
      <MoneyStatusOnFocus />
      <InsightsSky height={top + TOP_BAR_HEIGHT + headlineHeight} />
      <AppTopBar
        transparent
        title="Insights"
        action={murnAssets.seBell}
        actionLabel="Notifications"
        onAction={() => router.push('/notifications')}
      />
      <PnlHeader
        headline={headline}
        onDetails={() => setExplained(explanation)}
        onHeight={(height) => height > 0 && setHeadlineHeight(height)}
      />
      <UnderlineTabs fill items={SECTIONS} value={section} onChange={setSection} />
      <Status insights={insights} onRetry={pull} />
      <EdgeScrollView
        key={section}
        scrollEnabled={!isScrubbing}
        refreshing={isPulled && loading}
        onRefresh={pull}
        scrollY={scrollY}
        paddingBottom={useTabBarClearance()}
        contentContainerStyle={styles.content}
      >
        {section === 'positions' ? (
          <PositionsSection
            {...choice}
            insights={insights}
            filter={filter}
            onFilter={setFilter}
            gap={GAP}
            scrollY={scrollY}
          />
        ) : null}
        {section === 'stats' ? (
          <StatsSection
            {...choice}
            data={data}
            period={period}
            loading={loading}
            openHoldings={open.length}
            breakdown={breakdown}
            isCurrent={isCurrent}
            onScrubChange={setScrubbing}
          />
        ) : null}
        {section === 'analytics' ? (
          <AnalyticsSection {...choice} data={data} loading={loading} breakdown={breakdown} />
        ) : null}
      </EdgeScrollView>
      {explained === explanation && headline.details.length > 0 ? (
        <PnlDetails details={headline.details} onClose={() => setExplained(null)} />
      ) : null}
    </View>
  );
}

type StatusProps = { insights: ReturnType<typeof useInsightsData>; onRetry: () => void };

/** How far the figures below can be relied on. Its room is kept, so that nothing jumps. */
function Status({ insights: { data, loading, error }, onRetry }: StatusProps) {
  // Only data with an agg part carries coverage. Without it there is no gap to look up, and the
  // reason is asked for undefined.
  const coverage = data?.agg?.coverage;
  // Takes the first incomplete one, positions before orders. If both are incomplete, only the
  // reason for positions is told.
  const gap = coverage && [coverage.positions, coverage.orders].find(({ complete }) => !complete);
  const reason = insightsReason(gap?.reason);
  return (
    <View style={styles.status}>
      {loading && data ? (
        <Text style={styles.statusText}>Refreshing · showing last loaded data</Text>
      ) : null}
      {error ? (
        <InteractionPressable
          feedback="opacity"
          hitSlop={10}
          accessibilityRole="button"
          onPress={withHaptic(onRetry)}
          style={[styles.failure, !data && styles.nothing]}
        >
          <AlertText
            text={`${error} Tap to retry.`}
            style={[styles.statusText, styles.failureText]}
          />
        </InteractionPressable>
      ) : null}
      {reason ? <Text style={styles.statusText}>{reason}</Text> : null}
    </View>
  );
}

/**
 * The failure style is neutral while older data still stands below; with no data at all, the
 * nothing style is laid over it and turns it red.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  status: { minHeight: 22, paddingHorizontal: 12, paddingTop: 4, gap: 2 },
  statusText: { ...textStyles.footnote, textAlign: 'center', color: colors.textMid },
  failure: {
    marginTop: 8,
    marginBottom: 12,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 16,
    backgroundColor: colors.neutral,
  },
  nothing: { backgroundColor: colors.red100 },
  failureText: { color: colors.textHigh },
  content: { paddingHorizontal: 12, gap: GAP },
});
