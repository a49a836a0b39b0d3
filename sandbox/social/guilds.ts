/*
 * Serves the guilds themselves: searching, reading, creating, editing and deleting them, along
 * with their members, leaderboard and badges. Statistics aren't stored but worked out per request
 * from the members' trading records over a window. Creating and editing both send the body through
 * changesIn, which checks it and picks out the fields a client may set. Writes go straight into
 * social.guilds and are followed by sandbox.changed().
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, limitOf, textOf } from '../access';
import { publicSummary } from '../markets/traders';
import { isoTime } from '../money/amounts';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { guildById, guildRecord, guildStats, profileOf, requireRole, roleOf } from './guildRecords';
import { invalid, wordsOf } from './input';
import { recordOf, windowOf, winRate } from './records';
import type { Guild, JoinPolicy } from './world';

const BADGES: Record<string, [name: string, description: string]> = {
  murn_verified: ['Murn verified', 'Checked by Murn'],
  pnl_top10: ['Top 10 by PnL', 'Among the ten most profitable guilds of a month'],
  volume_top3: ['Top 3 by volume', 'Among the three busiest guilds of a month'],
  one_year: ['One year together', 'Trading as a guild for a year'],
};
const POLICIES: JoinPolicy[] = ['open', 'invite', 'closed'];

export type OfGuild = { Params: { guildId: string } };
type Windowed = { Querystring: { window?: string } };

export function guildEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  const listed = (guild: Guild, viewerId: string, window: string | undefined) => ({
    ...guildRecord(sandbox, guild),
    stats: guildStats(sandbox, guild, windowOf(window, '7d')),
    viewerRole: roleOf(guild, viewerId),
  });

  app.get<{ Querystring: { q?: string; window?: string; limit?: string } }>(
    '/api/guilds',
    (request) => {
      const { q = '', window, limit } = request.query;
      // A missing or blank q matches every guild, since any string includes the empty one. The cut
      // comes before listed, so statistics are worked out only for the guilds that are sent.
      const guilds = Object.values(sandbox.world.social.guilds)
        .filter(({ name }) => name.toLowerCase().includes(q.trim().toLowerCase()))
        .sort((a, b) => b.members.length - a.members.length)
        .slice(0, limitOf(limit, 20));
      return { guilds: guilds.map((guild) => listed(guild, callerOf(request).userId, window)) };
    },
  );

  app.get('/api/users/:userId/guilds', (request) => {
    const { userId } = callerOf(request);
    const own = Object.values(sandbox.world.social.guilds).filter((one) => roleOf(one, userId));
    return { guilds: own.map((guild) => listed(guild, userId, undefined)) };
  });

  app.get<OfGuild & Windowed>('/api/guilds/:guildId', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    const viewerRole = roleOf(guild, callerOf(request).userId);
    const manages = viewerRole === 'owner' || viewerRole === 'admin';
    // Owners and admins get the code under any policy, a plain member only while the guild is
    // open. For an outsider viewerRole is null, so nothing is shared.
    const sharesCode = manages || (viewerRole && guild.joinPolicy === 'open');
    return {
      guild: guildRecord(sandbox, guild),
      viewerRole,
      stats: guildStats(sandbox, guild, windowOf(request.query.window, '7d')),
      invite: sharesCode && guild.inviteCode ? { code: guild.inviteCode } : null,
    };
  });

  app.get<OfGuild>('/api/guilds/:guildId/members', ({ params }) => ({
    members: guildById(sandbox, params.guildId).members.map(({ userId, role, joinedAtMs }) => ({
      userId,
      role,
      profile: profileOf(sandbox, userId),
      joinedAt: isoTime(joinedAtMs),
    })),
  }));

  app.get<OfGuild & Windowed>('/api/guilds/:guildId/leaderboard', ({ params, query }) => {
    const window = windowOf(query.window, '7d');
    const entries = guildById(sandbox, params.guildId).members.map(({ userId }) => {
      const { tier, tierVerified } = publicSummary(sandbox, userId);
      const record = recordOf(sandbox, userId, window);
      return {
        userId,
        profile: profileOf(sandbox, userId),
        ...(tier && { tier, tierVerified }),
        totalPnlUsd: record.pnlUsd,
        volumeUsd: record.volumeUsd,
        winRatePct: winRate(record),
      };
    });
    // The map above made a new array, so sorting in place leaves the order of guild.members alone.
    return { entries: entries.sort((a, b) => b.totalPnlUsd - a.totalPnlUsd) };
  });

  app.get<OfGuild>('/api/guilds/:guildId/badges', ({ params }) => ({
    badges: guildById(sandbox, params.guildId).badges.map((id) => {
      // An id without an entry falls back to itself as the name and to null as the description.
      const [name = id, description = null] = BADGES[id] ?? [];
      return { id, name, description };
    }),
  }));

  app.post('/api/guilds', (request) => {
    const { userId, restricted } = callerOf(request);
    const body = bodyOf(request);
    if (restricted) throw new Refusal(403, 'ACCOUNT_RESTRICTED');
    const slug = textOf(body.slug) ?? '';
    // Three to 30 lowercase letters, digits or underscores: night_shift passes, Night-Shift
    // doesn't. A missing slug has become an empty string and fails as well.
    if (!/^[a-z0-9_]{3,30}$/.test(slug)) throw invalid();
    const { guilds } = sandbox.world.social;
    // Nothing is awaited between this check and the insert below, so two requests can't both take
    // the same slug.
    if (Object.values(guilds).some((guild) => guild.slug === slug)) {
      throw new Refusal(409, 'SLUG_TAKEN');
    }
    // Defaults come first and changesIn last, so fields the client sent win and absent ones keep
    // their default. The name is read here as well, because changesIn skips a missing one. The
    // creator starts as owner and sole member, and the invite code stays null until an owner or
    // admin asks for one.
    const guild: Guild = {
      id: randomUUID(),
      slug,
      name: wordsOf(body.name, 40, 'name'),
      description: null,
      face: null,
      avatarUrl: null,
      bannerUrl: null,
      joinPolicy: 'open',
      tradesNeeded: 0,
      badges: [],
      members: [{ userId, role: 'owner', joinedAtMs: sandbox.now() }],
      banned: [],
      inviteCode: null,
      messages: [],
      bonusSpots: null,
      ...changesIn(body),
    };
    guilds[guild.id] = guild;
    sandbox.changed();
    return { guild: guildRecord(sandbox, guild) };
  });

  app.patch<OfGuild>('/api/guilds/:guildId', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, callerOf(request).userId, 'owner', 'admin');
    // changesIn runs to its end before anything is assigned, so one bad field leaves the whole
    // guild as it was.
    Object.assign(guild, changesIn(bodyOf(request)));
    sandbox.changed();
    return { guild: guildRecord(sandbox, guild) };
  });

  app.delete<OfGuild>('/api/guilds/:guildId', (request) => {
    const guild = guildById(sandbox, request.params.guildId);
    requireRole(guild, callerOf(request).userId, 'owner');
    // Members, bans and messages live on the guild and go with it. Its slug becomes free again, as
    // creating checks existing guilds only.
    delete sandbox.world.social.guilds[guild.id];
    sandbox.changed();
    return { deleted: true };
  });
}

/**
 * Picks fields one by one instead of taking the body whole, so a client can't set members, badges,
 * slug or tradesNeeded this way. An absent field gets no key in the result, which is what lets
 * callers lay it over a guild without wiping the rest.
 */
function changesIn(body: Record<string, unknown>): Partial<Guild> {
  const changes: Partial<Guild> = {};
  if (body.name !== undefined) changes.name = wordsOf(body.name, 40, 'name');
  if (body.description !== undefined) {
    // Blank text clears the description: three spaces trim to nothing and become null.
    const isEmpty = !textOf(body.description)?.trim();
    changes.description = isEmpty ? null : wordsOf(body.description, 250, 'description');
  }
  if (body.joinPolicy !== undefined) {
    // find gives undefined for a policy that isn't in the list, and the next line refuses that.
    changes.joinPolicy = POLICIES.find((policy) => policy === body.joinPolicy);
    if (!changes.joinPolicy) throw invalid();
  }
  for (const picture of ['avatarUrl', 'bannerUrl'] as const) {
    const url = body[picture];
    if (url === undefined) continue;
    if (typeof url !== 'string' || !/^https?:\/\//.test(url)) throw invalid();
    changes[picture] = url;
  }
  return changes;
}
