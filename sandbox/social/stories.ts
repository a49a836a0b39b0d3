/*
 * Serves picture stories that stay up for a day, from upload and posting to feed, view and
 * deletion. Feed, view and delete all go through storiesFor, so a story that has expired or is
 * hidden from the caller cannot be reached by its id either. Posting is the second of two steps:
 * the upload ticket comes first, and the address sent afterwards must name a stored upload. The
 * seenBy list of each story drives the seen marks and the order of the feed.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { uploadTicket } from '../accounts/endpoints';
import { DAY } from '../markets/calendar';
import { isoTime } from '../money/amounts';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { forbidden, profileOf } from './guildRecords';
import { invalid, notFound } from './input';
import { canSee } from './people';
import { sceneEndpoints, sceneUrl } from './scenes';
import { tellStories } from './storySeed';
import type { Story } from './world';

type OfStory = { Params: { storyId: string } };

export function storyEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  sceneEndpoints(app);

  const storiesFor = (viewerId: string): Story[] => {
    tellStories(sandbox);
    // A story is gone once it is exactly a day old. Authors skip the canSee check for their own.
    return sandbox.world.social.stories.filter(
      ({ userId, createdAtMs }) =>
        sandbox.now() - createdAtMs < DAY &&
        (userId === viewerId || canSee(sandbox, viewerId, userId)),
    );
  };
  const storyFor = (viewerId: string, storyId: string): Story => {
    const story = storiesFor(viewerId).find(({ id }) => id === storyId);
    if (!story) throw notFound();
    return story;
  };

  app.get('/api/stories/feed', (request) => {
    const viewerId = callerOf(request).userId;
    // Sorting in place is fine here, because filter made a new array and the world's list keeps
    // its order.
    const stories = storiesFor(viewerId).sort((a, b) => a.createdAtMs - b.createdAtMs);
    // The set keeps the order of first appearance, so authors start out sorted by their oldest
    // story.
    const authors = [...new Set(stories.map(({ userId }) => userId))].map((userId) => {
      const own = stories.filter((story) => story.userId === userId);
      // An uploaded picture takes precedence; a story without one gets a scene drawn from its
      // face.
      return {
        userId,
        profile: profileOf(sandbox, userId),
        stories: own.map(({ id, face, mediaUrl, createdAtMs, seenBy }) => ({
          id,
          mediaUrl: mediaUrl ?? (face && sceneUrl(sandbox, 'story', face)) ?? '',
          mediaType: 'image',
          createdAt: isoTime(createdAtMs),
          seen: seenBy.includes(viewerId),
        })),
        allSeen: own.every(({ seenBy }) => seenBy.includes(viewerId)),
      };
    });
    // The caller comes first, then authors with something unseen, then those seen in full. The
    // sort is stable, so within a group the author with the oldest story stays ahead.
    const place = ({ userId, allSeen }: (typeof authors)[number]) =>
      userId === viewerId ? 0 : allSeen ? 2 : 1;
    return { authors: authors.sort((a, b) => place(a) - place(b)) };
  });

  app.post('/api/users/:userId/story-upload', (request) => {
    const contentType = textOf(bodyOf(request).contentType) ?? '';
    if (!contentType.startsWith('image/')) throw invalid();
    return uploadTicket(request, contentType);
  });

  app.post('/api/users/:userId/stories', (request) => {
    const { userId, restricted } = callerOf(request);
    const { mediaUrl: given, mediaType } = bodyOf(request);
    const mediaUrl = textOf(given) ?? '';
    // Checked before the picture, so a restricted account gets this refusal whatever it sends.
    if (restricted) throw new Refusal(403, 'SOCIAL_SUSPENDED');
    // Takes the last path segment as the upload's name: an address ending in /uploads/abc-1 gives
    // abc-1. Anything after the name, such as a query, makes the match fail.
    const name = /^https?:\/\/[^/]+\/uploads\/([\w-]+)$/.exec(mediaUrl)?.[1];
    if (mediaType !== 'image' || !name || !sandbox.uploads.get(name)) throw invalid();
    // The author is in seenBy from the start, so their own story never shows as unseen to them.
    const story: Story = {
      id: randomUUID(),
      userId,
      face: null,
      mediaUrl,
      createdAtMs: sandbox.now(),
      seenBy: [userId],
    };
    sandbox.world.social.stories.push(story);
    sandbox.changed();
    return { story: { id: story.id, mediaUrl, mediaType, createdAt: isoTime(story.createdAtMs) } };
  });

  app.post<OfStory>('/api/stories/:storyId/view', (request) => {
    const { userId } = callerOf(request);
    const story = storyFor(userId, request.params.storyId);
    // One entry per viewer, however often the story is opened.
    if (!story.seenBy.includes(userId)) story.seenBy.push(userId);
    sandbox.changed();
    return { seen: true };
  });

  app.delete<OfStory>('/api/users/:userId/stories/:storyId', (request) => {
    const { userId } = callerOf(request);
    const story = storyFor(userId, request.params.storyId);
    // Reached only for a story the caller can see; for others storyFor has already answered not
    // found.
    if (story.userId !== userId) throw forbidden();
    const { social } = sandbox.world;
    // Compares by object, which works because storyFor returns the very entry held in the list.
    social.stories = social.stories.filter((other) => other !== story);
    sandbox.changed();
    return { deleted: true };
  });
}
