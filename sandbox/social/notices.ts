/*
 * Keeps each person's notices and the push tokens of their devices. Other code calls tell when
 * somebody does something that concerns another person; the notice is stored under the receiver's
 * id, and the GET route later reads it back. Both lists are replaced by new arrays on each write
 * rather than changed in place.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, callerOf, limitOf, textOf } from '../access';
import { publicSummary } from '../markets/traders';
import { isoTime } from '../money/amounts';
import type { Sandbox } from '../sandbox';
import { invalid } from './input';
import { canSee } from './people';

const KEPT = 200;

export function noticeEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<{ Querystring: { limit?: string } }>('/api/users/:userId/notifications', (request) => {
    const notices = own(sandbox.world.social.notices, callerOf(request).userId) ?? [];
    // Sorting makes a copy, so the stored order stays as it is. The limit is applied after sorting
    // and therefore keeps the newest.
    return {
      notifications: notices
        .toSorted((a, b) => b.createdAtMs - a.createdAtMs)
        .slice(0, limitOf(request.query.limit, 50))
        .map(({ createdAtMs, readAtMs, ...notice }) => ({
          ...notice,
          createdAt: isoTime(createdAtMs),
          readAt: readAtMs === null ? null : isoTime(readAtMs),
        })),
    };
  });

  app.post('/api/users/:userId/push-tokens', (request) => {
    const { userId } = callerOf(request);
    const token = textOf(bodyOf(request).token);
    const platform = textOf(bodyOf(request).platform);
    if (!token || !platform) throw invalid();
    // Dropping the same token first means that registering it twice leaves one entry, with the
    // latest platform.
    sandbox.world.social.pushTokens[userId] = [...otherTokens(userId, token), { token, platform }];
    sandbox.changed();
    return { registered: true };
  });

  app.delete('/api/users/:userId/push-tokens', (request) => {
    const { userId } = callerOf(request);
    const token = textOf(bodyOf(request).token);
    if (!token) throw invalid();
    sandbox.world.social.pushTokens[userId] = otherTokens(userId, token);
    sandbox.changed();
    return { registered: false };
  });

  // Defined after the routes but read only when a request runs them, by which time it is set.
  const otherTokens = (userId: string, token: string) =>
    (own(sandbox.world.social.pushTokens, userId) ?? []).filter((known) => known.token !== token);
}

/** Tells somebody what another person did, once. */
export function tell(
  sandbox: Sandbox,
  userId: string,
  byUserId: string,
  news: { type: string; title: string; did: string },
): void {
  // Nobody is told of their own deeds, or of somebody they may not see, which includes a block in
  // either direction.
  if (userId === byUserId || !canSee(sandbox, userId, byUserId)) return;
  const { handle, displayName } = publicSummary(sandbox, byUserId);
  const body = `${handle ?? displayName ?? 'Somebody'} ${news.did}`;
  const notices = own(sandbox.world.social.notices, userId) ?? [];
  // Sameness is judged by type and finished text, so liking, unliking and liking again gives one
  // notice for as long as the first is kept.
  if (notices.some((notice) => notice.type === news.type && notice.body === body)) return;
  const { type, title } = news;
  const notice = { id: randomUUID(), type, title, body };
  // The new notice goes in front of at most 199 older ones, so the last in the list is the one
  // that falls out at 200.
  sandbox.world.social.notices[userId] = [
    { ...notice, createdAtMs: sandbox.now(), readAtMs: null },
    ...notices.slice(0, KEPT - 1),
  ];
  sandbox.changed();
}
