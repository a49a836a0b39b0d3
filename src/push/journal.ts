/*
 * Joins the installation and session journals over one store and one set of retained ids, so both
 * see the same records and holds. It adds the marker for a logout in progress, which is set first
 * and cleared once open sessions have a revocation noted, and the removal of everything tied to
 * the installation.
 */
import type { PushBounds } from './deadline';
import { validateId, validateOwner } from './fields';
import { createInstallationJournal, type InstallationSource } from './installationJournal';
import { createRetained } from './journalGuards';
import { type AuthTransitionMarker, isOpen, PUSH_JOURNAL_KEYS } from './journalRecords';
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
      // Marking the same transition again returns the stored marker without a write, so a retry is
      // harmless. Another owner or id is refused, which keeps a pending logout from being
      // overwritten.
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
      // Only the holder of the matching id may clear the marker; with no marker stored this fails
      // too.
      if (held.transition?.transitionId !== transitionId) fail('push_stale');
      // The service may hear of a revocation later, but it must be noted.
      if (held.slots.some((slot) => slot && isOpen(slot) && !slot.revoke)) {
        fail('storage_uncertain');
      }
      await transaction(bounds, (save) => save(PUSH_JOURNAL_KEYS.transition, null));
    },

    /** Any prefix of these writes leaves a valid journal. */
    async forgetInstallation(bounds?: PushBounds): Promise<void> {
      const keys = PUSH_JOURNAL_KEYS;
      const slots = keys.slots.flatMap(({ operation, checkpoint, revoke, descriptor }) => [
        operation,
        checkpoint,
        revoke,
        descriptor,
      ]);
      // Dependent records go first: the acknowledgement refers to the bootstrap, and the bootstrap
      // names the installation. If the app stops after the first of these, a bootstrap with its
      // installation remains, never one without.
      const introduction = [keys.bootstrapAck, keys.bootstrap, keys.installation];
      await transaction(bounds, async (save) => {
        for (const key of [keys.current, keys.bootstrapAbandonment, ...slots, ...introduction]) {
          // Awaited one by one, because writes started together could land in another order.
          await save(key, null);
        }
      });
    },
  };
}
