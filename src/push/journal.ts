import { type PushBounds, type PushClock, PushDeadline, systemPushClock } from './deadline';
import {
  type AuthTransitionMarker,
  type BootstrapAbandonment,
  type InstallationRecord,
  isBootstrapAbandoned,
  isOpen,
  isRevoked,
  JOURNAL_KEY_LIST,
  PUSH_JOURNAL_KEYS,
  type PushJournalSlot,
  type PushJournalState,
  parsePushValue,
  type SessionRevocation,
  serializePushValue,
  storedOperation,
  UNSUPPORTED_JOURNAL,
  validateAuthTransitionMarker,
  validateJournal,
} from './journalRecords';
import { normalizeOrigin } from './origin';
import { asPushError, fail } from './pushError';
import {
  type BindOperation,
  type BootstrapOperation,
  isAbove,
  type MutationAck,
  must,
  type PushInspection,
  type PushOperation,
  type PushPlatform,
  type RegisterOperation,
  type RevocationAck,
  type SessionOperation,
  validateId,
  validateInspection,
  validateMutationAck,
  validateOperation,
  validateOwner,
  validateRevocationAck,
} from './records';
import { isPushPlatform } from './transport';

const LIMIT = 5_000;

export interface PushJournalStorage {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface PushJournalOptions {
  readonly origin: string;
  readonly platform: string;
  readonly storage: PushJournalStorage;
  readonly randomUUID: () => string;
  readonly randomBytes: (count: number) => Uint8Array | Promise<Uint8Array>;
  readonly digest: (text: string) => Promise<string>;
  readonly clock?: PushClock;
}

export interface PushJournalStatus {
  readonly writerBusy: boolean;
  readonly restored: boolean;
  readonly uncertain: boolean;
  readonly generation: number;
}

interface PendingWrite {
  readonly key: string;
  readonly wanted: string | null;
  readonly previous: string | null;
  rejected: boolean;
}

type Write = (key: string, record: object | null) => Promise<void>;

export type PushJournal = ReturnType<typeof createPushJournal>;

const copy = <T>(value: T): T => (value === undefined ? value : JSON.parse(JSON.stringify(value)));

const isSame = (a: PushOperation, b: PushOperation) =>
  JSON.stringify(validateOperation(a)) === JSON.stringify(validateOperation(b));

const explains = ({ wanted, previous, rejected }: PendingWrite, text: string | null) =>
  text === wanted || (rejected && text === previous);

export function createPushJournal(options: PushJournalOptions) {
  const { platform, storage, digest, clock = systemPushClock } = options;
  const origin = normalizeOrigin(options.origin);
  const supported = isPushPlatform(platform);

  let cache = new Map<string, string | null>();
  let state: PushJournalState | null = null;
  let restoring = false;
  let writing: Promise<unknown> | null = null;
  let pendingWrite: PendingWrite | null = null;
  let generation = 0;
  const retained = new Map<string, number>();

  const begin = (bounds?: PushBounds) => new PushDeadline(bounds, clock, LIMIT);
  const currentPendingWrite = () => pendingWrite;

  function ready(): PushJournalState {
    if (!supported) fail('push_unsupported');
    if (writing || restoring || pendingWrite) fail('storage_uncertain');
    return state ?? fail('push_storage');
  }

  function readyForNew(): PushJournalState {
    const held = ready();
    if (held.recoveryRequired || held.transition) fail('storage_uncertain');
    return held;
  }

  function slotOf(sessionId: string): PushJournalSlot {
    validateId(sessionId);
    const slot = ready().slots.find((entry) => entry?.descriptor.sessionId === sessionId);
    return slot ?? fail('push_storage');
  }

  const keysOf = ({ index }: Pick<PushJournalSlot, 'index'>) =>
    PUSH_JOURNAL_KEYS.slots[index] ?? fail('push_storage');

  function noOtherOpen({ slots }: PushJournalState): void {
    if (slots.some((slot) => slot && isOpen(slot) && !isRevoked(slot))) fail('storage_uncertain');
  }

  function uniqueRequest(held: PushJournalState, requestId: string): void {
    validateId(requestId);
    const used = [
      held.bootstrap?.requestId,
      held.bootstrapAbandonment?.operation.requestId,
      ...held.slots.flatMap((slot) => [
        slot?.descriptor.bindRequestId,
        slot?.operation?.requestId,
        slot?.checkpoint?.requestId,
      ]),
    ];
    must(!used.includes(requestId));
  }

  function mustBeStored(operation: BootstrapOperation): void {
    const held = ready();
    validateOperation(operation);
    const { bootstrap } = held;
    if (!bootstrap || !isSame(bootstrap, operation) || isBootstrapAbandoned(held, bootstrap)) {
      fail('push_stale');
    }
  }
  function retain(id: string): () => void {
    retained.set(id, (retained.get(id) ?? 0) + 1);
    let held = true;
    return () => {
      if (!held) return;
      held = false;
      const count = (retained.get(id) ?? 0) - 1;
      if (count > 0) retained.set(id, count);
      else retained.delete(id);
    };
  }

  async function write(
    deadline: PushDeadline,
    era: number,
    key: string,
    record: object | null,
  ): Promise<void> {
    deadline.check();
    const wanted = record && serializePushValue(record);
    const previous = cache.get(key) ?? null;
    if (wanted === previous) return;
    const pending: PendingWrite = { key, wanted, previous, rejected: false };
    pendingWrite = pending;
    try {
      await (wanted === null ? storage.remove(key) : storage.set(key, wanted));
    } catch {
      pending.rejected = true;
    }
    // The outcome must be known even when the caller has gone.
    const text = await begin().wait(() => storage.get(key), LIMIT, 'push_storage');
    if (era !== generation || currentPendingWrite() !== pending || !explains(pending, text)) {
      fail('storage_uncertain');
    }
    cache.set(key, text);
    pendingWrite = null;
    if (pending.rejected) fail('push_storage');
    deadline.check();
  }

  function transaction<T>(
    bounds: PushBounds | undefined,
    body: (write: Write) => Promise<T>,
  ): Promise<T> {
    ready();
    const era = ++generation;
    const deadline = begin(bounds);
    const run = (async () => {
      try {
        const result = await body((key, record) => write(deadline, era, key, record));
        deadline.check();
        state = validateJournal(cache, origin);
        return copy(result);
      } catch (error) {
        state = null;
        throw asPushError(error, 'push_storage');
      } finally {
        writing = null;
      }
    })();
    writing = run;
    run.catch(() => {});
    return deadline.wait(() => run, LIMIT, 'push_storage');
  }

  const put = <T extends object>(bounds: PushBounds | undefined, key: string, record: T) =>
    transaction(bounds, async (save) => {
      await save(key, record);
      return record;
    });

  async function checkTokenDigests(held: PushJournalState, deadline: PushDeadline) {
    for (const slot of held.slots) {
      const operation = slot?.operation;
      if (operation?.kind !== 'register') continue;
      if (slot?.checkpoint?.requestId !== operation.requestId) continue;
      const found = await deadline.wait(() => digest(operation.token), LIMIT, 'push_storage');
      if (found !== slot.checkpoint.applied.tokenDigest) fail('push_storage');
    }
  }

  return {
    status: (): PushJournalStatus => ({
      writerBusy: writing !== null,
      restored: state !== null && !restoring && !writing && !pendingWrite,
      uncertain: pendingWrite !== null,
      generation,
    }),

    /** Settles once no transaction runs. */
    async idle(): Promise<void> {
      while (writing) await writing.catch(() => {});
    },

    snapshot(): PushJournalState {
      if (!state || writing || pendingWrite) fail('storage_uncertain');
      return copy(state);
    },

    async restore(bounds?: PushBounds): Promise<PushJournalState> {
      if (!supported) {
        state = UNSUPPORTED_JOURNAL;
        return copy(state);
      }
      if (writing || restoring) fail('storage_uncertain');
      restoring = true;
      state = null;
      const era = ++generation;
      try {
        const deadline = begin(bounds);
        const texts = new Map(
          await Promise.all(
            JOURNAL_KEY_LIST.map(async (key) => {
              const text = await deadline.wait(() => storage.get(key), LIMIT, 'push_storage');
              return [key, text] as const;
            }),
          ),
        );
        deadline.check();
        if (era !== generation) fail('storage_uncertain');
        if (pendingWrite) {
          if (!explains(pendingWrite, texts.get(pendingWrite.key) ?? null)) {
            fail('storage_uncertain');
          }
          pendingWrite = null;
        }
        let found: PushJournalState;
        try {
          found = validateJournal(texts, origin);
        } catch {
          return fail('push_storage');
        }
        await checkTokenDigests(found, deadline);
        deadline.check();
        cache = texts;
        state = found;
        return copy(found);
      } finally {
        restoring = false;
      }
    },

    /** Reads the store itself, so that a pending sign-out is known before a restore. */
    async readAuthTransition(bounds?: PushBounds): Promise<AuthTransitionMarker | null> {
      const deadline = begin(bounds);
      deadline.check();
      if (!supported) return null;
      const key = PUSH_JOURNAL_KEYS.transition;
      const era = generation;
      const mustBeQuiet = () => {
        if (writing || restoring || era !== generation || pendingWrite?.key === key) {
          fail('storage_uncertain');
        }
      };
      mustBeQuiet();
      const text = await deadline.wait(
        () => {
          mustBeQuiet();
          return storage.get(key);
        },
        LIMIT,
        'push_storage',
      );
      mustBeQuiet();
      deadline.check();
      if (text === null) return null;
      try {
        return validateAuthTransitionMarker(parsePushValue(text), origin);
      } catch {
        return fail('push_storage');
      }
    },

    async ensureInstallation(bounds?: PushBounds): Promise<InstallationRecord> {
      const held = readyForNew();
      if (held.installation) return copy(held.installation);
      const bytes = await begin(bounds).wait(() => options.randomBytes(32), LIMIT, 'push_storage');
      if (bytes.length !== 32) fail('push_storage');
      return put(bounds, PUSH_JOURNAL_KEYS.installation, {
        version: 2,
        origin,
        installationId: validateId(options.randomUUID()),
        credential: Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(''),
      });
    },

    async prepareBootstrap(
      owner: string,
      requestId: string,
      bounds?: PushBounds,
    ): Promise<BootstrapOperation> {
      const held = readyForNew();
      validateOwner(owner);
      validateId(requestId);
      const { installation, bootstrap: stored } = held;
      const { installationId } = installation ?? fail('push_storage');
      const operation = validateOperation({ kind: 'bootstrap', installationId, owner, requestId });
      if (stored?.requestId === requestId) {
        if (isBootstrapAbandoned(held, stored)) fail('push_stale');
        must(isSame(stored, operation));
        return copy(stored);
      }
      if (stored) {
        const acknowledged = held.bootstrapAck?.operation.requestId === stored.requestId;
        const settled = acknowledged || isBootstrapAbandoned(held, stored);
        if (!settled || retained.has(stored.requestId)) fail('storage_uncertain');
      }
      noOtherOpen(held);
      uniqueRequest(held, requestId);
      serializePushValue(operation);
      return put(bounds, PUSH_JOURNAL_KEYS.bootstrap, operation);
    },

    async acknowledgeBootstrap(
      operation: BootstrapOperation,
      ack: MutationAck,
      bounds?: PushBounds,
    ): Promise<void> {
      mustBeStored(operation);
      const record = { operation, ack: validateMutationAck(ack, operation).ack };
      await put(bounds, PUSH_JOURNAL_KEYS.bootstrapAck, record);
    },

    /** Gives up a bootstrap that was made for an earlier owner. */
    async abandonBootstrap(
      operation: BootstrapOperation,
      inspection: PushInspection,
      bounds?: PushBounds,
    ): Promise<BootstrapAbandonment> {
      const held = ready();
      validateOperation(operation);
      if (!held.bootstrap || !isSame(held.bootstrap, operation)) fail('push_stale');
      const inUse = [
        operation.requestId,
        ...held.slots.flatMap((slot) => (slot ? [slot.descriptor.sessionId] : [])),
      ].some((id) => retained.has(id));
      if (held.currentSessionId !== null || inUse) fail('storage_uncertain');
      noOtherOpen(held);
      validateInspection(inspection, operation.installationId);
      must(inspection.currentSessionId === null && inspection.session === null);
      const known = [
        held.bootstrapAck?.ack.current.bindingRevision,
        held.bootstrapAbandonment?.inspection.bindingRevision,
        ...held.slots.map(
          (slot) => (slot?.revoke?.ack ?? slot?.descriptor.completion)?.bindingRevision,
        ),
      ];
      for (const revision of known) {
        must(revision === undefined || !isAbove(revision, inspection.bindingRevision));
      }
      const record = { operation, inspection };
      serializePushValue(record);
      return put(bounds, PUSH_JOURNAL_KEYS.bootstrapAbandonment, record);
    },

    retainBootstrap(operation: BootstrapOperation): () => void {
      mustBeStored(operation);
      return retain(operation.requestId);
    },

    async prepareBind(
      owner: string,
      sessionId: string,
      requestId: string,
      expectedBindingRevision: string,
      bounds?: PushBounds,
    ): Promise<BindOperation> {
      const held = readyForNew();
      const { installation, bootstrap } = held;
      if (
        !installation ||
        bootstrap?.owner !== owner ||
        held.bootstrapAck?.operation.requestId !== bootstrap.requestId ||
        isBootstrapAbandoned(held, bootstrap)
      ) {
        fail('push_storage');
      }
      const { installationId } = installation;
      const operation: BindOperation = {
        kind: 'bind',
        installationId,
        owner,
        requestId,
        sessionId,
        expectedBindingRevision,
      };
      validateOperation(operation);
      const present = held.slots.find((slot) => slot?.descriptor.sessionId === sessionId);
      if (present) {
        must(!present.revoke && present.operation !== null && isSame(present.operation, operation));
        return operation;
      }
      noOtherOpen(held);
      uniqueRequest(held, requestId);
      const index = held.slots.indexOf(null);
      if (index < 0) fail('push_capacity');
      const keys = keysOf({ index });
      const descriptor = {
        version: 2,
        installationId,
        sessionId,
        owner,
        bindRequestId: requestId,
        phase: 'open',
        completion: null,
      };
      const stored = storedOperation(operation);
      serializePushValue(descriptor);
      serializePushValue(stored);
      return transaction(bounds, async (save) => {
        await save(keys.descriptor, descriptor);
        await save(keys.operation, stored);
        return operation;
      });
    },

    async prepareRegister(
      sessionId: string,
      requestId: string,
      expectedBindingRevision: string,
      expectedRegistrationRevision: string,
      token: string,
      tokenPlatform: PushPlatform,
      bounds?: PushBounds,
    ): Promise<RegisterOperation> {
      const held = readyForNew();
      const slot = slotOf(sessionId);
      if (!isOpen(slot) || slot.revoke) fail('storage_uncertain');
      const operation: RegisterOperation = {
        kind: 'register',
        installationId: slot.descriptor.installationId,
        owner: slot.descriptor.owner,
        requestId,
        sessionId,
        expectedBindingRevision,
        expectedRegistrationRevision,
        token,
        platform: tokenPlatform,
      };
      validateOperation(operation);
      if (slot.operation?.requestId === requestId) {
        must(isSame(slot.operation, operation));
        return operation;
      }
      const { checkpoint } = slot;
      if (
        !checkpoint ||
        slot.operation?.requestId !== checkpoint.requestId ||
        checkpoint.applied.bindingRevision !== expectedBindingRevision ||
        checkpoint.applied.registrationRevision !== expectedRegistrationRevision
      ) {
        fail('push_storage');
      }
      uniqueRequest(held, requestId);
      const stored = storedOperation(operation);
      serializePushValue(stored);
      await put(bounds, keysOf(slot).operation, stored);
      return operation;
    },

    async checkpointMutation(
      operation: SessionOperation,
      ack: MutationAck,
      tokenDigest: string | null,
      bounds?: PushBounds,
    ): Promise<void> {
      const slot = slotOf(operation.sessionId);
      validateOperation(operation);
      if (slot.revoke || !isOpen(slot) || !slot.operation || !isSame(slot.operation, operation)) {
        fail('push_stale');
      }
      const { applied } = validateMutationAck(ack, operation, tokenDigest).ack;
      const { requestId, kind } = operation;
      await put(bounds, keysOf(slot).checkpoint, { requestId, kind, applied });
    },

    async markRevoke(sessionId: string, bounds?: PushBounds): Promise<SessionRevocation> {
      const slot = slotOf(sessionId);
      if (slot.revoke) return copy(slot.revoke);
      const { installationId } = slot.descriptor;
      return put(bounds, keysOf(slot).revoke, {
        installationId,
        sessionId,
        phase: 'intent',
        ack: null,
      });
    },

    /** An inspection that shows the session revoked is as good as the service's own word. */
    async acknowledgeRevoke(
      sessionId: string,
      result: RevocationAck | PushInspection,
      bounds?: PushBounds,
    ): Promise<void> {
      const slot = slotOf(sessionId);
      if (!slot.revoke) fail('push_storage');
      const { installationId } = slot.descriptor;
      let ack: RevocationAck;
      if ('session' in result) {
        const inspection = validateInspection(result, installationId, sessionId);
        must(inspection.session?.state === 'revoked');
        ack = {
          protocolVersion: 2,
          installationId,
          sessionId,
          state: 'revoked',
          bindingRevision: inspection.bindingRevision,
        };
      } else {
        ack = validateRevocationAck(result, installationId, sessionId);
      }
      const { checkpoint } = slot;
      must(!checkpoint || isAbove(ack.bindingRevision, checkpoint.applied.bindingRevision));
      await put(bounds, keysOf(slot).revoke, {
        installationId,
        sessionId,
        phase: 'acknowledged',
        ack,
      });
    },

    async setCurrent(
      sessionId: string | null,
      expected: string | null,
      bounds?: PushBounds,
    ): Promise<void> {
      const held = ready();
      if (held.currentSessionId !== expected) fail('push_stale');
      let record: object | null = null;
      if (sessionId !== null) {
        const slot = slotOf(sessionId);
        if (!isOpen(slot) || slot.revoke || !slot.checkpoint) fail('push_storage');
        record = { installationId: slot.descriptor.installationId, sessionId };
      }
      await transaction(bounds, (save) => save(PUSH_JOURNAL_KEYS.current, record));
    },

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

    retainSession(sessionId: string): () => void {
      if (!isOpen(slotOf(sessionId))) fail('push_storage');
      return retain(sessionId);
    },

    /** Frees the slot of an ended session; any prefix of these writes leaves a valid journal. */
    async compact(sessionId: string, bounds?: PushBounds): Promise<void> {
      const held = ready();
      const slot = slotOf(sessionId);
      const completion = slot.descriptor.completion ?? slot.revoke?.ack;
      if (
        !completion ||
        held.currentSessionId === sessionId ||
        held.transition ||
        retained.has(sessionId)
      ) {
        fail('storage_uncertain');
      }
      const keys = keysOf(slot);
      await transaction(bounds, async (save) => {
        await save(keys.descriptor, { ...slot.descriptor, phase: 'completed', completion });
        await save(keys.operation, null);
        await save(keys.checkpoint, null);
        await save(keys.revoke, null);
        await save(keys.descriptor, null);
      });
    },
  };
}
