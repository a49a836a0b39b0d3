import { get, post, remove } from '../calls';
import { path } from '../path';
import type { StoryAuthor } from '../records/people';
import type { UploadTarget } from './uploads';

export const getStoryFeed = () => get<{ authors: StoryAuthor[] }>(path`/api/stories/feed`);
export const signStoryUpload = (userId: string, contentType: string) =>
  post<UploadTarget>(path`/api/users/${userId}/story-upload`, { contentType });
export const postStory = (userId: string, story: { mediaUrl: string; mediaType: 'image' }) =>
  post(path`/api/users/${userId}/stories`, story);
export const markStoryViewed = (storyId: string) => post(path`/api/stories/${storyId}/view`);
export const deleteStory = (userId: string, storyId: string) =>
  remove(path`/api/users/${userId}/stories/${storyId}`);
