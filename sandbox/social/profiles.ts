/*
 * Serves profiles, search, activity and followers, each as the asking viewer may see them. Routes
 * that name a person pass through personFor first, so an account closed to the viewer gives a 404
 * before anything about it is gathered. Lists and counts are then filtered by canSee, which means
 * that two viewers can get different follower numbers for the same profile.
 */
import type { FastifyInstance } from 'fastify';
import { callerOf, limitOf } from '../access';
import { accountByHandle, accountById } from '../accounts/accounts';
import type { Account } from '../accounts/world';
import { publicSummary } from '../markets/traders';
import type { Sandbox } from '../sandbox';
import { feedPage, type Paged } from './feed';
import { canSee, followedBy, followersOf, peopleFor, personFor } from './people';
import { recordOf, winRate } from './records';

const FOLLOWERS_SHOWN = 200;

type Named = { Params: { handle: string } };

export function profileEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  // Joins the lookup by handle with the access check, so the routes that use it cannot do one
  // without the other.
  const named = (viewerId: string, { handle }: Named['Params']) =>
    personFor(sandbox, viewerId, accountByHandle(sandbox, handle));

  app.get<Named>('/api/profiles/:handle', (request) => {
    const { userId } = callerOf(request);
    return profileRecord(sandbox, userId, named(userId, request.params));
  });

  app.get<{ Params: { userId: string } }>(
    '/api/profiles/by-id/:userId',
    { config: { anyUser: true } },
    (request) => {
      const viewerId = callerOf(request).userId;
      const account = accountById(sandbox, request.params.userId);
      return profileRecord(sandbox, viewerId, personFor(sandbox, viewerId, account));
    },
  );

  app.get<{ Querystring: { q?: string; limit?: string } }>('/api/profiles/search', (request) => {
    const words = request.query.q?.trim().toLowerCase() ?? '';
    const limit = limitOf(request.query.limit, 20);
    // Matches any part of the handle or the display name, ignoring case; a missing name simply
    // does not match.
    const found = peopleFor(sandbox, callerOf(request).userId).filter(({ handle, displayName }) =>
      [handle, displayName].some((name) => name?.toLowerCase().includes(words)),
    );
    // Every name contains the empty string, so without this check an empty search would list
    // everybody.
    const users = words === '' ? [] : found.slice(0, limit);
    return { users: users.map(({ userId }) => publicSummary(sandbox, userId)) };
  });

  app.get<Named & Paged>('/api/profiles/:handle/activity', (request) => {
    const viewerId = callerOf(request).userId;
    const { userId } = named(viewerId, request.params);
    return feedPage(sandbox, viewerId, request.query, [userId], 50);
  });

  app.get<Named>('/api/profiles/:handle/followers', (request) => {
    const viewerId = callerOf(request).userId;
    const { userId } = named(viewerId, request.params);
    // Hidden followers are removed before the cut, so hasMore speaks only of people the viewer may
    // see: 201 visible ones give 200 entries and true.
    const followers = followersOf(sandbox, userId).filter((id) => canSee(sandbox, viewerId, id));
    return {
      followers: followers.slice(0, FOLLOWERS_SHOWN).map((id) => publicSummary(sandbox, id)),
      hasMore: followers.length > FOLLOWERS_SHOWN,
    };
  });
}

/**
 * The default turns a missing bio into null, so the field is still present in the JSON.
 */
function profileRecord(sandbox: Sandbox, viewerId: string, { userId, bio = null }: Account) {
  const { wins, losses, trades } = recordOf(sandbox, userId, 'lifetime');
  // Ids whose account is gone or deleted fail canSee as well and are not counted.
  const visible = (ids: string[]) => ids.filter((id) => canSee(sandbox, viewerId, id)).length;
  // The win rate and closed positions cover the whole lifetime, and only tradesThisWeek uses the
  // 7-day window. With nothing closed the win rate is null.
  return {
    ...publicSummary(sandbox, userId),
    bio,
    followers: visible(followersOf(sandbox, userId)),
    following: visible(followedBy(sandbox, userId)),
    stats: {
      tradeCount: trades,
      tradesThisWeek: recordOf(sandbox, userId, '7d').trades,
      winRatePct: winRate({ wins, losses }),
      closedPositions: wins + losses,
      weeklyBasis: 'order_created',
    },
  };
}
