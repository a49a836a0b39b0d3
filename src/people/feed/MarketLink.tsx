import type { ActivityEmbed } from '../../markets/types';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { withHaptic } from '../../ui/withHaptic';
import { ActivityMarketEmbed } from './ActivityMarketEmbed';

type Props = {
  market: ActivityEmbed;
  /** What the chances are about, where the card doesn't say it already. */
  side?: string;
  venues?: readonly string[];
  onOpen?: () => void;
};

/** The question, and how it stands. */
const spokenMarket = ({ title, outcomes }: ActivityEmbed, side?: string): string =>
  [
    title,
    ...(side ? [side] : []),
    ...outcomes.map(
      ({ name, percent }) => `${name} ${typeof percent === 'number' ? `${percent}%` : percent}`,
    ),
  ].join(', ');

/** The market that a card is about, which leads to its page. */
export function MarketLink({ market, side, venues, onOpen }: Props) {
  const embed = <ActivityMarketEmbed market={market} side={side} venues={venues} />;
  if (!onOpen) return embed;
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel="Open market"
      accessibilityValue={{ text: spokenMarket(market, side) }}
      feedback="opacity"
      onPress={withHaptic(onOpen)}
    >
      {embed}
    </InteractionPressable>
  );
}
