/*
 * Takes a conversion from a status read through an offer and its confirmation to a final state,
 * publishing one view that a screen can subscribe to. Reading, reviewing, confirming and
 * cancelling all go through operate, which lets one run at a time and tells it when its result no
 * longer counts. A confirmation is saved on the device before it is sent, and once sent its record
 * stays until a matching final answer arrives. Answers about a conversion meet in accept, which
 * updates that record and then either has the conversion followed or reports its end. Nothing is
 * published until setActive(true), which also starts the first read.
 */
import { abortError } from '../lib/abort';
import { LONGEST_TIMER_MS } from '../lib/longestTimer';
import { createState } from '../lib/state';
import {
  type MigrationPreview,
  type MigrationStatus,
  migrationTerminal,
  sameMigrationTerms,
  validateMigrationPreview,
  validateMigrationStatus,
} from '../money/migration';
import type {
  cancelFundingMigration,
  checkFundingMigration,
  confirmFundingMigration,
  getFundingMigration,
  previewFundingMigration,
} from '../server/endpoints/funding';
import { type followMigration, migrationEnd } from './openMigration';
import type { createPendingMigrations, PendingMigration } from './pendingMigration';
import type { MoneyEnd } from './tradingAccount';

/**
 * In 'ready' no open conversion is known. 'status' means one is known or a saved request awaits
 * its answer. 'unavailable' means a read failed with nothing known, and a review is refused there.
 */
export type MigrationPhase = 'loading' | 'ready' | 'review' | 'status' | 'unavailable';

export type MigrationView = {
  phase: MigrationPhase;
  busy: boolean;
  preview: MigrationPreview | null;
  /**
   * Can be null in the 'status' phase: a request was sent or saved, but no matching answer has
   * been accepted yet.
   */
  migration: MigrationStatus | null;
  error: string | null;
};

export type MigrationSetup = ReturnType<typeof createPendingMigrations> & {
  getFundingMigration: typeof getFundingMigration;
  checkFundingMigration: typeof checkFundingMigration;
  previewFundingMigration: typeof previewFundingMigration;
  confirmFundingMigration: typeof confirmFundingMigration;
  cancelFundingMigration: typeof cancelFundingMigration;
  randomUuid: () => string;
  serverNow: () => number;
  moneySettled: (end: MoneyEnd) => void;
  followMigration: typeof followMigration;
};

const STILL_CHECKING =
  'Your conversion is still being checked. Check its status before starting another conversion.';
const READ_FAILED = 'We couldn’t check your conversion. Try checking its status again.';
const OFFER_FAILED = 'A conversion review is unavailable. Check your account and try again.';
const NOT_SENT = 'This review is no longer current. Review the conversion again.';
const CANCEL_FAILED = 'Cancellation could not be confirmed. Check the conversion status.';
const OFFER_EXPIRED = 'This review expired. Review the current amount again.';

const BLANK_MIGRATION: MigrationView = {
  phase: 'loading',
  busy: false,
  preview: null,
  migration: null,
  error: null,
};

export type FundingMigration = ReturnType<typeof createFundingMigration>;

/**
 * Moves one person's older balance, once. `isCurrent` says whether that person is still the one
 * signed in. Whoever leaves the screen abandons what runs: its answer is dropped, and a confirmation
 * that left is found again through the request saved before it.
 */
export function createFundingMigration(
  owner: string,
  isCurrent: () => boolean,
  setup: MigrationSetup,
) {
  const state = createState<MigrationView>(BLANK_MIGRATION);
  let active = false;
  // Also serves as the token of the current operation: work whose controller is no longer held
  // here has lost the right to publish.
  let running: AbortController | null = null;
  // The saved request that is not yet settled, as far as this flow knows. While it is set, neither
  // a review nor another confirmation can start.
  let pending: PendingMigration | null = null;
  let expiry: ReturnType<typeof setTimeout> | undefined;

  const isLive = () => active && isCurrent();

  // Clears the last error unless the change names one, and keeps every other field not mentioned.
  // The expiry timer is set again only when the preview object itself changes.
  function publish(phase: MigrationPhase, change: Partial<MigrationView> = {}): void {
    const next = { ...state.get(), phase, error: null, ...change };
    const offerChanged = next.preview !== state.get().preview;
    if (!isLive()) return;
    state.set(next);
    if (offerChanged) awaitExpiry(next.preview);
  }

  // Waits in steps when the offer outlasts the longest timer: each step measures the remaining
  // time afresh from the server clock. An offer already past its end gives 0 and expires on the
  // next timer turn.
  function awaitExpiry(offer: MigrationPreview | null): void {
    clearTimeout(expiry);
    if (!offer) return;
    const leftMs = Math.max(0, Date.parse(offer.expiresAt) - setup.serverNow());
    expiry = setTimeout(
      () => {
        // A running operation keeps the offer from being pulled away beneath it; confirm tests the
        // expiry itself just before sending.
        if (leftMs > LONGEST_TIMER_MS) awaitExpiry(offer);
        else if (state.get().preview === offer && !running) {
          publish('ready', { preview: null, error: OFFER_EXPIRED });
        }
      },
      Math.min(leftMs, LONGEST_TIMER_MS),
    );
  }

  /** One operation at a time; a second press does nothing. */
  async function operate(work: (operation: Operation) => Promise<void>): Promise<void> {
    // There is no await between this test and taking the slot, so two presses in the same tick
    // cannot both pass.
    if (!isLive() || running) return;
    const own = new AbortController();
    running = own;
    const live = () => isLive() && running === own;
    // The throwing form of live. As beforeDispatch it stops a request whose screen was left before
    // it went out.
    const check = () => {
      if (!live()) throw abortError('The review is no longer current.');
    };
    state.set({ busy: true });
    try {
      await work({ live, check, options: { signal: own.signal, beforeDispatch: check } });
    } finally {
      // After setActive has released the slot a newer operation may hold it, and an old one
      // finishing late must not clear that one's busy flag.
      if (running === own) {
        running = null;
        state.set({ busy: false });
      }
    }
  }

  // Throws on an invalid or foreign answer before touching storage, so the caller's catch can show
  // an error while the record stays. Without a saved request there is nothing to compare or write.
  async function accept(sent: unknown, saved: PendingMigration | null, check: () => void) {
    const migration = validateMigrationStatus(sent);
    const { migrationId } = migration;
    // An answer about another conversion must not settle this one: with 'offer' saved and 'other'
    // answered, the record is kept.
    if (
      saved &&
      (migrationId !== saved.preview.previewId || !sameMigrationTerms(migration, saved.preview))
    ) {
      throw new Error(STILL_CHECKING);
    }
    check();
    const isOver = migrationTerminal(migration);
    if (saved) {
      // A final state removes the record; an open one is saved again, now with its conversion id.
      const kept = isOver
        ? setup.clearPendingMigration(owner, saved.idempotencyKey)
        : setup.savePendingMigration({ ...saved, migrationId });
      // The server's answer stands, whatever the device could write: the next read tries again.
      await kept.catch(() => undefined);
      check();
    }
    const seen = state.get().migration;
    // Tells an end that happened under watch from old news. A conversion already finished at the
    // first read, with nothing saved, is shown but not reported as settled.
    const wasOpen = saved !== null || (seen !== null && !migrationTerminal(seen));
    if (!isOver) setup.followMigration(migrationId, saved);
    else if (wasOpen) setup.moneySettled(migrationEnd(migrationId));
    pending = isOver ? null : saved;
    publish('status', { migration, preview: null });
  }

  const read = (asksServer: boolean) =>
    operate(async ({ live, check, options }) => {
      // A function, not a value, because pending can change between the start of the read and its
      // catch.
      const isKnown = () => pending !== null || state.get().migration !== null;
      publish(isKnown() ? 'status' : 'loading', { preview: null });
      try {
        // The device is read first, since the saved request decides which conversion to ask about.
        const saved = await setup.readPendingMigration(owner);
        if (!live()) return;
        pending = saved;
        const id = saved?.preview.previewId ?? state.get().migration?.migrationId;
        // The check call needs an id. With none known, even a pressed check falls back to the
        // plain read.
        const { migration } =
          asksServer && id
            ? await setup.checkFundingMigration(id, options)
            : await setup.getFundingMigration(saved?.preview.previewId, options);
        if (!live()) return;
        if (migration !== null) await accept(migration, saved, check);
        else if (saved) publish('status', { migration: null, error: STILL_CHECKING });
        else publish('ready', { migration: null });
      } catch {
        if (!live()) return;
        // If the saved request can't be read and nothing else is known, this ends in
        // 'unavailable', so no second conversion can start over an unknown one.
        publish(isKnown() ? 'status' : 'unavailable', {
          error: pending ? STILL_CHECKING : READ_FAILED,
        });
      }
    });

  async function review(): Promise<void> {
    const { phase, migration } = state.get();
    // A completed conversion blocks a new review as an open one does; only a cancelled or failed
    // one allows another try.
    const mayStart = !migration || migration.state === 'cancelled' || migration.state === 'failed';
    if (pending || !mayStart || phase === 'loading' || phase === 'unavailable') return;
    await operate(async ({ live, options }) => {
      publish('ready', { preview: null });
      try {
        // Memory can lag behind the device: when clearing a finished request failed, pending is
        // null but the record is still there. It has to be dealt with before a new offer.
        const saved = await setup.readPendingMigration(owner);
        if (!live()) return;
        if (saved) {
          pending = saved;
          publish('status', { error: STILL_CHECKING });
          return;
        }
        const reply = await setup.previewFundingMigration(options);
        if (!live()) return;
        const preview = validateMigrationPreview(reply.preview, true, setup.serverNow());
        publish('review', { preview });
      } catch {
        if (live()) publish('ready', { error: OFFER_FAILED });
      }
    });
  }

  // Saves the request, sends it, then accepts the answer. What a failure means depends on whether
  // the request had been dispatched.
  async function confirm(): Promise<void> {
    const { phase, preview } = state.get();
    // Compares the offer by reference and is evaluated again at dispatch, because the save in
    // between takes time. Once dispatch has cleared the preview it is false, so a second dispatch
    // of the same request is refused.
    const isOpen = () =>
      preview !== null &&
      state.get().preview === preview &&
      Date.parse(preview.expiresAt) > setup.serverNow();
    if (!preview || pending || phase !== 'review' || !isOpen()) return;
    await operate(async ({ live, check, options }) => {
      const idempotencyKey = setup.randomUuid();
      const request: PendingMigration = {
        version: 1,
        owner,
        preview,
        idempotencyKey,
        migrationId: null,
      };
      let hasLeft = false;
      publish('review');
      try {
        // Must come before sending: if the app closes after dispatch, this record is how the
        // conversion is found again. If the save fails, nothing is sent.
        await setup.savePendingMigration(request);
        check();
        pending = request;
        const { migration } = await setup.confirmFundingMigration(
          { previewId: preview.previewId, idempotencyKey },
          {
            ...options,
            // Replaces the guard from options, so it has to call check itself.
            beforeDispatch() {
              check();
              if (!isOpen()) throw abortError('The review is no longer current.');
              // From here the server may have the request, so a failure no longer proves that
              // nothing happened.
              hasLeft = true;
              setup.followMigration(preview.previewId, request);
              publish('status', { migration: null, preview: null });
            },
          },
        );
        if (live()) await accept(migration, request, check);
      } catch {
        // Nothing was sent, so the record would only block later reviews. It is removed even when
        // the screen has been left.
        if (!hasLeft) {
          await setup.clearPendingMigration(owner, idempotencyKey).catch(() => undefined);
          if (pending === request) pending = null;
        }
        if (!live()) return;
        if (hasLeft) publish('status', { migration: null, preview: null, error: STILL_CHECKING });
        else publish('ready', { preview: null, error: NOT_SENT });
      }
    });
  }

  async function cancel(): Promise<void> {
    const { migration } = state.get();
    if (!migration?.canCancel) return;
    await operate(async ({ live, check, options }) => {
      publish('status');
      try {
        const reply = await setup.cancelFundingMigration(migration.migrationId, options);
        if (!live()) return;
        const answered = validateMigrationStatus(reply.migration);
        // Compared with the conversion on view, because accept compares only when there is a saved
        // request.
        if (
          answered.migrationId !== migration.migrationId ||
          !sameMigrationTerms(answered, migration)
        ) {
          throw abortError();
        }
        await accept(answered, pending, check);
      } catch {
        if (live()) publish('status', { error: CANCEL_FAILED });
      }
    });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    review,
    confirm,
    cancel,
    check: () => read(true),
    refresh: () => read(false),

    /** The screen is in front of the user, or no longer. */
    setActive(next: boolean): void {
      if (next === active) return;
      active = next;
      // Order matters: releasing the slot makes the old operation's live() false, and lets the
      // read below start without waiting for it to unwind.
      running?.abort();
      running = null;
      clearTimeout(expiry);
      // Goes past publish, which drops changes while inactive. The phase stays as it was, so
      // 'review' can briefly stand without a preview.
      state.set({ busy: false, preview: null });
      if (active) void read(false);
    },
  };
}

/**
 * What operate hands to its work: live for leaving quietly after an await, check for throwing, and
 * options for server calls.
 */
type Operation = {
  live: () => boolean;
  check: () => void;
  options: { signal: AbortSignal; beforeDispatch: () => void };
};
