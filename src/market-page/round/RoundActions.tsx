/*
 * Chooses what stands below an up-or-down market's chart for trading. A market with both a theme
 * and a time window gets the shared actions with the round's own buying rules and a bar of
 * chances; others get the plain actions.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import { roundBuysClosed } from '../../rounds/roundRules';
import { serverNow } from '../../server/serverClock';
import { roundThemeOf } from '../marketClass';
import { usePage } from '../page';
import { useLive } from '../pageLive';
import { type RoundBuys, ThresholdActions } from '../ThresholdActions';
import { useServerTime } from '../useServerTime';
import { BtcWinChanceBar } from './BtcWinChanceBar';
import { isSideOpen, winChances } from './roundOdds';

/** Buying and selling an up-or-down market, under which its win chances stand. */
export function RoundActions() {
  const { marketClass } = usePage();
  const { window } = marketClass;
  return roundThemeOf(marketClass) && window ? (
    <CoinRoundActions {...window} />
  ) : (
    <ThresholdActions />
  );
}

function CoinRoundActions({ startMs, endMs }: { startMs: number; endMs: number }) {
  const { view, live } = usePage();
  const { key, outcomes } = view;
  const closing = useServerTime((now) => roundBuysClosed(endMs, now));
  // The names of the sides that the latest quotes leave open, and an empty list when there are
  // none.
  const openSides = useLive((lines) =>
    outcomes.flatMap(({ name }) => (isSideOpen(lines.quotes(key), name) ? [name] : [])),
  );
  // Two kinds of answer: closing and isAvailable tell what was last drawn, while mayBuy reads the
  // clock and the quotes at the moment it is called, so it doesn't depend on an old drawing.
  const round = useMemo(
    (): RoundBuys => ({
      closing,
      isAvailable: (side) => openSides.includes(side),
      mayBuy(side) {
        const now = serverNow();
        // The start itself counts as running. Before it nothing may be bought, even if a side has
        // quotes.
        const isRunning = now >= startMs && !roundBuysClosed(endMs, now);
        return isRunning && isSideOpen(live.lines().quotes(key), side);
      },
    }),
    [closing, openSides, startMs, endMs, live, key],
  );
  return (
    <View>
      <ThresholdActions round={round} />
      <WinChances />
    </View>
  );
}

/**
 * Reads the chances by itself, so that their changes needn't redraw the actions above.
 */
function WinChances() {
  const { key } = usePage().view;
  const { yes, no } = useLive((lines) => winChances(lines.quotes(key)));
  return <BtcWinChanceBar upChance={yes} downChance={no} scopeKey={key} />;
}
