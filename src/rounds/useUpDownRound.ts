/*
 * Gives a screen the current round of a coin and keeps it in step with the clock. A controller
 * made for each coin and length reports its state through onChange, and the hook holds that state
 * with a key. Every render works out the round's window anew and falls back to the initial state
 * when what is held belongs to another key or an earlier round. Live prices are laid over the
 * market last.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useLiveCards } from '../live/prices';
import type { CoinSymbol } from '../markets/coins';
import { chance } from '../platform/chance';
import { onConnectionBack } from '../server/connection';
import { serverNow } from '../server/serverClock';
import { useSignedIn } from '../session/signedIn';
import {
  type BtcFiveMinuteState,
  createBtcFiveMinuteController,
  initialBtcFiveMinuteState,
} from './roundController';
import type { RoundLength } from './roundLengths';
import { roundMarketOf } from './roundMarket';
import { roundWindow } from './roundRules';

type Controller = ReturnType<typeof createBtcFiveMinuteController>;

export type UpDownRound = BtcFiveMinuteState & Pick<Controller, 'retry'>;

/** The scope of what is read of rounds: it ends with the sign-in. */
export function useRoundScope(): string {
  const { identity, version } = useSignedIn();
  return JSON.stringify([identity, version]);
}

/** The live round of a coin, followed while it is `active`. */
export function useUpDownRound(
  coin: CoinSymbol,
  length: RoundLength,
  active: boolean,
): UpDownRound {
  const isOn = useSignedIn().ready && active;
  const scope = useRoundScope();
  const key = `${coin}:${length}`;
  const [held, setHeld] = useState(() => ({ key, state: initialBtcFiveMinuteState(serverNow()) }));
  const controller = useRef<Controller>(null);
  // What the server asked of one length of a coin's rounds holds for the next as well.
  const cooldown = useRef({ coin, untilMs: 0 });

  // Must stay above the effect that calls setActive: effects run in the order they are declared,
  // so the new controller is in place when it is told whether to run.
  useEffect(() => {
    const isSameCoin = cooldown.current.coin === coin;
    const made = createBtcFiveMinuteController({
      coin,
      length,
      serverNow,
      chance,
      initialRetryAtMs: isSameCoin ? cooldown.current.untilMs : undefined,
      // The key goes in with the state, so a render that already has another coin or length
      // doesn't show the old one's round.
      onChange: (state) => setHeld({ key: `${coin}:${length}`, state }),
    });
    controller.current = made;
    const stopWaiting = onConnectionBack(made.connectionBack);
    return () => {
      stopWaiting();
      // Cleanup runs before the next effect body, so a controller for the same coin starts with
      // this wait. Another coin starts without one.
      cooldown.current = { coin, untilMs: made.cooldownUntil() };
      made.stop();
    };
  }, [coin, length]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another coin or length has a controller of its own.
  useEffect(() => controller.current?.setActive(isOn, scope), [isOn, scope, coin, length]);
  // Goes through the ref, so the function stays the same across renders and still reaches the
  // newest controller.
  const retry = useCallback(() => controller.current?.retry() ?? false, []);

  const nowMs = serverNow();
  const window = roundWindow(coin, length, nowMs);
  const state = held.key === key && isOn ? held.state : initialBtcFiveMinuteState(nowMs);
  const market = roundMarketOf(
    coin,
    length,
    state.market,
    window,
    state.market?.conditionId ?? '',
    nowMs,
  );
  // The list keeps its identity while the market does, which spares useLiveCards a new array on
  // every render.
  const markets = useMemo(() => (market ? [market] : []), [market]);
  const [live = null] = useLiveCards(markets, isOn);

  // The state may date from before the turn of the round. A state told at 12:04:59 and rendered at
  // 12:05:00 has another slug, so the hook shows the initial state until the controller reports
  // again.
  const isOver =
    roundWindow(coin, length, state.nowMs).slug !== window.slug || state.market !== market;
  if (isOver) return { ...initialBtcFiveMinuteState(nowMs), retry };
  return { ...state, market: live, nowMs, retry };
}

export const useFiveMinuteRound = (coin: CoinSymbol, active: boolean): UpDownRound =>
  useUpDownRound(coin, '5m', active);

export const useBtcFiveMinute = (active: boolean): UpDownRound => useFiveMinuteRound('BTC', active);
