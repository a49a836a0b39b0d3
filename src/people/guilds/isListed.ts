import type { ListedGuild } from '../../server/records/guilds';
import type { ModerationSlot } from '../moderationSlot';

/** A guild of somebody whom the viewer has blocked is found by its members alone. */
export const isListed = (
  { viewerRole, ownerId }: ListedGuild,
  isBlocked: ModerationSlot['isBlocked'],
): boolean => viewerRole !== null || !isBlocked(ownerId);
