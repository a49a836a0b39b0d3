import type { PushBounds } from './deadline';
import { validateId, validateOwner } from './fields';
import { createInstallationJournal, type InstallationSource } from './installationJournal';
import { createRetained, noOtherOpen } from './journalGuards';
import { type AuthTransitionMarker, PUSH_JOURNAL_KEYS } from './journalRecords';
import { copy, createJournalStore, type JournalStoreOptions } from './journalStore';
import { fail } from './pushError';
import { createSessionJournal } from './sessionJournal';

export type PushJournalOptions = JournalStoreOptions & InstallationSource;

export type PushJournal = ReturnType<typeof createPushJournal>;

/** What the device remembers of its dealings with the push service, whenever the app is stopped. */
export function createPushJournal(options: PushJournalOptions) {
  const store = createJournalStore(options);
  const retained = createRetained();
  const { origin, ready, put, transaction } = store;
  const { status, idle, snapshot, restore, readAuthTransition } = store;

  return {
    status,
    idle,
    snapshot,
    restore,
    readAuthTransition,
    ...createInstallationJournal(store, retained, options),
    ...createSessionJournal(store, retained),

    async markAuthTransition(
      owner: string,
      transitionId: string,
      bounds?: PushBounds,
    ): Promise<AuthTransitionMarker> {
      const { transition } = ready();
      validateOwner(owner);
      validateId(transitionId);
      if (transition) {
        if (transition.owner !== owner || transition.transitionId !== transitionId) {
          fail('push_stale');
        }
        return copy(transition);
      }
      return put(bounds, PUSH_JOURNAL_KEYS.transition, {
        version: 2,
        origin,
        owner,
        transitionId,
        phase: 'auth_logout_pending',
      });
    },

    async clearAuthTransition(transitionId: string, bounds?: PushBounds): Promise<void> {
      const held = ready();
      if (held.transition?.transitionId !== transitionId) fail('push_stale');
      noOtherOpen(held);
      await transaction(bounds, (save) => save(PUSH_JOURNAL_KEYS.transition, null));
    },
  };
}
