import { type FollowChange, publishFollow, subscribeFollow } from '../people/feed/followChannel';
import type * as accounts from '../server/endpoints/accounts';
import type { PostDetail } from '../server/records/people';
import { createPostState, type LikeCue } from './postState';
import { postShareText } from './postText';
import { createPostThread, type ThreadCalls } from './postThread';

type Calls = ThreadCalls &
  Pick<
    typeof accounts,
    | 'getMe'
    | 'getPostDetail'
    | 'getFollowing'
    | 'followUser'
    | 'unfollowUser'
    | 'likePost'
    | 'unlikePost'
  > & { shareText: (words: string) => Promise<unknown> };

/** One post with its comments, and all that one viewer does there. */
export function createPostPage(calls: Calls, postId: string) {
  const page = createPostState(postId);
  const { get, publish, exclusively } = page;
  /** Grows with every follow, which an older reading must not undo. */
  let follows = 0;

  async function readDetail(): Promise<PostDetail> {
    const detail = await calls.getPostDetail(postId);
    if (detail.post.id !== postId) throw new Error('Another post came.');
    return detail;
  }

  async function readFollowing(): Promise<void> {
    const { viewerId, detail } = get();
    const authorId = detail?.post.userId;
    if (viewerId === null || !authorId || viewerId === authorId) return;
    const before = follows;
    try {
      const { following } = await calls.getFollowing(viewerId);
      if (follows !== before) return;
      publish({ following: following.some(({ userId }) => userId === authorId) });
    } catch {
      // The page offers no follow button then, or keeps the one it has.
    }
  }

  async function load(): Promise<void> {
    const [me, detail] = await Promise.all([
      calls.getMe().catch(() => null),
      readDetail().catch(() => null),
    ]);
    publish({ viewerId: me?.userId ?? null, detail, unavailable: detail === null });
    await readFollowing();
  }

  function hearFollow({ viewerId, targetId, following }: FollowChange): void {
    if (viewerId !== get().viewerId || targetId !== get().detail?.post.userId) return;
    follows += 1;
    publish({ following });
  }

  return {
    ...createPostThread(calls, postId, page),
    subscribe: page.subscribe,
    state: get,

    open(): () => void {
      void load();
      return subscribeFollow(hearFollow);
    },

    async refresh(): Promise<void> {
      if (!page.isIdle()) return;
      await exclusively(['refresh'], async () => {
        publish({ refreshing: true });
        const begun = page.begun();
        try {
          const detail = await readDetail();
          // A like or a comment made meanwhile is newer than this answer.
          if (page.begun() === begun) publish({ detail, unavailable: false });
          await readFollowing();
        } catch {
          // What is shown stays.
        }
        publish({ refreshing: false });
      });
    },

    async toggleFollow(): Promise<void> {
      const { viewerId, detail, following } = get();
      if (viewerId === null || !detail || following === null) return;
      const targetId = detail.post.userId;
      await exclusively(['follow'], async () => {
        follows += 1;
        publish({ error: null, following: !following });
        try {
          await (following ? calls.unfollowUser : calls.followUser)(viewerId, targetId);
          publishFollow({ viewerId, targetId, following: !following });
        } catch {
          publish({ following, error: 'Could not update your follow. Try again.' });
        }
      });
    },

    /** Sends the post to friends, in its own words or in those of a comment. */
    async share(words?: string): Promise<void> {
      const { detail } = get();
      if (!detail) return;
      await exclusively(['share'], async () => {
        publish({ error: null });
        try {
          await calls.shareText(postShareText(detail.post, words));
        } catch {
          publish({ error: 'Could not share this post. Try again.' });
        }
      });
    },

    async toggleLike(cue: LikeCue): Promise<void> {
      const { viewerId, detail } = get();
      if (viewerId === null || !detail) return;
      const key = `post:${postId}`;
      await exclusively([key], () =>
        page.like({
          key,
          before: detail.post,
          apply: (like) => page.patchPost(() => like),
          send: async (wasLiked) => {
            await (wasLiked ? calls.unlikePost : calls.likePost)(viewerId, postId);
            page.tellCounts();
          },
          failure: 'Could not update your like. Try again.',
          cue,
        }),
      );
    },
  };
}

export type PostPage = ReturnType<typeof createPostPage>;
