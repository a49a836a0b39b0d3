/*
 * Joins the server endpoints, the public prompt's calls and the clock into the one object that
 * createCommunity takes.
 */
import { joinForBonus } from '../people/guildBonus/joinForBonus';
import * as accounts from '../server/endpoints/accounts';
import { getGuilds, joinGuild } from '../server/endpoints/guilds';
import { getMarket } from '../server/endpoints/markets';
import { getStoryFeed } from '../server/endpoints/stories';
import type { CommunityCalls } from './createCommunity';
import * as prompt from './publicPrompt';

export const communityCalls: CommunityCalls = {
  ...accounts,
  ...prompt,
  getGuilds,
  getMarket,
  getStoryFeed,
  // Inside the arrow, joinGuild means the imported endpoint, not this property.
  joinGuild: (userId: string, guildId: string) => joinForBonus(() => joinGuild(userId, guildId)),
  now: Date.now,
};
