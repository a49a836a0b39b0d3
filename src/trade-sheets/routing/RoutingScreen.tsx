/*
 * Shows one order while it is still under way, offers to cancel it, and gives way to the result
 * route once the order is over. The route's texts are checked first; then a watch made for the
 * signed-in identity and this order polls while the screen has focus, and its state reaches the
 * render as an external store. The wording comes from routingView, the cancel note from the
 * order's reason code or from the watch. Losing focus stops the watch and empties its state, so a
 * return starts again from nothing.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { validTradeOrderId } from '../../money/pendingTrade';
import { announce } from '../../platform/announce';
import { monotonicNow } from '../../platform/monotonic';
import { getMe } from '../../server/endpoints/accounts';
import { cancelAggOrder, getAggOrder, getOrder } from '../../server/endpoints/trading';
import { useSignedIn } from '../../session/signedIn';
import { goBack } from '../../ui/goBack';
import { MotionCollapse } from '../../ui/MotionCollapse';
import { colors, textStyles } from '../../ui/theme';
import { useLatest } from '../../ui/useLatest';
import { followOrder } from '../../wallet/openOrder';
import { clearPendingTrade } from '../../wallet/pendingTrade';
import { moneySettled } from '../../wallet/tradingAccount';
import { DetailsToggle } from '../DetailsToggle';
import { FactoidList } from '../FactoidList';
import { playOrderEnd } from '../orderEnd';
import { orderSide } from '../receipt/naming';
import { SheetFooter } from '../SheetFooter';
import { tradeOutcomeLabel } from '../sideLabels';
import { TradeConfirmationBackground } from '../TradeConfirmationBackground';
import { TradeMarketCard } from '../TradeMarketCard';
import { TradeSheet } from '../TradeSheet';
import { TradeStatusHero } from '../TradeStatusHero';
import { TradeUnavailable } from '../TradeUnavailable';
import { TradeVenueAttribution } from '../TradeVenueAttribution';
import { consumeTradeHapticFeedback, discardTradeHapticFeedback } from '../tradeHaptics';
import { useRouteTexts } from '../useRouteTexts';
import { cancellationMessage, cancelOutcomeUnknown } from './cancellation';
import { canCancel, createOrderWatch, type OnOrderEnd } from './orderWatch';
import { routingView } from './routingView';

/**
 * Each of these but side is spread unchanged into the receipt's params when the order ends.
 */
type Param =
  'orderId' | 'provider' | 'title' | 'side' | 'sideLabel' | 'selection' | 'imageUrl' | 'amount';
type Params = ReturnType<typeof useRouteTexts<Param>>;

/**
 * The watch reaches the outside only through this object. It lives at module level, so its
 * identity is fixed and the useMemo below need not depend on it.
 */
const setup = {
  monotonic: monotonicNow,
  getMe,
  getAggOrder,
  getOrder,
  cancelAggOrder,
  clearPendingTrade,
  consumeTradeHapticFeedback,
  discardTradeHapticFeedback,
  playOrderEnd,
  moneySettled,
  followOrder,
};

/** Most orders are over sooner, and only their end is worth saying. */
const PASSING_MS = 1_500;

/** Stays with an order until it is over, and then turns into its receipt. */
export function RoutingScreen() {
  const params = useRouteTexts<Param>();
  const { orderId } = params;
  // The check stands before Routing is mounted, so no watch is created and no request is sent for
  // an id that fails it.
  if (!validTradeOrderId(orderId)) {
    return (
      <TradeUnavailable message="The order reference is missing or invalid. Open a trade from Portfolio → Orders to check its status before placing another order." />
    );
  }
  return <Routing orderId={orderId} params={params} />;
}

function useOrderWatch(orderId: string, params: Params) {
  const { identity } = useSignedIn();
  const isAgg = params.provider === 'agg';
  // A new watch is made only for another identity, order or provider. A new one on each render
  // would change the focus callback and so stop and restart the polling.
  const watch = useMemo(
    () => createOrderWatch({ identity, orderId, isAgg }, setup),
    [identity, orderId, isAgg],
  );
  const latest = useLatest(params);
  // The effect depends on the watch and not on the params, which showReceipt reads from
  // latest.current at the moment the order ends.
  useFocusEffect(
    useCallback(() => {
      const showReceipt: OnOrderEnd = (order, cleared) => {
        // The route's side is taken out of the spread, so that if orderSide yields nothing the
        // receipt gets no side at all, rather than the route's text.
        const { side: given, ...others } = latest.current;
        const side = orderSide(order, given);
        // Replacing keeps the finished order's screen out of the way back from the receipt. Only a
        // side of 'sell' gives 'sold'; any other side, or none, gives 'placed'.
        router.replace({
          pathname: '/trade/result',
          params: {
            ...others,
            ...(side && { side }),
            state: order.side === 'sell' ? 'sold' : 'placed',
            ...(cleared?.refusal === 'region' && { refusal: 'region' }),
          },
        });
      };
      watch.start(showReceipt);
      // As the effect's cleanup, stop runs on blur and on unmount, and before the effect runs
      // again for a new watch.
      return watch.stop;
    }, [watch, latest]),
  );
  const state = useSyncExternalStore(watch.subscribe, watch.get, watch.get);
  return { ...state, isAgg, mayCancel: canCancel(state, isAgg), cancel: watch.cancel };
}

function Routing({ orderId, params }: { orderId: string; params: Params }) {
  const watch = useOrderWatch(orderId, params);
  const { order, failed, requesting, cancelMessage } = watch;
  const view = routingView(order, watch.isAgg, failed);
  const [open, setOpen] = useState(false);
  // The details are folded up each time the screen gains focus, since its local state outlives a
  // blur.
  useFocusEffect(useCallback(() => setOpen(false), []));

  const news = `${view.title}. ${view.message}`;
  // The effect depends on the text alone: polls that change nothing leave the timer running, while
  // a new wording starts the wait again. A state replaced after 800 ms is therefore not spoken.
  useEffect(() => {
    const timer = setTimeout(() => announce(news), PASSING_MS);
    return () => clearTimeout(timer);
  }, [news]);

  // canCancel does not look at this reason code, so the button stays in view for an uncertain
  // cancellation, disabled and with its own label.
  const isUnclear = cancelOutcomeUnknown(order);
  // During a request the order's reason code is passed over, so an earlier rejection does not
  // stand beside "Requesting…". Afterwards the code's message wins over the one the watch keeps.
  const cancelText = (!requesting && cancellationMessage(order?.cancelReasonCode)) || cancelMessage;
  let cancelLabel = isUnclear ? 'Checking cancellation…' : 'Cancel order';
  if (requesting) cancelLabel = 'Requesting…';

  return (
    <TradeSheet
      expanded
      animateEntrance={false}
      onClose={goBack}
      background={<TradeConfirmationBackground />}
      footer={
        <SheetFooter
          {...(view.resting
            ? { label: 'Done', onPress: goBack }
            : {
                label: order && !failed ? 'In progress' : 'Checking…',
                disabled: true,
                loading: true,
              })}
          tone="dark"
          note={cancelText}
          secondary={
            watch.mayCancel
              ? {
                  label: cancelLabel,
                  // It comes where "Confirm" was, under a thumb that may still be at it.
                  figures: view.title,
                  disabled: requesting || isUnclear,
                  // The promise can be dropped because cancel catches failed requests itself and
                  // turns them into cancelMessage.
                  onPress: () => void watch.cancel(),
                }
              : undefined
          }
        />
      }
    >
      <TradeStatusHero silent status={view.status} title={view.title} onClose={goBack} />
      {params.title ? (
        <TradeMarketCard
          title={params.title}
          side={tradeOutcomeLabel(
            orderSide(order ?? {}, params.side),
            params.selection,
            params.sideLabel,
          )}
          imageUrl={params.imageUrl}
        />
      ) : null}
      <View style={styles.facts}>
        <Text style={styles.message}>{view.message}</Text>
        <FactoidList rows={view.rows} />
        {order?.venue ? <TradeVenueAttribution venue={order.venue} /> : null}
        <DetailsToggle label="Order details" open={open} onToggle={() => setOpen(!open)} />
        <MotionCollapse open={open}>
          <FactoidList rows={[{ label: 'Order', value: orderId }]} />
        </MotionCollapse>
      </View>
    </TradeSheet>
  );
}

const styles = StyleSheet.create({
  facts: { gap: 16 },
  message: { ...textStyles.bodySmall, color: colors.textMid },
});
