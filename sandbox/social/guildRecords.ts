/*
 * Holds the lookups, role checks and reply shapes that the guild routes share. A route typically
 * starts with guildById, which refuses an unknown id, passes the guild to requireRole or roleOf,
 * and answers with guildRecord, guildStats or profileOf. Nothing here changes a guild.
 */
import { own } from '../../src/lib/record';
import { pictureUrl } from '../markets/pictures';
import { publicSummary } from '../markets/traders';
import { twoDecimals } from '../money/amounts';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';
import { recordOf, type Window, winRate } from './records';
import type { Guild, GuildRole } from './world';

export function guildById(sandbox: Sandbox, guildId: string): Guild {
  const guild = own(sandbox.world.social.guilds, guildId);
  if (!guild) throw notFound();
  return guild;
}

export const roleOf = (guild: Guild, userId: string): GuildRole | null =>
  guild.members.find((member) => member.userId === userId)?.role ?? null;

/** Refuses whoever doesn't hold one of the roles; strangers learn nothing of the inside. */
export function requireRole(guild: Guild, userId: string, ...roles: GuildRole[]): GuildRole {
  const role = roleOf(guild, userId);
  // For somebody without a role, a route open to members answers not found, while one for owners
  // and admins only answers forbidden.
  if (!role) throw roles.includes('member') ? notFound() : forbidden();
  if (!roles.includes(role)) throw forbidden();
  return role;
}

export const forbidden = () => new Refusal(403, 'FORBIDDEN');

/**
 * Outsiders get this view too, so the invite code, bans and messages stay out of it. The guild's
 * own avatarUrl wins over the picture made from its face; with neither, the result is null.
 */
export const guildRecord = (sandbox: Sandbox, guild: Guild) => ({
  id: guild.id,
  slug: guild.slug,
  name: guild.name,
  description: guild.description,
  avatarUrl:
    guild.avatarUrl ?? (guild.face && pictureUrl(sandbox, guild.face.emoji, guild.face.tint)),
  bannerUrl: guild.bannerUrl,
  joinPolicy: guild.joinPolicy,
  memberCount: guild.members.length,
  ownerId: guild.members.find(({ role }) => role === 'owner')?.userId ?? '',
});

export function guildStats(sandbox: Sandbox, { members }: Guild, window: Window) {
  const records = members.map(({ userId }) => recordOf(sandbox, userId, window));
  // Wins and losses are added up before the rate is taken, so busy members weigh more: records of
  // 9–1 and 1–4 go in as 10 wins and 5 losses. Money is rounded after adding, so rounding errors
  // don't pile up.
  const sum = (part: 'pnlUsd' | 'volumeUsd' | 'wins' | 'losses') =>
    records.reduce((total, record) => total + record[part], 0);
  return {
    winRatePct: winRate({ wins: sum('wins'), losses: sum('losses') }),
    volumeUsd: twoDecimals(sum('volumeUsd')),
    pnlUsd: twoDecimals(sum('pnlUsd')),
  };
}

export function profileOf(sandbox: Sandbox, userId: string) {
  const { handle, displayName, avatarUrl } = publicSummary(sandbox, userId);
  return { handle, displayName, avatarUrl };
}
