/*
 * Draws a market's outcomes in two groups: a buyable card for each one still open to trade, then a
 * single panel of result rows for the others. The list is cut to its first rows before it is
 * split, so both groups share one limit and one "Show more" button. An expanded card reads its own
 * holders through useReading, and the answer is narrowed to the side that card stands for.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { OutcomeCard } from '../markets/OutcomeCard';
import { ResolvedOutcomeRow } from '../markets/ResolvedOutcomeRow';
import type { HeroStatement } from '../markets/types';
import { getMarketHolders } from '../server/endpoints/markets';
import type { MarketDetail, MarketOutcome } from '../server/records/markets';
import { discoveryStyles } from '../ui/discoveryStyles';
import { PillButton } from '../ui/PillButton';
import { holderRow } from './holders';
import { isLadder, isTwoWay, percentText, priceText, resultOf, sideOf } from './marketView';
import { useReading } from './useReading';

const FIRST_ROWS = 5;

type Props = {
  market: MarketDetail;
  /** In the order to show. */
  outcomes: readonly MarketOutcome[];
  statements: readonly HeroStatement[];
  onBuy: () => void;
};

export function MarketOutcomes({ market, outcomes, statements, onBuy }: Props) {
  const [showsAll, setShowsAll] = useState(false);
  // An undefined end makes slice take the whole list. Ended outcomes count towards the limit too:
  // with three traded and two ended among the first five, those five are what shows, the traded
  // ones on top.
  const shown = outcomes.slice(0, showsAll ? undefined : FIRST_ROWS);
  // A row without its own flag follows the market; just an explicit false or a known result takes
  // it out of trade.
  const isTraded = (outcome: MarketOutcome) =>
    market.tradeable && outcome.tradeable !== false && resultOf(market, outcome) === null;
  const ended = shown.filter((outcome) => !isTraded(outcome));
  // Seven outcomes give 2, five give 0 and no button. It doesn't depend on showsAll, so the button
  // remains for folding back.
  const further = outcomes.length - FIRST_ROWS;
  return (
    <View style={styles.list}>
      {shown.filter(isTraded).map((outcome) => (
        <TradedOutcome
          key={outcome.id}
          market={market}
          outcome={outcome}
          statement={statements.find(({ outcomeId }) => outcomeId === outcome.id)}
          onBuy={onBuy}
        />
      ))}
      {ended.length > 0 ? (
        <View style={[discoveryStyles.card, styles.ended]}>
          {ended.map((outcome) => {
            const result = resultOf(market, outcome);
            return (
              <ResolvedOutcomeRow
                key={outcome.id}
                outcome={{ name: outcome.name, thumbUri: outcome.imageUrl ?? undefined }}
                result={result}
                resultLabel={wordFor(market, result)}
              />
            );
          })}
        </View>
      ) : null}
      {further > 0 ? (
        <PillButton
          label={showsAll ? 'Show less' : `Show more (${further})`}
          onPress={() => setShowsAll(!showsAll)}
        />
      ) : null}
    </View>
  );
}

function wordFor({ kind, rules }: MarketDetail, result: boolean | null): string | undefined {
  // A null result means not decided, which must be told apart from false, a loss.
  if (result === null) return rules.disputed ? 'Under review' : undefined;
  if (kind === 'multi') return undefined;
  return result ? 'Won' : 'Lost';
}

type RowProps = {
  market: MarketDetail;
  outcome: MarketOutcome;
  statement?: HeroStatement;
  onBuy: () => void;
};

function TradedOutcome({ market, outcome, statement, onBuy }: RowProps) {
  const [opened, setOpened] = useState(false);
  const ladder = isLadder(market);
  // On a ladder each outcome is asked for by its own id; otherwise every card asks for the whole
  // market, and the name picks the side out of the answer.
  const id = ladder ? outcome.id : market.conditionId;
  // The key is null until the first expand. Nothing sets opened back to false, so it then stays
  // for the life of the card.
  const reading = useReading(opened ? id : null, (signal) => getMarketHolders(id, 5, signal));
  const side = ladder ? 'yes' : outcome.name.toLowerCase();
  const held = reading.value?.outcomes.find(
    ({ outcomeName }) => outcomeName.toLowerCase() === side,
  );
  // A null probability is passed on as null, since 1 - null would be 1 and give a price for "no".
  // A probability of 0.37 gives 0.63 there.
  const { probability, name } = outcome;
  // Tested before the error below, so a retry after a failure shows as loading.
  const isReading = reading.busy || reading.waiting;
  return (
    <View style={[discoveryStyles.card, styles.card]}>
      <OutcomeCard
        name={name}
        category={market.category ?? undefined}
        matches={outcome}
        percent={percentText(market, probability)}
        thumbUri={outcome.imageUrl ?? undefined}
        chartColor={statement?.color}
        chartNoOne={statement?.neutral}
        buySide={isTwoWay(market) ? sideOf(market, outcome) : undefined}
        yesPrice={priceText(probability)}
        noPrice={priceText(probability === null ? null : 1 - probability)}
        onBuy={onBuy}
        holders={held?.holders.map(holderRow)}
        holdersStatus={isReading ? 'loading' : reading.error ? 'unavailable' : 'ready'}
        onExpand={() => {
          setOpened(true);
          // From the second expand on, opened is already true and setting it changes nothing, so
          // this call is what asks for the holders anew.
          reading.again();
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 12 },
  card: { padding: 12 },
  ended: { padding: 7, gap: 4 },
});
