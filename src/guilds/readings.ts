/*
 * Sets up two readings by guild id, the badges and the newest chat messages.
 */
import { readGuildBadges } from '../people/guilds/guildBadges';
import { getGuildMessages } from '../server/endpoints/guilds';
import { createReading } from '../ui/reading';

export const badgesReading = createReading('guild badges', async (guildId: string) => {
  const badges = await readGuildBadges(guildId);
  // Anything but a list counts as no badges, so users can go through it unchecked.
  return Array.isArray(badges) ? badges : [];
});
export const newestMessages = createReading(
  'guild messages',
  (guildId: string) => getGuildMessages(guildId),
  { keepsTrying: true },
);
