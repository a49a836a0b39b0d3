/*
 * Words for the people of a guild: the label that opens a profile, and a signed amount, where
 * -12.6 gives "-$13".
 */
import { groupedAmount } from '../money/format';

export const openProfileLabel = (isViewer: boolean, name: string): string =>
  isViewer ? 'Open your profile' : `Open ${name}'s profile`;

/**
 * Without a viewer id nobody counts as the viewer.
 */
export const profileLabel = (userId: string, name: string, viewerId?: string | null): string =>
  openProfileLabel(userId === viewerId, name);

/** A member's profit or loss in whole dollars. */
export const memberPnl = (usd: number): string =>
  `${usd >= 0 ? '+' : '-'}$${groupedAmount(Math.abs(Math.round(usd)), 0)}`;
