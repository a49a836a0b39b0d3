import { isBonusPhoneUsed } from '../guilds/guildErrors';
import { guildBonusJoined, guildBonusJoinRefused } from './guildBonus';

/** Joins a guild, and lets the bonus know how that went without waiting for it. */
export async function joinForBonus<T>(join: () => Promise<T>): Promise<T> {
  try {
    const reply = await join();
    void guildBonusJoined(reply);
    return reply;
  } catch (error) {
    if (isBonusPhoneUsed(error)) void guildBonusJoinRefused();
    throw error;
  }
}
