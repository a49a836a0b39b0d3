/*
 * Reads guild replies: the guilds themselves, their members, leaderboard, bans, badges and chat.
 * Field sets such as `guild`, `member` and `viewerAndStats` are plain objects spread into several
 * records, so a change to one reaches each reply built on it. Lists leave out rows that lack a
 * required field, while a missing optional one gets a fallback.
 */
import {
  id,
  list,
  nullable,
  number,
  oneOf,
  orElse,
  type Read,
  record,
  shown,
  text,
} from '../../lib/reader';
import { readPersonName, rewardTier } from './people';
import { name, words } from './words';

const readGuildRole = oneOf('owner', 'admin', 'member');
export type GuildRole = Read<typeof readGuildRole>;
const readJoinPolicy = oneOf('open', 'invite', 'closed');
export type GuildJoinPolicy = Read<typeof readJoinPolicy>;

const readGuildStats = record({
  winRatePct: orElse(number, null),
  volumeUsd: orElse(number, null),
  pnlUsd: orElse(number, null),
});
export type GuildPeriodStats = Read<typeof readGuildStats>;

/**
 * Only `id` is required. A join policy in unknown words reads as 'closed', so such a guild isn't
 * shown as open by mistake; `memberCount` stays undefined rather than 0 when it isn't told.
 */
const guild = {
  id,
  name: orElse(name, 'Unnamed guild'),
  description: orElse(words, null),
  avatarUrl: orElse(text, null),
  bannerUrl: orElse(text, null),
  joinPolicy: orElse(readJoinPolicy, 'closed'),
  memberCount: orElse(number, undefined),
  ownerId: orElse(text, ''),
};
const readGuild = record(guild);
export type Guild = Read<typeof readGuild>;
export const readGuildReply = record({ guild: readGuild });
export const readFoundedGuild = record({ guild: record({ id }) });

/**
 * A null `viewerRole` covers a viewer without a role as well as a role in unknown words, so it
 * proves neither.
 */
const viewerAndStats = {
  stats: orElse(readGuildStats, null),
  viewerRole: orElse(readGuildRole, null),
};
const readListedGuild = record({ ...guild, ...viewerAndStats });
export type ListedGuild = Read<typeof readListedGuild>;
export const readGuilds = record({ guilds: list(readListedGuild) });

export type GuildFields = {
  name: string;
  description: string | null;
  joinPolicy: GuildJoinPolicy;
  avatarUrl?: string;
  bannerUrl?: string;
};

const readGuildInvite = record({ code: text });
export const readInviteReply = record({ invite: readGuildInvite });

export const readGuildDetail = record({
  ...viewerAndStats,
  guild: readGuild,
  invite: shown(readGuildInvite),
});
export type GuildDetail = Read<typeof readGuildDetail>;

const member = { userId: id, profile: shown(readPersonName) };

/**
 * The role has no fallback: a member with an unknown one drops out of the list instead of passing
 * for a plain 'member'.
 */
const readGuildMember = record({
  ...member,
  role: readGuildRole,
  joinedAt: orElse(text, ''),
});
export type GuildMember = Read<typeof readGuildMember>;
export const readGuildMembers = record({ members: list(readGuildMember) });

const readGuildLeaderboardEntry = record({
  ...rewardTier,
  ...member,
  totalPnlUsd: number,
  volumeUsd: orElse(number, null),
  winRatePct: orElse(number, null),
});
export type GuildLeaderboardEntry = Read<typeof readGuildLeaderboardEntry>;
export const readGuildLeaderboard = record({ entries: list(readGuildLeaderboardEntry) });

const readGuildBan = record(member);
export type GuildBan = Read<typeof readGuildBan>;
export const readGuildBans = record({ bans: list(readGuildBan) });

const readGuildBadge = record({
  id: text,
  name: orElse(text, ''),
  description: orElse(text, null),
});
export type GuildBadge = Read<typeof readGuildBadge>;
/**
 * Undefined `badges` means that the list couldn't be read, an empty array that it holds no
 * readable badge.
 */
export const readGuildBadgesReply = nullable(
  record({ badges: orElse(list(readGuildBadge), undefined) }),
);

/**
 * A message needs its number, user and body; an unreadable author becomes `{}`, so the text can
 * still be shown without a name.
 */
const readGuildChatMessage = record({
  id: number,
  userId: id,
  body: words,
  createdAt: orElse(text, ''),
  author: orElse(readPersonName, {}),
});
export type GuildChatMessage = Read<typeof readGuildChatMessage>;

/** `nextBeforeId` is null at the oldest page, and absent from servers without a cursor. */
export const readGuildChatPage = record({
  messages: list(readGuildChatMessage),
  nextBeforeId: shown(number),
});
export type GuildChatPage = Read<typeof readGuildChatPage>;

const readSentMessage = record({
  id: number,
  body: orElse(words, undefined),
  createdAt: orElse(text, undefined),
});
/** The message stands once the server took it, whatever the answer tells of it. */
export const readSentGuildMessage = orElse(
  record({ message: orElse(readSentMessage, undefined) }),
  {},
);
