import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { BonusEnd } from '../../people/guildBonus/bonusEnd';
import { guildBonusLossHeard } from '../../people/guildBonus/guildBonus';
import { BonusNoticeCard } from './BonusNoticeCard';

/** Says why a deposit brings nothing; whoever leaves it has heard it. */
export function BonusEndCard({ end, width }: { end: BonusEnd; width?: number }) {
  useFocusEffect(useCallback(() => guildBonusLossHeard, []));
  return <BonusNoticeCard notice={{ art: 'star', ...end }} width={width} />;
}
