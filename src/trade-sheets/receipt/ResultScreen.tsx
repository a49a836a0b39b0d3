/*
 * Turns the texts of a route into a receipt sheet. The order id is checked first, and only a valid
 * one mounts the inner component, whose hook supplies the receipt, a failure flag, a way to check
 * again and a test of whether the receipt is still current. Hero, body and footer follow from
 * `receipt` and `failed`. Where both are set, the hero and body show the receipt while the footer
 * offers another try.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { validTradeOrderId } from '../../money/pendingTrade';
import { openTab } from '../../ui/openTab';
import { colors, textStyles } from '../../ui/theme';
import { SheetFooter } from '../SheetFooter';
import { tradeOutcomeLabel } from '../sideLabels';
import { TradeConfirmationBackground } from '../TradeConfirmationBackground';
import { TradeMarketCard } from '../TradeMarketCard';
import { TradeReceiptReveal } from '../TradeReceiptReveal';
import { TradeReceiptSkeleton } from '../TradeReceiptSkeleton';
import { TradeSheet } from '../TradeSheet';
import { TradeStatusHero } from '../TradeStatusHero';
import { TradeUnavailable } from '../TradeUnavailable';
import { useRouteTexts } from '../useRouteTexts';
import { useTradeGroup } from '../useTradeGroup';
import { backTarget } from './backTarget';
import type { ReceiptParams } from './naming';
import { ReceiptBody } from './ReceiptBody';
import { ReceiptDetails } from './ReceiptDetails';
import { receiptTitle } from './shownReceipt';
import { useReceipt } from './useReceipt';
import { useShareReceipt } from './useShareReceipt';

/** The receipt of one order. */
export function ResultScreen() {
  const { orderId, provider, ...params } = useRouteTexts<
    'orderId' | 'provider' | keyof ReceiptParams
  >();
  // This check sits in a component apart from `Receipt` because hooks can't be called
  // conditionally: an early return has to come before the order hooks exist at all.
  if (!validTradeOrderId(orderId)) {
    return (
      <TradeUnavailable message="The order reference is missing or invalid. Open a trade from Activity to check its status before placing another order." />
    );
  }
  return <Receipt orderId={orderId} isAgg={provider === 'agg'} params={params} />;
}

type Props = { orderId: string; isAgg: boolean; params: ReceiptParams };

function Receipt({ orderId, isAgg, params }: Props) {
  const { side, title, selection, sideLabel, imageUrl, refusal } = params;
  // The object passed here is new on every render, so its texts, not its identity, show whether
  // anything changed.
  const { receipt, failed, checkAgain, isCurrent } = useReceipt(orderId, isAgg, {
    side,
    title,
    selection,
    sideLabel,
    imageUrl,
    refusal,
  });
  const share = useShareReceipt(receipt, isCurrent);
  const group = useTradeGroup();
  // Both folds live in one object, so each toggle spreads `open` to keep the other fold as it was.
  const [open, setOpen] = useState({ details: false, saving: false });
  // Folds both sections each time the screen gains focus. The empty dependency list matters: a new
  // callback on every render would run the effect again and close a section as soon as it was
  // opened.
  useFocusEffect(useCallback(() => setOpen({ details: false, saving: false }), []));

  const position = receipt?.position;
  // The trailing space belongs to the side, so the subtitle reads well either way: "to your Yes
  // position" with a side of "Yes", "to your position" without one.
  const whose = receipt?.side ? `${receipt.side} ` : '';
  let heading = failed ? 'Trade status unavailable' : 'Loading trade';
  if (receipt) heading = receiptTitle(receipt);

  // The order of the cases matters. Each return narrows what is left, so the code after them deals
  // only with a finished, successful receipt that has not failed to load.
  function footer() {
    if (failed) return <SheetFooter label="Try again" tone="dark" onPress={checkAgain} />;
    if (!receipt) return <SheetFooter label="Loading trade" placeholder />;
    if (!receipt.terminal)
      return <SheetFooter label="Check again" tone="dark" onPress={checkAgain} />;
    // An order that is over without success offers nothing but leaving: no sharing and no way on
    // to a market or position.
    if (receipt.status !== 'success')
      return <SheetFooter label="Done" tone="dark" onPress={group.leave} />;
    // Read while the footer is drawn, not on the press, so the label and the press work from the
    // same target.
    const target = backTarget(group.routes(), receipt.marketId);
    const goOn = () => {
      // A press on a receipt that is no longer current does nothing, rather than moving the user
      // on behalf of another order.
      if (!isCurrent()) return;
      // `dismissTo` goes back to the target if it is already in the stack, so no second copy of
      // that screen is pushed on top. Without a target the positions section of insights is opened
      // instead.
      if (target) router.dismissTo(target);
      else openTab({ pathname: '/insights', params: { section: 'positions' } });
    };
    return (
      <SheetFooter
        label={target && !position ? 'View market' : 'View position'}
        tone="dark"
        onPress={goOn}
        secondary={{
          label: 'Share',
          compact: true,
          disabled: share.pending,
          // `void` drops the result, since a press handler has no use for it. The button is
          // disabled while `share.pending` is set, which keeps a second press from starting
          // another share.
          onPress: () => void share.start(),
        }}
      />
    );
  }

  // The reveal below is keyed by order id and status. A refresh that brings new figures under the
  // same status keeps the key, while a change of status gives a new one.
  return (
    <TradeSheet
      expanded
      animateEntrance={false}
      onClose={group.leave}
      background={<TradeConfirmationBackground />}
      footer={footer()}
    >
      <TradeStatusHero
        status={receipt?.status ?? (failed ? 'error' : 'processing')}
        loading={!receipt && !failed}
        title={heading}
        subtitle={position ? `Added ${position.added} to your ${whose}position` : null}
        subtitleTone="positive"
        onClose={group.leave}
      />
      <TradeReceiptReveal transitionKey={receipt && `${receipt.orderId}:${receipt.status}`}>
        {receipt ? (
          <>
            <ReceiptBody
              receipt={receipt}
              error={share.error}
              savingOpen={open.saving}
              onToggleSaving={() => setOpen({ ...open, saving: !open.saving })}
            />
            <ReceiptDetails
              receipt={receipt}
              open={open.details}
              onToggle={() => setOpen({ ...open, details: !open.details })}
              onRefresh={checkAgain}
            />
          </>
        ) : failed ? (
          <Text style={styles.message}>
            We could not confirm this order’s status. Check again before placing another trade.
          </Text>
        ) : (
          <TradeReceiptSkeleton
            card={
              title ? (
                <TradeMarketCard
                  title={title}
                  side={tradeOutcomeLabel(side, selection, sideLabel)}
                  imageUrl={imageUrl}
                />
              ) : undefined
            }
          />
        )}
      </TradeReceiptReveal>
    </TradeSheet>
  );
}

const styles = StyleSheet.create({
  message: { ...textStyles.body, textAlign: 'center', color: colors.textMid },
});
