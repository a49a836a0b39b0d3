/*
 * Holds the last published push state; publish merges a change into the caller's own facts object
 * and describes it anew.
 */
import { createListeners, safely } from '../lib/listeners';
import { describePushState, type PushFacts, type PushMoves } from './pushState';

/** Changes the facts, and tells those who listen when that shows. */
export function createStatePublisher(facts: PushFacts, moves: () => PushMoves) {
  const changed = createListeners();
  let published = describePushState(facts, moves());

  return {
    getPushState: () => published,

    publish(change: Partial<PushFacts> = {}): void {
      Object.assign(facts, change);
      const next = describePushState(facts, moves());
      // Keeping the old object when nothing shows spares subscribers that compare by reference a
      // needless update.
      if (JSON.stringify(next) === JSON.stringify(published)) return;
      published = next;
      changed.emit();
    },

    subscribePushState: (listener: () => void) => changed.add(safely(listener)),
  };
}
