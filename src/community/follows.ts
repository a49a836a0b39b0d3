import { type CommunityStore, viewerOf } from './communityState';

type Setup = {
  followUser: (userId: string, targetId: string) => Promise<unknown>;
  /** The server knows of the follow. */
  onFollowed: () => void;
};

/** Whom the viewer follows, shown before the server knows of it. */
export function createFollows(store: CommunityStore, { followUser, onFollowed }: Setup) {
  const pending = new Set<string>();

  /** Null leaves it to what the server says. */
  function mark(targetId: string, isFollowed: boolean | null): void {
    const follows = new Map(store.get().follows);
    if (isFollowed === null) follows.delete(targetId);
    else follows.set(targetId, isFollowed);
    store.set({ follows });
  }

  return {
    mark,
    async follow(targetId: string): Promise<void> {
      const viewerId = viewerOf(store.get());
      if (!viewerId || !store.get().active || pending.has(targetId)) return;
      pending.add(targetId);
      store.set({ actionError: null });
      mark(targetId, true);
      try {
        await followUser(viewerId, targetId);
        mark(targetId, true);
        onFollowed();
      } catch {
        mark(targetId, null);
        store.set({ actionError: 'Could not follow this trader. Please try again.' });
      }
      pending.delete(targetId);
    },
  };
}
