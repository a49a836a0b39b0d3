/*
 * Handles who belongs to a guild: joining with or without an invite code, leaving, changing roles,
 * banning and handing over ownership. Both ways in end in join, which asks joinProblem for a
 * reason to refuse, and all ways out end in dropMember. Together the routes keep one owner per
 * guild, who can't leave, be removed or be demoted without naming an heir.
 */
import { randomBytes } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import type { Account } from '../accounts/world';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { bonusHeldOnPhone, bonusRead, isFunded } from './bonus';
import { forbidden, guildById, guildRecord, profileOf, requireRole, roleOf } from './guildRecords';
import type { OfGuild } from './guilds';
import { invalid, notFound } from './input';
import { recordOf } from './records';
import type { Guild } from './world';

type OfMember = { Params: { guildId: string; memberId: string } };
type OfCode = { Params: { code: string } };

export function guildMemberEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const guildOfCode = ({ code }: OfCode['Params']): Guild => {
    const guild = Object.values(sandbox.world.social.guilds).find((one) => one.inviteCode === code);
    if (!guild) throw notFound();
    return guild;
  };

  app.get<OfGuild>('/api/guilds/:guildId/eligibility', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    // Asked as somebody without an invite, so an invite-only guild answers INVITE_ONLY even to a
    // person who holds a working code.
    const problem = joinProblem(sandbox, guild, callerOf(request), false);
    return { eligible: problem === null, reason: problem, tradesNeeded: guild.tradesNeeded };
  });

  app.put<OfGuild>('/api/users/:userId/guilds/:guildId', (request) =>
    join(sandbox, request, guildById(sandbox, request.params.guildId), false),
  );

  app.get<OfCode>('/api/guild-invites/:code', ({ params }) => ({
    guild: guildRecord(sandbox, guildOfCode(params)),
  }));

  // The code only gets past the invite policy: bans, a closed guild and the number of trades
  // needed still apply.
  app.post<OfCode>('/api/users/:userId/guild-invites/:code', (request) =>
    join(sandbox, request, guildOfCode(request.params), true),
  );

  app.delete<OfGuild>('/api/users/:userId/guilds/:guildId', (request) => {
    const { userId } = callerOf(request);
    const guild = guildById(sandbox, request.params.guildId);
    const role = requireRole(guild, userId, 'owner', 'admin', 'member');
    // Without an owner nobody could hand over or delete the guild, since those routes demand that
    // role.
    if (role === 'owner') throw new Refusal(409, 'OWNER_MUST_TRANSFER');
    dropMember(sandbox, guild, userId);
    return { left: true };
  });

  app.put<OfMember>('/api/users/:userId/guilds/:guildId/members/:memberId', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, callerOf(request).userId, 'owner');
    const { role } = bodyOf(request);
    // The owner role isn't accepted here, because only the handover below also demotes the
    // previous owner.
    if (role !== 'admin' && role !== 'member') throw invalid();
    const member = memberOf(guild, request.params.memberId);
    if (member.role === 'owner') throw forbidden();
    member.role = role;
    sandbox.changed();
    return { role };
  });

  app.delete<OfMember>('/api/users/:userId/guilds/:guildId/members/:memberId', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    const role = requireRole(guild, callerOf(request).userId, 'owner', 'admin');
    const member = memberOf(guild, request.params.memberId);
    // An admin can remove plain members only, which also keeps admins from banning themselves.
    if (member.role === 'owner' || (role === 'admin' && member.role === 'admin')) {
      throw forbidden();
    }
    // Without this entry the removed person could walk straight back into an open guild.
    guild.banned.push(member.userId);
    dropMember(sandbox, guild, member.userId);
    return { removed: true };
  });

  app.put<OfGuild>('/api/users/:userId/guilds/:guildId/owner', (request) => {
    const { userId } = callerOf(request);
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, userId, 'owner');
    if (guild.bonusSpots) throw new Refusal(409, 'BONUS_GUILD_OWNER_LOCKED');
    const { targetId, leave } = bodyOf(request);
    // What can be refused is checked before the first role changes, so a failed handover leaves
    // the old owner in place. Leaving comes after both changes, because memberOf throws for
    // somebody already dropped.
    const heir = memberOf(guild, textOf(targetId) ?? '');
    if (heir.userId === userId) throw invalid();
    memberOf(guild, userId).role = 'admin';
    heir.role = 'owner';
    if (leave === true) dropMember(sandbox, guild, userId);
    sandbox.changed();
    return { ownerId: heir.userId };
  });

  app.get<OfGuild>('/api/guilds/:guildId/bans', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, callerOf(request).userId, 'owner', 'admin');
    return {
      bans: guild.banned.map((userId) => ({ userId, profile: profileOf(sandbox, userId) })),
    };
  });

  app.delete<{ Params: { guildId: string; bannedUserId: string } }>(
    '/api/guilds/:guildId/bans/:bannedUserId',
    (request) => {
      const { guildId, bannedUserId } = request.params;
      const guild = guildById(sandbox, guildId);
      requireRole(guild, callerOf(request).userId, 'owner', 'admin');
      if (!guild.banned.includes(bannedUserId)) throw notFound();
      // Lifts the ban without restoring the membership; the person has to join again.
      guild.banned = guild.banned.filter((id) => id !== bannedUserId);
      sandbox.changed();
      return { banned: false };
    },
  );

  app.post<OfGuild>('/api/guilds/:guildId/invites', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, callerOf(request).userId, 'owner', 'admin');
    // Hands out the existing code unless there is none or replace is exactly true. A guild holds a
    // single code, so after a replacement the old one answers not found.
    if (!guild.inviteCode || bodyOf(request).replace === true) guild.inviteCode = newInviteCode();
    sandbox.changed();
    return { invite: { code: guild.inviteCode } };
  });
}

/**
 * Six bytes are 48 bits, and at six bits a character that makes eight characters, none of which
 * needs escaping in a URL.
 */
export const newInviteCode = (): string => randomBytes(6).toString('base64url');

/**
 * Joining again changes nothing: a member skips the checks and gets their current role back, even
 * if the guild has closed since. For a newcomer all refusals come before the push. joinedFunded
 * keeps whether the account was funded at that moment, and bonusRead runs once the new member is
 * in the list.
 */
function join(sandbox: Sandbox, request: FastifyRequest, guild: Guild, invited: boolean) {
  const account = callerOf(request);
  if (!roleOf(guild, account.userId)) {
    const problem = joinProblem(sandbox, guild, account, invited);
    if (problem) throw new Refusal(403, problem);
    if (guild.bonusSpots && bonusHeldOnPhone(sandbox, request)) {
      throw new Refusal(409, 'BONUS_PHONE_USED');
    }
    guild.members.push({
      userId: account.userId,
      role: 'member',
      joinedAtMs: sandbox.now(),
      joinedFunded: isFunded(sandbox, account.userId),
    });
    sandbox.changed();
  }
  return {
    guildId: guild.id,
    role: roleOf(guild, account.userId),
    ...(guild.bonusSpots && { bonus: bonusRead(sandbox, request) }),
  };
}

/**
 * Gives the first reason that applies, or null when the account may join, so the order decides
 * what a person hears: somebody banned from a closed guild gets BANNED. Reaching tradesNeeded
 * exactly is enough: with 100 needed, 99 are refused and 100 pass.
 */
function joinProblem(sandbox: Sandbox, guild: Guild, account: Account, invited: boolean) {
  if (account.restricted) return 'ACCOUNT_RESTRICTED';
  if (guild.banned.includes(account.userId)) return 'BANNED';
  if (guild.joinPolicy === 'closed') return 'CLOSED';
  if (guild.joinPolicy === 'invite' && !invited) return 'INVITE_ONLY';
  const { trades } = recordOf(sandbox, account.userId, 'lifetime');
  return trades < guild.tradesNeeded ? 'REQUIREMENTS_NOT_MET' : null;
}

/**
 * Returns the object held in guild.members, not a copy, so callers change a role by writing to it.
 */
function memberOf(guild: Guild, userId: string) {
  const member = guild.members.find((each) => each.userId === userId);
  if (!member) throw notFound();
  return member;
}

/**
 * Doesn't look at the role, so callers must make sure they don't drop the owner. Messages stay in
 * the chat, and an id that isn't a member passes without an error.
 */
export function dropMember(sandbox: Sandbox, guild: Guild, userId: string): void {
  guild.members = guild.members.filter((member) => member.userId !== userId);
  sandbox.changed();
}
