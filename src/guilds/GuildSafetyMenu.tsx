/*
 * Hands a guild to the moderation menu as a group, with its owner as the author under a general
 * phrase instead of a name.
 */
import { useModerationSlot } from '../people/moderationSlot';
import type { Guild } from '../server/records/guilds';

export function GuildSafetyMenu({ guild }: { guild: Guild }) {
  const { Menu } = useModerationSlot();
  const target = {
    subjectType: 'group',
    subjectId: guild.id,
    authorId: guild.ownerId,
    authorName: 'the guild owner',
    label: 'guild',
  } as const;
  return <Menu target={target} />;
}
