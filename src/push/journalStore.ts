/*
 * Keeps the journal as JSON texts in a key-value store, next to a cache of those texts and the
 * state validated from them. A restore has to succeed first; changes then go through transaction,
 * one at a time, where each changed text is read back and the whole cache is validated at the end.
 * A failed transaction drops the state, so a new restore is needed. A write whose outcome is
 * unknown stays in pendingWrite and blocks further transactions until a restore can account for
 * it.
 */
import { type PushBounds, type PushClock, PushDeadline, systemPushClock } from './deadline';
import {
  type AuthTransitionMarker,
  JOURNAL_KEY_LIST,
  PUSH_JOURNAL_KEYS,
  type PushJournalState,
  parsePushValue,
  serializePushValue,
  UNSUPPORTED_JOURNAL,
} from './journalRecords';
import { validateAuthTransitionMarker, validateJournal } from './journalValidation';
import { isPushPlatform } from './operations';
import { normalizeOrigin } from './origin';
import { asPushError, fail } from './pushError';

const LIMIT = 5_000;

export interface PushJournalStorage {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface JournalStoreOptions {
  readonly origin: string;
  readonly platform: string;
  readonly storage: PushJournalStorage;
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

export type JournalStore = ReturnType<typeof createJournalStore>;

/**
 * The round trip through JSON detaches the result, so a caller can't change the held state through
 * it. Undefined has no JSON text to parse and is passed through.
 */
export const copy = <T>(value: T): T =>
  value === undefined ? value : JSON.parse(JSON.stringify(value));

/**
 * Tells whether the text found is an outcome this write could have had. With 'A' before and 'B'
 * wanted, 'B' is accepted, 'A' only if the store rejected the call, and 'C' not at all.
 */
const explains = ({ wanted, previous, rejected }: PendingWrite, text: string | null) =>
  text === wanted || (rejected && text === previous);

/** The journal's records in the secure store: one writer, and nothing trusted before it is read back. */
export function createJournalStore(options: JournalStoreOptions) {
  const { platform, storage, digest, clock = systemPushClock } = options;
  const origin = normalizeOrigin(options.origin);
  const supported = isPushPlatform(platform);

  // Texts last seen in the store. During a transaction it runs ahead of state, which is rebuilt
  // from it at the end.
  let cache = new Map<string, string | null>();
  let state: PushJournalState | null = null;
  let restoring = false;
  let writing: Promise<unknown> | null = null;
  let pendingWrite: PendingWrite | null = null;
  let generation = 0;

  const stored = async (key: string) => (await storage.get(key)) ?? null;

  const begin = (bounds?: PushBounds) => new PushDeadline(bounds, clock, LIMIT);

  // Hands out the held state itself, where snapshot and restore give a copy.
  function ready(): PushJournalState {
    if (!supported) fail('push_unsupported');
    if (writing || restoring || pendingWrite) fail('storage_uncertain');
    return state ?? fail('push_storage');
  }

  async function write(deadline: PushDeadline, key: string, record: object | null): Promise<void> {
    deadline.check();
    // A null record means removal and stays null here, instead of becoming the text 'null'.
    const wanted = record && serializePushValue(record);
    const previous = cache.get(key) ?? null;
    if (wanted === previous) return;
    const pending: PendingWrite = { key, wanted, previous, rejected: false };
    // Set before the store is touched, so that any failure from here until the outcome is read
    // leaves a trace that ready and restore can see.
    pendingWrite = pending;
    try {
      await (wanted === null ? storage.remove(key) : storage.set(key, wanted));
    } catch {
      // A rejected call may still have changed the store, so the error waits until the text has
      // been read back.
      pending.rejected = true;
    }
    // The outcome must be known even when the caller has gone.
    const text = await begin().wait(() => stored(key), LIMIT, 'push_storage');
    // Failing here keeps pendingWrite set and the cache at the old text.
    if (!explains(pending, text)) fail('storage_uncertain');
    cache.set(key, text);
    pendingWrite = null;
    // The outcome is known and cached by now, but a rejected call still ends the transaction, even
    // when the wanted text did arrive.
    if (pending.rejected) fail('push_storage');
    deadline.check();
  }

  function transaction<T>(
    bounds: PushBounds | undefined,
    body: (write: Write) => Promise<T>,
  ): Promise<T> {
    ready();
    // Lets readAuthTransition notice a transaction that started and ended while it was waiting.
    generation += 1;
    const deadline = begin(bounds);
    const run = (async () => {
      try {
        const result = await body((key, record) => write(deadline, key, record));
        deadline.check();
        // Runs once after the whole body, so the records may disagree between two writes of one
        // transaction. The texts are already stored at this point: a failure undoes none of them
        // and only drops the state.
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
    // The caller may have stopped waiting by the time run fails; without this handler that would
    // be an unhandled rejection.
    run.catch(() => {});
    // Bounds how long the caller waits, not the run itself: writing stays set until the run has
    // ended.
    return deadline.wait(() => run, LIMIT, 'push_storage');
  }

  async function readAll(deadline: PushDeadline): Promise<Map<string, string | null>> {
    const read = async (key: string) =>
      [key, await deadline.wait(() => stored(key), LIMIT, 'push_storage')] as const;
    // The keys are read side by side, and one failed read fails them all, so no partial map gets
    // out.
    return new Map(await Promise.all(JOURNAL_KEY_LIST.map(read)));
  }

  async function checkTokenDigests(held: PushJournalState, deadline: PushDeadline) {
    for (const slot of held.slots) {
      const operation = slot?.operation;
      if (operation?.kind !== 'register') continue;
      // Only a checkpoint with the same request id speaks of this token. Under a register not yet
      // acknowledged, the checkpoint belongs to an earlier request.
      if (slot?.checkpoint?.requestId !== operation.requestId) continue;
      const found = await deadline.wait(() => digest(operation.token), LIMIT, 'push_storage');
      if (found !== slot.checkpoint.applied.tokenDigest) fail('push_storage');
    }
  }

  return {
    origin,
    begin,
    ready,
    transaction,

    /** For what only a journal without unfinished business may take on. */
    readyForNew(): PushJournalState {
      const held = ready();
      if (held.recoveryRequired || held.transition) fail('storage_uncertain');
      return held;
    },

    put: <T extends object>(bounds: PushBounds | undefined, key: string, record: T): Promise<T> =>
      transaction(bounds, async (save) => {
        await save(key, record);
        return record;
      }),

    status: (): PushJournalStatus => ({
      writerBusy: writing !== null,
      restored: state !== null && !restoring && !writing && !pendingWrite,
      uncertain: pendingWrite !== null,
      generation,
    }),

    /** Settles once the transaction that runs now has ended. */
    async idle(): Promise<void> {
      await writing?.catch(() => {});
    },

    snapshot(): PushJournalState {
      // A running restore needs no test of its own, since it sets state to null before its first
      // read.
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
      // Dropped before reading, so a restore that fails leaves the journal unrestored instead of
      // showing the old state.
      state = null;
      generation += 1;
      try {
        const deadline = begin(bounds);
        const texts = await readAll(deadline);
        deadline.check();
        // Settles a write whose outcome was left open. If the text can't be explained,
        // pendingWrite stays and the next restore tries again.
        if (pendingWrite && !explains(pendingWrite, texts.get(pendingWrite.key) ?? null)) {
          fail('storage_uncertain');
        }
        pendingWrite = null;
        let found: PushJournalState;
        try {
          found = validateJournal(texts, origin);
        } catch {
          return fail('push_storage');
        }
        await checkTokenDigests(found, deadline);
        deadline.check();
        // Replaced together and only after the last check, so both describe the same texts.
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
      // Asked before the wait, when the read starts and after it. The era catches a transaction or
      // restore that has come and gone in between, which the flags no longer show. A pending write
      // to another key does no harm here.
      const mustBeQuiet = () => {
        if (writing || restoring || era !== generation || pendingWrite?.key === key) {
          fail('storage_uncertain');
        }
      };
      mustBeQuiet();
      const read = () => {
        mustBeQuiet();
        return stored(key);
      };
      const text = await deadline.wait(read, LIMIT, 'push_storage');
      mustBeQuiet();
      if (text === null) return null;
      try {
        return validateAuthTransitionMarker(parsePushValue(text), origin);
      } catch {
        return fail('push_storage');
      }
    },
  };
}
