/*
 * Builds server replies for tests, and views made from them by the real parser, so test data has
 * to satisfy the same rules as a reply from the server.
 */
import type { GuildBonusView } from './bonusRead';
import { guildBonusViewOf, parseGuildBonusRead } from './bonusRead';

const steps = {
  joined: false,
  deposit: { done: false },
  buys: { count: 0, atomic: '0', done: false },
  follows: { count: 0, done: false },
};

/**
 * `full` follows from the spots left, so the two can't disagree: testGuild('b', 0) is full.
 */
export const testGuild = (id: string, spotsLeft = 3) => ({
  id,
  slug: `${id}_slug`,
  name: id.toUpperCase(),
  avatarUrl: null,
  verified: true,
  spotsTotal: 50,
  spotsLeft,
  full: spotsLeft === 0,
});

/**
 * Merging is shallow. A `steps` inside `viewer` replaces all the steps, while the separate `steps`
 * replaces only those it names.
 */
type Changes = {
  campaign?: object;
  guilds?: unknown[];
  viewer?: object;
  steps?: object;
};

/** A reply of the server's, as far along as the changes say. */
export const testBonusReply = (changes: Changes = {}) => ({
  show: true,
  campaign: {
    id: 'campaign',
    status: 'on',
    spotsLeftTotal: 3,
    bonusAtomic: '10000000',
    buyMinCount: 3,
    buyMinAtomic: '50000000',
    followMin: 3,
    ...changes.campaign,
  },
  guilds: changes.guilds ?? [testGuild('a'), testGuild('b', 0)],
  viewer: {
    state: 'not_joined',
    inBonusGuildIds: [],
    spot: null,
    steps: { ...steps, ...changes.steps },
    ...changes.viewer,
  },
});

/**
 * Changes that the parser rejects don't throw; they give the hidden view.
 */
export const testBonusView = (changes?: Changes): GuildBonusView =>
  guildBonusViewOf(parseGuildBonusRead(testBonusReply(changes)));
