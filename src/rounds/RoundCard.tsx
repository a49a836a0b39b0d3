import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { CoinSymbol } from '../markets/coins';
import { seedMarket } from '../markets/seeds';
import { serverNow } from '../server/serverClock';
import { BtcFiveMinuteCardView } from './RoundCardView';
import type { RoundLength } from './roundLengths';
import { roundWindow } from './roundRules';
import { type UpDownRound, useBtcFiveMinute, useFiveMinuteRound } from './useUpDownRound';

type RailCardProps = {
  coin?: CoinSymbol;
  length?: RoundLength;
  state: UpDownRound;
  active: boolean;
  motion?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** The card of a round, which opens the round's market. */
export function BtcFiveMinuteRailCard({
  coin = 'BTC',
  length = '5m',
  state,
  active,
  ...look
}: RailCardProps) {
  function open() {
    const { market } = state;
    const { slug, endMs } = roundWindow(coin, length, serverNow());
    // A round may have turned over since the card was drawn.
    if (!active || market?.slug !== slug || market.closesAtMs !== endMs) return;
    seedMarket(market);
    router.push({ pathname: '/market/[id]', params: { id: market.conditionId } });
  }
  return (
    <BtcFiveMinuteCardView
      {...state}
      {...look}
      coin={coin}
      length={length}
      active={active}
      onOpenMarket={open}
    />
  );
}

type RoundCardProps = {
  coin: CoinSymbol;
  active: boolean;
  motion: boolean;
  /** Another value asks for another try. */
  refreshKey: unknown;
  /** Hears which market the card stands for, or null while there is none. */
  onMarket?: (conditionId: string | null) => void;
  style?: StyleProp<ViewStyle>;
};

/** A coin's five-minute round, followed by the card itself. */
export function FiveMinuteRoundCard({
  coin,
  active,
  motion,
  refreshKey,
  onMarket,
  style,
}: RoundCardProps) {
  const state = useFiveMinuteRound(coin, active);
  const { retry } = state;
  const lastKey = useRef(refreshKey);
  useEffect(() => {
    if (lastKey.current === refreshKey) return;
    lastKey.current = refreshKey;
    retry();
  }, [refreshKey, retry]);

  const conditionId = state.market?.conditionId ?? null;
  useEffect(() => {
    onMarket?.(conditionId);
  }, [onMarket, conditionId]);
  useEffect(() => () => onMarket?.(null), [onMarket]);

  return (
    <BtcFiveMinuteRailCard
      coin={coin}
      state={state}
      active={active}
      motion={motion}
      style={style}
    />
  );
}

type BtcCardProps = { active: boolean; visible?: boolean; style?: StyleProp<ViewStyle> };

/** Follows its round also while it is hidden. */
export function BtcFiveMinuteCard({ active, visible = true, style }: BtcCardProps) {
  const state = useBtcFiveMinute(active);
  return visible ? <BtcFiveMinuteRailCard state={state} active={active} style={style} /> : null;
}
