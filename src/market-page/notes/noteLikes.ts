import type { MarketNote } from '../../server/records/markets';

type Heart = { confirmed: boolean; wanted: boolean };

type Options = {
  send: (postId: string, liked: boolean) => Promise<unknown>;
  /** The server would not have it: back to the last state that it confirmed. */
  undo: (postId: string, liked: boolean) => void;
};

/** One request at a time for each note, so that the last tap is the last that the server hears. */
export function createNoteLikes({ send, undo }: Options) {
  const running = new Map<string, Heart>();

  async function settle(postId: string, heart: Heart): Promise<void> {
    while (heart.wanted !== heart.confirmed) {
      const sent = heart.wanted;
      try {
        await send(postId, sent);
        heart.confirmed = sent;
      } catch {
        if (heart.wanted !== sent) continue;
        undo(postId, heart.confirmed);
        break;
      }
    }
    running.delete(postId);
  }

  return {
    /** Call it with what the tap asks for, once the heart shows it. */
    like(postId: string, liked: boolean): void {
      const heart = running.get(postId);
      if (heart) {
        heart.wanted = liked;
        return;
      }
      const started = { confirmed: !liked, wanted: liked };
      running.set(postId, started);
      void settle(postId, started);
    },
  };
}

export const withLike = (
  notes: readonly MarketNote[],
  postId: string,
  liked: boolean,
): MarketNote[] =>
  notes.map((note) => {
    const { post } = note;
    if (post.id !== postId || post.likedByViewer === liked) return note;
    const likeCount = Math.max(0, post.likeCount + (liked ? 1 : -1));
    return { ...note, post: { ...post, likedByViewer: liked, likeCount } };
  });
