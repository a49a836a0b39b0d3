/*
 * Lets users write, delete and like comments on posts. The acting user comes from `callerOf`, and
 * the `:userId` in the path isn't read here. Each handler first finds its post or comment as that
 * user may see it, then changes `world.social.comments` and calls `changed`. Likes are kept as
 * user ids on the comment itself.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { notFound, wordsOf } from './input';
import { tell } from './notices';
import { canSee } from './people';
import { commentRecord, postFor } from './postRecords';
import type { Comment } from './world';

const LONGEST_COMMENT = 1000;

type OfComment = { Params: { commentId: string } };

export function commentEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  // A comment whose author the viewer can't see is answered just like one that doesn't exist, so
  // the answer doesn't give it away.
  const commentFor = (viewerId: string, commentId: string): Comment => {
    const comment = sandbox.world.social.comments.find(({ id }) => id === commentId);
    if (!comment || !canSee(sandbox, viewerId, comment.userId)) throw notFound();
    return comment;
  };

  app.post<{ Params: { postId: string } }>(
    '/api/users/:userId/posts/:postId/comments',
    (request) => {
      const { userId, publicVisibility, restricted } = callerOf(request);
      // The post is looked up before the caller's own standing is judged, so a missing post is
      // reported first, even to a suspended user.
      const post = postFor(sandbox, userId, request.params.postId);
      if (restricted) throw new Refusal(403, 'SOCIAL_SUSPENDED');
      if (!publicVisibility) throw new Refusal(403, 'CONSENT_REQUIRED');
      const parentId = textOf(bodyOf(request).parentCommentId);
      const parent = parentId === undefined ? null : commentFor(userId, parentId);
      // A reply must stay under its parent's post. A parent from another post counts as not found.
      if (parent && parent.postId !== post.id) throw notFound();
      const comment: Comment = {
        id: randomUUID(),
        postId: post.id,
        userId,
        parentCommentId: parent?.id ?? null,
        body: wordsOf(bodyOf(request).body, LONGEST_COMMENT),
        createdAtMs: sandbox.now(),
        likes: 0,
        likedBy: [],
      };
      sandbox.world.social.comments.push(comment);
      sandbox.changed();
      // A reply is told to the author of the parent comment, not to the post's author as well.
      tell(sandbox, parent?.userId ?? post.userId, userId, {
        type: 'post_comment',
        title: parent ? 'New reply' : 'New comment',
        did: `wrote “${comment.body.slice(0, 80)}”`,
      });
      return { comment: commentRecord(sandbox, comment, userId) };
    },
  );

  app.delete<OfComment>('/api/users/:userId/comments/:commentId', (request) => {
    const { userId } = callerOf(request);
    const comment = commentFor(userId, request.params.commentId);
    // Others who can see the comment get 403 here; those who can't were already told that it isn't
    // found.
    if (comment.userId !== userId) throw new Refusal(403, 'FORBIDDEN');
    const { social } = sandbox.world;
    // Only this comment goes. Replies to it stay in the list and keep its id as their parent.
    social.comments = social.comments.filter((other) => other !== comment);
    sandbox.changed();
    return { deleted: true };
  });

  app.put<OfComment>('/api/users/:userId/comments/:commentId/like', (request) => {
    const { userId } = callerOf(request);
    const comment = commentFor(userId, request.params.commentId);
    // Liking twice leaves one entry, so a repeated call changes nothing.
    if (!comment.likedBy.includes(userId)) comment.likedBy.push(userId);
    sandbox.changed();
    return { liked: true };
  });

  app.delete<OfComment>('/api/users/:userId/comments/:commentId/like', (request) => {
    const { userId } = callerOf(request);
    const comment = commentFor(userId, request.params.commentId);
    // Taking back a like that was never given leaves the list as it was and gives the same answer.
    comment.likedBy = comment.likedBy.filter((id) => id !== userId);
    sandbox.changed();
    return { liked: false };
  });
}
