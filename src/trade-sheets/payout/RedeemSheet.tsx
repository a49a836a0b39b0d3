/*
 * Shows a payout claim from its first look to its end, with a footer that fits the stage it is in.
 * `useAggRedemption` holds the claim, `claimView` puts it into words, and the trading account
 * decides only whether a new claim may be sent. A swipe arms the feedback and then acts on the
 * claim, and the outcome that follows changes title, amounts and footer together. Refusals and
 * finished claims take the swipe away and leave buttons.
 */
import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { executionReady } from '../../money/evidence';
import { type AggRedemption, redemptionLegs } from '../../money/redemptions';
import { venueName } from '../../money/venueNames';
import { announce } from '../../platform/announce';
import { serverNow } from '../../server/serverClock';
import { useAggTrading } from '../../trading/useAggTrading';
import { useSpokenAlert } from '../../ui/AlertText';
import { colors, textStyles } from '../../ui/theme';
import { FactoidList } from '../FactoidList';
import { FieldNote } from '../FieldNote';
import { SheetFooter, SwipeFooter } from '../SheetFooter';
import { SheetHeading } from '../SheetHeading';
import { SwipeConfirm } from '../SwipeConfirm';
import { SWIPE_LABELS } from '../swipeLabels';
import { TextButton } from '../TextButton';
import { TradeMarketCard } from '../TradeMarketCard';
import { TradeSheet } from '../TradeSheet';
import { useRouteTexts } from '../useRouteTexts';
import { claimRows, claimView, confirmedAmount, recordRows } from './claimView';
import { useAggRedemption } from './useAggRedemption';
import { useOutcomeFeedback } from './useOutcomeFeedback';

/**
 * A sheet opened straight from a link has nothing behind it, so it goes to the insights screen.
 */
const done = () => (router.canGoBack() ? router.back() : router.replace('/insights'));

/** Claims what a won position pays, or follows a claim that was made before. */
export function RedeemSheet() {
  const { outcomeIds, redemptionId } = useRouteTexts<'outcomeIds' | 'redemptionId'>();
  const claim = useAggRedemption(outcomeIds, redemptionId);
  const trading = useAggTrading();
  const { data, loading, working, error, refusal, outcome } = claim;
  const view = claimView(claim);
  const { following, retryIds, note } = view;
  const payouts = data?.positions.map((position) => ({
    id: position.id,
    rows: claimRows(position, data.ids ?? []),
  }));
  // The two places that `inSight` can point to: the notes when there is an error, otherwise the
  // figures. Once there is a record, the second is left unattached.
  const reason = useRef<View>(null);
  const amounts = useRef<View>(null);
  const busy = loading || working;
  useSpokenAlert(note?.tone === 'error' && note.text);
  const arm = useOutcomeFeedback({ busy, error, outcome });
  const ready = executionReady(trading.account, serverNow());
  // No account, though nothing is loading, counts as still checking. Otherwise the person would be
  // told that trading needs activation when it is merely unread.
  const isUnread = !trading.account && !trading.loading;
  const checking = trading.loading || trading.rechecking || isUnread;
  // Null means that no claim has been made and 'pending' that one is under way; every other
  // outcome is an end.
  const isOver = outcome !== null && outcome !== 'pending';
  const isPaid = outcome === 'confirmed' || outcome === 'partial';
  const paid = data?.record && isPaid && !refusal ? confirmedAmount(data.record) : null;
  // Title and paid amount in one sentence for the screen reader. The effect below depends on the
  // text, so rendering again with the same words does not repeat it.
  const news = isOver && [view.title, paid].filter(Boolean).join(', ');
  useEffect(() => {
    if (news) announce(news);
  }, [news]);

  function refreshAll(): void {
    void claim.refresh();
    trading.refresh();
  }

  function footer() {
    const leave = { label: 'Done', onPress: done };
    // Asked first, because this retry reads everything again and sends nothing, while the next one
    // opens a new claim.
    if (refusal?.next === 'retry')
      return <SheetFooter label="Try again" tone="dark" onPress={refreshAll} secondary={leave} />;
    // The new address carries the outcome ids but no redemption id, so the sheet starts on a fresh
    // claim and does not follow the old one.
    if (retryIds && !refusal) {
      const params = { outcomeIds: JSON.stringify(retryIds) };
      return (
        <SheetFooter
          label={outcome === 'not_sent' ? 'Claim payout' : 'Try again'}
          tone="dark"
          onPress={() => router.replace({ pathname: '/trade/redeem', params })}
          secondary={leave}
        />
      );
    }
    // Past this point there is no refusal and no final outcome, so a swipe still has something to
    // do.
    if (refusal || isOver) return <SheetFooter tone="dark" {...leave} />;
    const isNew = !error && data !== null && data.ids !== null && data.positions.length > 0;
    // Following an earlier claim needs no ready account, since it sends nothing new. A new claim
    // needs both the account and something to pay out.
    const unlocked = data !== null && !busy && (following || (isNew && ready));
    let label = following ? 'Swipe to check status' : 'Swipe to claim payout';
    if (working) label = 'Checking payout…';
    return (
      <SwipeFooter>
        <SwipeConfirm
          label={label}
          figures={JSON.stringify(payouts)}
          disabled={!unlocked}
          {...lockOf({ busy, error, loaded: data !== null, ready, checking })}
          onConfirm={() => {
            // Armed before acting, so that the feedback is in place when the outcome of this swipe
            // comes in.
            arm();
            void claim.act();
          }}
        />
      </SwipeFooter>
    );
  }

  return (
    <TradeSheet onClose={done} footer={footer()} inSight={error ? reason : amounts}>
      <SheetHeading title={view.title} onClose={done} />
      {data?.positions.map(({ id, question, outcome: side, image }) => (
        <TradeMarketCard key={id} title={question} side={side} isNo={false} imageUrl={image} />
      ))}
      <View ref={reason} style={styles.notes}>
        {paid ? <Text style={styles.amount}>{paid}</Text> : null}
        {loading ? <FieldNote label="Checking your payout and saved requests…" /> : null}
        {error ? <FieldNote label={error} tone="error" /> : null}
        {note ? (
          <Text style={[styles.note, note.tone === 'error' && styles.bad]}>{note.text}</Text>
        ) : null}
      </View>
      {data && !refusal ? (
        <View ref={data.record ? null : amounts} style={styles.notes}>
          {data.record && outcome ? (
            <>
              <FactoidList rows={recordRows(data.record, outcome)} />
              <Legs record={data.record} />
            </>
          ) : (
            payouts?.map(({ id, rows }) => <FactoidList key={id} rows={rows} />)
          )}
        </View>
      ) : null}
      {data && !following && isUnread ? (
        <FieldNote label="Your trading account could not be loaded. Trying again…" />
      ) : null}
      {data && !following && !ready && !checking ? (
        <FieldNote label="Trading activation is required before a new payout claim. Your positions and earlier requests remain available." />
      ) : null}
      {refusal?.next === 'done' ? null : (
        <TextButton
          label="Refresh payout status"
          disabled={working}
          onPress={() => {
            // A refresh may bring the end of a claim that is still followed. One that is over has
            // no end left to wait for, so nothing is armed.
            if (following && !isOver) arm();
            refreshAll();
          }}
        />
      )}
    </TradeSheet>
  );
}

type Lock = {
  busy: boolean;
  error: string | null;
  loaded: boolean;
  ready: boolean;
  checking: boolean;
};

/**
 * Gives the reason why the swipe is locked, the first that applies: work under way, then an error,
 * then missing data, and the account last. An error thus hides a missing account, since it has to
 * be dealt with first.
 */
function lockOf({ busy, error, loaded, ready, checking }: Lock) {
  const lock = (lockedLabel: string, tone: 'waiting' | 'blocked', isBusy = false) => ({
    lockedLabel,
    tone,
    busy: isBusy,
  });
  if (busy) return lock('Checking payout…', 'waiting', true);
  if (error) return lock('Claim unavailable', 'blocked');
  if (!loaded) return lock('Claim unavailable', 'waiting');
  // With data loaded, no error and a ready account, the swipe can be locked only because there are
  // no ids or positions to claim.
  if (ready) return lock('Nothing to claim', 'waiting');
  return checking
    ? lock(SWIPE_LABELS.checkingFunds, 'waiting', true)
    : lock(SWIPE_LABELS.noFunds, 'blocked');
}

/**
 * One entry for each part of the payout. A venue with the status in_progress reads as its name, a
 * dot and "in progress"; without a status the dot goes too, and without a venue it is called
 * "Payout leg".
 */
const Legs = ({ record }: { record: AggRedemption }) =>
  redemptionLegs(record).map(({ venue, status, txHash }, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a leg may come without an id, and none moves
    <View key={place}>
      <Text style={styles.leg}>
        {[venue ? venueName(venue) : 'Payout leg', status?.replaceAll('_', ' ')]
          .filter(Boolean)
          .join(' · ')}
      </Text>
      {txHash ? (
        <Text selectable style={styles.hash}>
          {txHash}
        </Text>
      ) : null}
    </View>
  ));

const styles = StyleSheet.create({
  notes: { gap: 12 },
  amount: { ...textStyles.hero, color: colors.success },
  note: { ...textStyles.bodySmall, color: colors.textMid },
  bad: { color: colors.red500 },
  leg: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  hash: { ...textStyles.tiny, color: colors.textMid },
});
