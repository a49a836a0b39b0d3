import { safely } from '../../lib/listeners';

/** The viewer follows somebody now, or no longer. */
export type FollowChange = { viewerId: string; targetId: string; following: boolean };

type Listener = (change: FollowChange) => void;

const listeners = new Set<Listener>();

/** Tells every screen, so that none has to read again. */
export function publishFollow(change: FollowChange): void {
  for (const listener of [...listeners]) safely(listener)(change);
}

export function subscribeFollow(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
