import { groupedAmount } from '../money/format';

export const profileLabel = (isViewer: boolean, name: string): string =>
  isViewer ? 'Open your profile' : `Open ${name}'s profile`;

/** A member's profit or loss in whole dollars. */
export const memberPnl = (usd: number): string =>
  `${usd >= 0 ? '+' : '-'}$${groupedAmount(Math.abs(Math.round(usd)), 0)}`;
