/*
 * Shows the chosen list of positions or orders, with a picker for the list, and opens the sheet
 * for sharing a gain. The insights go through rowsOf, which yields null while there is nothing to
 * list, an empty array for a list without entries, or the rows; each case has its own view. Each
 * row then becomes a card, and those with an order that can be discussed pass through TradeCard to
 * get likes and comments. The shared card and the last social error are held at the top, since
 * there is one of each for the whole list.
 */
import { type Href, router } from 'expo-router';
import { type ComponentProps, memo, useMemo, useState } from 'react';
import { type Animated, StyleSheet, Text, View } from 'react-native';
import { ownMarketRecord } from '../markets/marketRecord';
import { PnlCard2 } from '../people/share/PnlCard2';
import type { PnlShareCard } from '../people/share/pnlShareCard';
import { ShareSheet } from '../people/share/ShareSheet';
import { AggIntentRecovery } from '../trading/AggIntentRecovery';
import { AggPayoutActivity } from '../trading/AggPayoutActivity';
import { AlertText } from '../ui/AlertText';
import { NearRows } from '../ui/NearRows';
import { Notice } from '../ui/Notice';
import { colors, textStyles } from '../ui/theme';
import { useReadings } from '../ui/useReading';
import { HeadingPicker } from './HeadingPicker';
import { LoadingCards } from './LoadingCards';
import { soldMarketIds } from './legacyRows';
import { PositionCard } from './PositionCard';
import { periodDataOf, periodLabelOf } from './period';
import { emptyListOf, filtersFor, type PositionFilter, rowsOf } from './positionLists';
import { type PositionRow, rowKey } from './positionRows';
import { type PeriodChoice, SectionHead } from './SectionHead';
import { readTogether } from './tradeSocial';
import type { useInsightsData } from './useInsightsData';
import { type ListedTrade, useFreshTradeSocial, useTradeSocial } from './useTradeSocial';

/**
 * The timeframe and its setter come in through PeriodChoice. They stay bundled as choice, to be
 * handed on whole to the heading and the unread view.
 */
type Props = PeriodChoice & {
  insights: ReturnType<typeof useInsightsData>;
  filter: PositionFilter;
  onFilter: (filter: PositionFilter) => void;
  /** What the page leaves between its parts. */
  gap: number;
  /**
   * The page's own scroll value, which the list needs because it doesn't scroll by itself.
   */
  scrollY: Animated.Value;
};

/**
 * Keeps the card as it was when tapped, so a refresh doesn't change the figures in an open sheet.
 * The holding and the account are noted to check later that it may still be shown.
 */
type SharedCard = { holdingId?: string; card: PnlShareCard; by: string | null };

/** What older accounts sold on; a market that can't be read goes without its name. */
function useSoldTitles(orders: Parameters<typeof soldMarketIds>[0] | undefined) {
  // The fallback to an empty list stands inside the memo, so missing orders don't give a new array
  // of ids on each render.
  const ids = useMemo(() => soldMarketIds(orders ?? []), [orders]);
  // The readings must come in the order of the ids, since the map below pairs the two by index.
  const markets = useReadings(ownMarketRecord, ids, { freshMs: Number.POSITIVE_INFINITY });
  return useMemo(
    () =>
      new Map(markets.flatMap(({ value }, at) => (value ? [[ids[at] ?? '', value.question]] : []))),
    [ids, markets],
  );
}

function routeOf({ journalOrderId, openReceipt, title, outcome, conditionId }: PositionRow) {
  // A journal order wins over the market, even if the row has both. It opens the result when there
  // is a receipt to show and the routing otherwise; a row with neither id has no route, and its
  // card can't be pressed.
  if (journalOrderId) {
    const params = { provider: 'agg', orderId: journalOrderId, title, side: outcome };
    return { pathname: openReceipt ? '/trade/result' : '/trade/routing', params } satisfies Href;
  }
  return conditionId
    ? ({ pathname: '/market/[id]', params: { id: conditionId } } satisfies Href)
    : null;
}

export function PositionsSection({ insights, filter, onFilter, gap, scrollY, ...choice }: Props) {
  const { data, loading, error, identity, isCurrent } = insights;
  const { timeframe } = choice;
  // One sheet serves the whole list, so it isn't tied to a row that may be unmounted while
  // scrolling.
  const [shared, setShared] = useState<SharedCard | null>(null);
  const [socialError, setSocialError] = useState<string | null>(null);
  useFreshTradeSocial();
  const soldTitles = useSoldTitles(data?.orders);
  // Only the fact of failure goes into the rows, so a change in the error's wording doesn't build
  // them anew.
  const failed = error !== null;
  const rows = useMemo(
    () => rowsOf(data, { filter, period: timeframe, loading, failed, soldTitles }),
    [data, filter, timeframe, loading, failed, soldTitles],
  );
  // Looked up by order id for each row. Made again only when the rows change, so the cards get the
  // same arrays on other renders and their memo can hold.
  const together = useMemo(() => readTogether(rows ?? []), [rows]);
  // A gain that no longer stands isn't shared either.
  const isOffered = rows?.some((row) => row.shareData && row.holdingId === shared?.holdingId);
  // Set during render, which React allows for a component's own state: it renders again before the
  // sheet is drawn with a stale card. Null ends the condition, so this can't loop. Rows that turn
  // null close the sheet as well.
  if (shared && (!isOffered || shared.by !== identity)) setShared(null);
  const filters = filtersFor(data);
  // Falls back to 'Open' if the current filter isn't among those offered for this data.
  const label = filters.find(({ key }) => key === filter)?.label ?? 'Open';
  // Spoken only when the rows are known: three open ones give "Showing Open, 3. Change list", and
  // unread ones "Showing Open. Change list".
  const counted = rows ? `, ${rows.length}` : '';

  // The two agg parts stay mounted whichever list is chosen; the filter only switches the payout
  // history on. The rows are keyed by filter, so another list starts with fresh state.
  return (
    <>
      <SectionHead
        title={
          <HeadingPicker
            variant="title"
            label={label}
            count={rows?.length}
            options={filters}
            value={filter}
            onSelect={onFilter}
            align="left"
            menuWidth={232}
            accessibilityLabel={`Showing ${label}${counted}. Change list`}
          />
        }
        {...choice}
      />
      {data?.agg ? (
        <>
          <AggIntentRecovery userId={data.userId} />
          <AggPayoutActivity showHistory={filter === 'pending'} />
        </>
      ) : null}
      {rows === null || !data ? (
        <Unread filter={filter} insights={insights} {...choice} />
      ) : rows.length === 0 ? (
        <EmptyCard {...emptyListOf(data, filter, timeframe)} />
      ) : (
        <>
          <AlertText text={socialError} style={styles.error} />
          <NearRows
            key={filter}
            items={rows}
            keyOf={rowKey}
            gap={gap}
            scrollY={scrollY}
            renderRow={(row) => (
              <ListedCard
                row={row}
                userId={data.userId}
                accountRestricted={data.accountRestricted}
                orderIds={together.get(row.orderId ?? '')}
                identity={identity}
                isCurrent={isCurrent}
                onShare={setShared}
                onError={setSocialError}
              />
            )}
          />
        </>
      )}
      {shared ? (
        <ShareSheet title="Share your PnL" onClose={() => setShared(null)}>
          <PnlCard2 d={shared.card} />
        </ShareSheet>
      ) : null}
    </>
  );
}

/**
 * The card is memoised, so these props should keep their identity between renders. That is why the
 * parent hands over its state setters as they are and not wrapped in new functions.
 */
type ListedProps = Pick<ListedTrade, 'userId' | 'isCurrent' | 'onError'> & {
  row: PositionRow;
  accountRestricted: boolean;
  /** The trades whose counts are read with those of this one. */
  orderIds?: readonly string[];
  identity: string | null;
  onShare: (shared: SharedCard) => void;
};

/** Drawn again only for what it shows. */
const ListedCard = memo(function ListedCard({ row, identity, onShare, ...props }: ListedProps) {
  // Still part of the memoised props; taken apart here because only some of them go on to the
  // plain card.
  const { accountRestricted, userId, orderIds, isCurrent, onError } = props;
  const { holdingId, orderId, shareData: card } = row;
  const route = routeOf(row);
  // The share button exists only for a row with share data. Whether the insights are still current
  // is asked at the tap and not at render, so a card left over from before does nothing.
  const shown = {
    p: row,
    accountRestricted,
    onPress: route ? () => router.push(route) : undefined,
    onShare: card ? () => isCurrent() && onShare({ holdingId, card, by: identity }) : undefined,
  };
  return orderId && orderIds ? (
    <TradeCard {...shown} trade={{ userId, orderId, orderIds, isCurrent, onError }} />
  ) : (
    <PositionCard {...shown} />
  );
});

/**
 * The order ids reach this card only when both the order and its group are known; other rows get a
 * plain card without likes or comments.
 */
type TradeProps = ComponentProps<typeof PositionCard> & { trade: ListedTrade };

/** Reads what others say of the trade once its card is near the window. */
function TradeCard({ trade, ...card }: TradeProps) {
  // Hooks can't be called conditionally, so rows without a trade are kept out by choosing another
  // component and not by a test in here.
  const { social, likeFeedback, toggleLike, openComments } = useTradeSocial(trade);
  return (
    <PositionCard
      {...card}
      social={social}
      likeFeedback={likeFeedback}
      onLike={() => void toggleLike()}
      onComments={() => void openComments()}
    />
  );
}

/**
 * Shown when the rows are null or there is no data, so it has to tell loading from failure by
 * itself.
 */
type UnreadProps = Pick<Props, 'insights' | 'filter' | 'timeframe'>;

function Unread({ insights: { data, loading }, filter, timeframe }: UnreadProps) {
  // The account has been read but not this period. The message then speaks of orders whichever
  // list is chosen, as in "Loading all orders…" for the lifetime.
  if (data && !periodDataOf(data, timeframe)) {
    const period = timeframe === 'lifetime' ? 'all' : periodLabelOf(timeframe);
    return (
      <Text style={styles.text}>
        {loading ? `Loading ${period} orders…` : 'Orders could not be loaded. Pull to refresh.'}
      </Text>
    );
  }
  // What went wrong is said above the list.
  if (!loading) return null;
  // Changes the caption alone; the placeholder cards are those of positions in both cases.
  const listsOrders = filter === 'pending' || filter === 'orders';
  return (
    <LoadingCards
      kind="position"
      caption={listsOrders ? 'Loading your orders…' : 'Loading your positions…'}
    />
  );
}

/**
 * Outside the component because it needs nothing from it.
 */
const addFunds = () => router.push({ pathname: '/setup', params: { view: 'funds' } });

/**
 * Takes the fields of emptyListOf as its props, so the choice of words and of the button stays
 * there. Without offersFunds the notice has no action.
 */
const EmptyCard = ({ title, text, offersFunds }: ReturnType<typeof emptyListOf>) => (
  <View>
    <Notice
      title={title}
      text={text}
      action={offersFunds ? { label: 'Add funds', onPress: addFunds } : undefined}
    />
  </View>
);

const styles = StyleSheet.create({
  text: {
    ...textStyles.bodySmall,
    paddingVertical: 24,
    textAlign: 'center',
    color: colors.textMid,
  },
  error: { ...textStyles.caption, color: colors.redText },
});
