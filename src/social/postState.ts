import { createListeners } from '../lib/listeners';
import { publishPostCounts } from '../people/feed/postCounts';
import type { PostComment, PostDetail } from '../server/records/people';
import type { LikeFeedbackKind } from '../ui/useLikeFeedback';

export type PostPageState = {
  viewerId: string | null;
  /** The post with its author and comments, once it is read. */
  detail: PostDetail | null;
  unavailable: boolean;
  /** Whether the viewer follows the author; null while unknown, and for their own post. */
  following: boolean | null;
  refreshing: boolean;
  /** What the last action failed with. */
  error: string | null;
  /** The comment that the next one answers; null when that is the post. */
  replyTo: PostComment | null;
  sending: boolean;
  sendError: string | null;
  deleting: ReadonlySet<string>;
};

export type LikeCue = (key: string, kind: LikeFeedbackKind) => void;

type Liked = { likeCount?: number; likedByViewer?: boolean };

type Like = {
  key: string;
  /** As it was before the tap. */
  before: Liked;
  apply: (change: Liked) => void;
  send: (wasLiked: boolean) => Promise<unknown>;
  failure: string;
  cue: LikeCue;
};

/** What one post's page knows, and what its actions share. */
export function createPostState(postId: string) {
  const changed = createListeners();
  let state: PostPageState = {
    viewerId: null,
    detail: null,
    unavailable: false,
    following: null,
    refreshing: false,
    error: null,
    replyTo: null,
    sending: false,
    sendError: null,
    deleting: new Set(),
  };
  const running = new Set<string>();
  let begun = 0;

  function publish(change: Partial<PostPageState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  /** Does nothing while anything of these keys runs; the first one is its own. */
  async function exclusively(keys: readonly [string, ...string[]], run: () => Promise<void>) {
    if (keys.some((key) => running.has(key))) return;
    const [own] = keys;
    begun += 1;
    running.add(own);
    try {
      await run();
    } finally {
      running.delete(own);
    }
  }

  return {
    get: () => state,
    subscribe: changed.add,
    publish,
    exclusively,
    isRunning: (key: string) => running.has(key),
    isIdle: () => running.size === 0,
    /** How many actions have begun: what was read across one may not know of it. */
    begun: () => begun,

    /** Changes the post as it is now, whatever else has happened to it. */
    patchPost(patch: (post: PostDetail['post']) => Partial<PostDetail['post']>): void {
      const { detail } = state;
      if (!detail) return;
      publish({ detail: { ...detail, post: { ...detail.post, ...patch(detail.post) } } });
    },

    patchComments(patch: (comments: PostComment[]) => PostComment[]): void {
      const { detail } = state;
      if (detail) publish({ detail: { ...detail, comments: patch(detail.comments) } });
    },

    /** Lets the feeds know what the viewer has made of the post's counts. */
    tellCounts(): void {
      const { viewerId, detail } = state;
      if (viewerId === null || !detail) return;
      const { likeCount, commentCount, likedByViewer } = detail.post;
      const counts = { likes: likeCount, replies: commentCount, liked: likedByViewer };
      publishPostCounts({ viewerId, postId, ...counts });
    },

    /** Shows at once, and goes back when the server refuses it. */
    async like({ key, before, apply, send, failure, cue }: Like): Promise<void> {
      const { likedByViewer = false, likeCount = 0 } = before;
      cue(key, likedByViewer ? 'unlike' : 'like');
      publish({ error: null });
      apply({
        likedByViewer: !likedByViewer,
        likeCount: Math.max(0, likeCount + (likedByViewer ? -1 : 1)),
      });
      try {
        await send(likedByViewer);
      } catch {
        cue(key, 'rollback');
        apply({ likedByViewer, likeCount });
        publish({ error: failure });
      }
    },
  };
}

export type PostState = ReturnType<typeof createPostState>;
