import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { createOwnFlags, type OwnFlagsSetup, perPerson, type Refusal } from './ownFlags';

type Counted = {
  id: string;
  likeCount?: number;
  likedByViewer?: boolean;
  commentCount?: number;
  /** How some feeds call the same counts. */
  likes?: number;
  comments?: number;
};
type Trade = {
  userId: string;
  orderId: string;
  post?: Counted | null;
  /** From the list of the trader's own orders. */
  own?: boolean;
};

/** A feed's entry, a post, a market's note or a comment, as the server sent it. */
export type Likeable =
  | { post: Counted; trade?: undefined; comment?: undefined }
  | { trade: Trade; post?: undefined; comment?: undefined }
  | { comment: Counted; post?: undefined; trade?: undefined };

export type ShownLikes = {
  liked: boolean;
  likes: number;
  replies: number;
  busy: boolean;
  feedback?: LikeFeedbackEvent;
};

type Send = (userId: string, id: string) => Promise<unknown>;
type MakePost = (userId: string, orderId: string) => Promise<{ post: { id: string } }>;

type Setup = OwnFlagsSetup & {
  likePost: Send;
  unlikePost: Send;
  likeComment: Send;
  unlikeComment: Send;
  ensureTradePost: MakePost;
  ensureFeedTradePost: MakePost;
};

type Options = {
  /** A press during a change is sent after it; otherwise it does nothing. */
  queue?: boolean;
  /** Asked once a trade has its post: false sends no like, and shows it as before. */
  isWanted?: () => boolean;
};

const REFUSED = 'Could not update your like. Please try again.';
const COMMENT_REFUSED = 'Could not update your comment like. Try again.';

const postKey = (postId: string) => `post:${postId}`;
const tradeKey = ({ userId, orderId }: Trade) => `trade:${userId}:${orderId}`;

const recordOf = ({ comment, post, trade }: Likeable): Counted | null | undefined =>
  comment ?? post ?? trade?.post;

/** The viewer's likes, and the counts that they move, for every screen that shows them. */
export function createLikes({ now, identity, ...calls }: Setup) {
  const flags = createOwnFlags({ now, identity });
  const own = perPerson(identity, () => ({
    threads: new Map<string, Promise<string>>(),
    /** Posts made here, by the trade that they discuss. */
    made: new Map<string, string>(),
    replies: new Map<string, { count: number; at: number }>(),
  }));

  function keyOf(item: Likeable): string {
    if (item.comment) return `comment:${item.comment.id}`;
    if (item.post) return postKey(item.post.id);
    const key = tradeKey(item.trade);
    const postId = item.trade.post?.id ?? own().made.get(key);
    return postId ? postKey(postId) : key;
  }

  const servedOf = (item: Likeable, readAt: number) => ({
    on: recordOf(item)?.likedByViewer ?? false,
    readAt,
  });

  function of(item: Likeable, readAt: number): ShownLikes {
    const record = recordOf(item);
    const key = keyOf(item);
    const served = servedOf(item, readAt);
    const { on, busy, turn, undone } = flags.of(key, served);
    const likes = record?.likeCount ?? record?.likes ?? 0;
    const told = own().replies.get(key);
    return {
      liked: on,
      likes: Math.max(0, likes + Number(on) - Number(served.on)),
      replies:
        told && readAt < told.at ? told.count : (record?.commentCount ?? record?.comments ?? 0),
      busy,
      feedback: turn ? { id: turn, kind: undone ? 'rollback' : on ? 'like' : 'unlike' } : undefined,
    };
  }

  /** The post under which an entry is discussed; a trade gets one when it is first needed. */
  async function threadFor(item: Exclude<Likeable, { comment: Counted }>): Promise<string> {
    if (item.post) return item.post.id;
    const { trade } = item;
    if (trade.post) return trade.post.id;
    const person = own();
    const key = tradeKey(trade);
    const held = person.threads.get(key);
    if (held) return held;
    const make = trade.own ? calls.ensureTradePost : calls.ensureFeedTradePost;
    const thread = make(trade.userId, trade.orderId).then(({ post }) => {
      if (own() !== person) throw new Error('Another person has signed in.');
      person.made.set(key, post.id);
      flags.rename(key, postKey(post.id));
      return post.id;
    });
    person.threads.set(key, thread);
    thread.catch(() => person.threads.delete(key));
    return thread;
  }

  function countReplies(postId: string, count: number): void {
    own().replies.set(postKey(postId), { count, at: now() });
    flags.changed();
  }

  return {
    subscribe: flags.subscribe,
    of,
    threadFor,

    /** Tells every screen how many comments a post has, after one was written or deleted. */
    countReplies,

    /** Gives why nothing came of it, once the like shows as before. */
    async toggle(
      viewerId: string,
      item: Likeable,
      readAt: number,
      { queue, isWanted = () => true }: Options = {},
    ): Promise<(Refusal & { text: string }) | null> {
      async function send(liked: boolean): Promise<void> {
        if (item.comment) {
          await (liked ? calls.likeComment : calls.unlikeComment)(viewerId, item.comment.id);
          return;
        }
        const postId = await threadFor(item);
        if (!isWanted()) throw new Error('The screen was left.');
        await (liked ? calls.likePost : calls.unlikePost)(viewerId, postId);
      }
      const refusal = await flags.toggle(() => keyOf(item), servedOf(item, readAt), send, {
        queue,
      });
      return refusal && { ...refusal, text: item.comment ? COMMENT_REFUSED : REFUSED };
    },
  };
}

export type Likes = ReturnType<typeof createLikes>;
