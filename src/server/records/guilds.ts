import type { PersonName, RewardTierFields } from './people';

export type GuildRole = 'owner' | 'admin' | 'member';
export type GuildJoinPolicy = 'open' | 'invite' | 'closed';

export type GuildPeriodStats = {
  winRatePct: number | null;
  volumeUsd: number | null;
  pnlUsd: number | null;
};

export type Guild = {
  id: string;
  name: string;
  description: string | null;
  avatarUrl: string | null;
  bannerUrl: string | null;
  joinPolicy: GuildJoinPolicy;
  memberCount: number;
  ownerId: string;
};
export type ListedGuild = Guild & { stats: GuildPeriodStats | null; viewerRole: GuildRole | null };

export type GuildFields = {
  name: string;
  description: string | null;
  joinPolicy: GuildJoinPolicy;
  avatarUrl?: string;
  bannerUrl?: string;
};

export type GuildDetail = {
  guild: Guild;
  viewerRole: GuildRole | null;
  stats: GuildPeriodStats | null;
  invite?: GuildInvite | null;
};
export type GuildInvite = { code: string };

export type GuildMember = {
  userId: string;
  role: GuildRole;
  profile?: PersonName | null;
  joinedAt: string;
};

export type GuildLeaderboardEntry = RewardTierFields & {
  userId: string;
  profile?: PersonName | null;
  totalPnlUsd: number;
  volumeUsd: number | null;
  winRatePct: number | null;
};

export type GuildBan = { userId: string; profile?: PersonName | null };
export type GuildBadge = { id: string; name: string; description: string | null };

export type GuildChatMessage = {
  id: number;
  userId: string;
  body: string;
  createdAt: string;
  author: PersonName;
};
/** `nextBeforeId` is null at the oldest page, and absent from servers without a cursor. */
export type GuildChatPage = { messages: GuildChatMessage[]; nextBeforeId?: number | null };
