/*
 * Handles blocks between people and reports about content or accounts. A block is kept in the list
 * of the person who made it and ends the follows in both directions; lifting it only shortens that
 * list and restores no follow. A report is stored once its reason and its subject have been
 * checked, and sending it again returns the id of the first one.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, callerOf, textOf } from '../access';
import { accountById } from '../accounts/accounts';
import type { Sandbox } from '../sandbox';
import { unfollow } from './follows';
import { invalid, notFound } from './input';
import { blockedBy } from './people';
import { postById } from './postRecords';

const LONGEST_REASON = 500;

type Target = { Params: { targetUserId: string } };

export function safetyEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/users/:userId/blocks', (request) => ({
    blocks: blockedBy(sandbox, callerOf(request).userId),
  }));

  app.put<Target>('/api/users/:userId/blocks/:targetUserId', (request) => {
    const { userId } = callerOf(request);
    const { targetUserId } = request.params;
    if (targetUserId === userId) throw invalid();
    if (!accountById(sandbox, targetUserId)) throw notFound();
    // The set keeps each id once, so blocking somebody twice succeeds and leaves one entry.
    sandbox.world.social.blocks[userId] = [
      ...new Set([...blockedBy(sandbox, userId), targetUserId]),
    ];
    unfollow(sandbox, userId, targetUserId);
    unfollow(sandbox, targetUserId, userId);
    return { blocked: true };
  });

  // Does not ask whether the target exists, so a block on an account that is gone can still be
  // lifted. Lifting a block that was never made gets the same answer.
  app.delete<Target>('/api/users/:userId/blocks/:targetUserId', (request) => {
    const { userId } = callerOf(request);
    sandbox.world.social.blocks[userId] = blockedBy(sandbox, userId).filter(
      (id) => id !== request.params.targetUserId,
    );
    sandbox.changed();
    return { blocked: false };
  });

  app.post('/api/users/:userId/reports', (request) => {
    const { userId } = callerOf(request);
    const { reason: given, ...subject } = bodyOf(request);
    const subjectType = textOf(subject.subjectType) ?? '';
    const subjectId = textOf(subject.subjectId) ?? '';
    const reason = textOf(given)?.trim() ?? '';
    // Measured after trimming: blanks alone are refused, 500 characters pass and 501 do not.
    if (reason === '' || reason.length > LONGEST_REASON) throw invalid();
    if (!exists(sandbox, subjectType, subjectId)) throw notFound();
    const { reports } = sandbox.world.social;
    // The same user, subject id and trimmed reason make a repeat. Another reason for the same
    // subject is stored as a new report.
    const earlier = reports.find(
      (one) => one.userId === userId && one.subjectId === subjectId && one.reason === reason,
    );
    const report = earlier ?? { id: randomUUID(), userId, subjectType, subjectId, reason };
    if (!earlier) reports.push(report);
    sandbox.changed();
    return { reportId: report.id, status: 'open' };
  });
}

/**
 * Returns false for a missing subject, which the caller turns into not found. An unknown subject
 * type throws invalid instead, since the request itself is malformed.
 */
function exists(sandbox: Sandbox, subjectType: string, subjectId: string): boolean {
  const { comments, guilds } = sandbox.world.social;
  switch (subjectType) {
    case 'post':
      return postById(sandbox, subjectId) !== null;
    case 'comment':
      return comments.some(({ id }) => id === subjectId);
    case 'chat':
      // Chat messages live inside their guilds, so all guilds are searched; ids are compared as
      // text because the request carries text.
      return Object.values(guilds).some(({ messages }) =>
        messages.some(({ id }) => String(id) === subjectId),
      );
    case 'group':
      return own(guilds, subjectId) !== undefined;
    case 'user':
      return accountById(sandbox, subjectId) !== null;
    default:
      throw invalid();
  }
}
