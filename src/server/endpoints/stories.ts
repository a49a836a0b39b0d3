/*
 * Reads the story feed and signs, posts, marks and deletes stories. Posting takes a mediaUrl, so
 * the picture must have its address before postStory is called; signStoryUpload supplies the
 * upload target for that.
 */
import { asSent } from '../../lib/reader';
import { create, get, post, remove } from '../calls';
import { newDraft } from '../draft';
import { tellChange } from '../ownChanges';
import { path } from '../path';
import { readStoryFeed } from '../records/people';
import { readUploadTarget } from '../records/uploads';

export const getStoryFeed = () => get(path`/api/stories/feed`, readStoryFeed);
export const signStoryUpload = (userId: string, contentType: string) =>
  post(path`/api/users/${userId}/story-upload`, readUploadTarget, { contentType });
/**
 * Pass the same draft when repeating an attempt, since leaving it out makes a new one each time.
 */
export const postStory = (
  userId: string,
  story: { mediaUrl: string; mediaType: 'image' },
  draft = newDraft(),
) => create(path`/api/users/${userId}/stories`, asSent, story, draft);
export const markStoryViewed = (storyId: string) =>
  tellChange(() => post(path`/api/stories/${storyId}/view`, asSent));
export const deleteStory = (userId: string, storyId: string) =>
  remove(path`/api/users/${userId}/stories/${storyId}`, asSent);
