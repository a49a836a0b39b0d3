import { abortError } from '../../lib/abort';
import { type Draft, newDraft } from '../../server/draft';
import type { getMe } from '../../server/endpoints/accounts';
import type { getStoryFeed, postStory, signStoryUpload } from '../../server/endpoints/stories';
import type { sendPicture } from '../../server/endpoints/uploads';

const PICTURE_TYPE = 'image/jpeg';

type Api = {
  getMe: () => ReturnType<typeof getMe>;
  signStoryUpload: typeof signStoryUpload;
  sendPicture: typeof sendPicture;
  postStory: typeof postStory;
  getStoryFeed: typeof getStoryFeed;
};

/** Publishes a story once, however often it is tried: a picture that is there already isn't sent again. */
export function createPublisher(api: Api) {
  let sent: {
    design: string;
    userId: string;
    mediaUrl: string;
    draft: Draft;
    isPosted: boolean;
  } | null = null;

  /** A post whose answer was lost may have arrived. */
  async function stands(userId: string, mediaUrl: string): Promise<boolean> {
    const { authors } = await api.getStoryFeed();
    const own = authors.find((author) => author.userId === userId);
    return own?.stories.some((story) => story.mediaUrl === mediaUrl) ?? false;
  }

  /**
   * `design` names what the picture shows; it is rendered only when it has changed. Given up by its
   * `signal`, the story goes no further: only a post that has left by then may still arrive.
   */
  return async function publish(
    design: string,
    render: () => Promise<string>,
    signal: AbortSignal,
  ): Promise<void> {
    async function wanted<T>(step: Promise<T>): Promise<T> {
      const done = await step;
      if (signal.aborted) throw abortError();
      return done;
    }
    const { userId } = await wanted(api.getMe());
    if (sent?.design !== design || sent.userId !== userId) {
      const picture = await wanted(render());
      const target = await wanted(api.signStoryUpload(userId, PICTURE_TYPE));
      await wanted(api.sendPicture(target, picture, PICTURE_TYPE, undefined, signal));
      sent = {
        design,
        userId,
        mediaUrl: target.publicUrl,
        draft: newDraft(),
        isPosted: false,
      };
    }
    const { mediaUrl, draft, isPosted } = sent;
    if (isPosted && (await wanted(stands(userId, mediaUrl)))) return;
    sent.isPosted = true;
    await api.postStory(userId, { mediaUrl, mediaType: 'image' }, draft);
  };
}
