/*
 * Holds the moderation state of one signed-in person and tells subscribers when it changes. A load
 * reads the viewer's id and then their blocked ids; reports, blocks and unblocks share one path
 * that runs a single request at a time and publishes its result only once the server's answer
 * confirms it. Loads and changes draw on the same version counter, so newer work makes the replies
 * of older loads void. No change is sent until a load has given the viewer's id, and dispose ends
 * the controller for good.
 */
import { createListeners } from '../lib/listeners';
import { every, text } from '../lib/reader';
import type { ModerationTarget } from '../people/moderationSlot';
import type { Draft } from '../server/draft';
import type {
  blockUser,
  getBlockedUsers,
  getMe,
  reportContent,
  unblockUser,
} from '../server/endpoints/accounts';

/** Waits before the first load is tried again; the last one repeats. */
export const MODERATION_RETRY_DELAYS_MS = [2_000, 5_000, 15_000, 30_000, 60_000] as const;

/**
 * Counts the prefix as well as the typed words.
 */
export const LONGEST_REPORT = 500;

/**
 * Exported because the provider compares `error` with this very text to tell a failed load from a
 * failed request, and loads again when the connection is back.
 */
export const LOAD_FAILED =
  'Your safety settings could not be loaded. Check your connection and retry.';
const UNCONFIRMED = 'We could not confirm this request. Check your connection and try again.';

export type ModerationApi = {
  getMe: () => ReturnType<typeof getMe>;
  getBlockedUsers: typeof getBlockedUsers;
  reportContent: typeof reportContent;
  blockUser: typeof blockUser;
  unblockUser: typeof unblockUser;
};

export type ModerationState = {
  /** The viewer on the server; null until the first load succeeds. */
  viewerId: string | null;
  /**
   * Replaced and not changed in place: block and unblock build a new array, so one that a
   * component holds stays as it was.
   */
  blocked: readonly string[];
  /** Of accounts blocked here, as they were called then. */
  names: Readonly<Record<string, string>>;
  /** What the safety dialog is open for. */
  target: ModerationTarget | null;
  /**
   * Never true together with busy: refresh does nothing during a change, and starting a change
   * sets this to false.
   */
  loading: boolean;
  /** A report, a block or an unblock is on its way. */
  busy: boolean;
  error: string | null;
  success: string | null;
};

export const NO_MODERATION: ModerationState = {
  viewerId: null,
  blocked: [],
  names: {},
  target: null,
  loading: false,
  busy: false,
  error: null,
  success: null,
};

/**
 * Throws on a missing list or an entry that is not text, so that read treats such a reply as a
 * failed load and keeps the known list.
 */
const readBlocked = every(text);

/** What stands before a report, so that moderators find the very item. */
export const reportPrefix = ({ context }: ModerationTarget) => (context ? `${context}: ` : '');

/** Whom one signed-in person has blocked, and what they report. */
export function createModerationController(api: ModerationApi) {
  const changed = createListeners();
  let state = NO_MODERATION;
  let isAlive = true;
  /** Grows with each load and each change, which drop the replies of older loads. */
  let version = 0;
  let load: { version: number; done: Promise<void> } | null = null;
  let retryTimer: ReturnType<typeof setTimeout> | null = null;
  let failures = 0;

  // After dispose this does nothing, so a late reply neither alters the state nor reaches a
  // subscriber.
  function publish(change: Partial<ModerationState>): void {
    if (!isAlive) return;
    state = { ...state, ...change };
    changed.emit();
  }

  function retryLater(): void {
    // A wait already running is kept, so repeated failures neither shorten it nor start it over.
    if (retryTimer !== null) return;
    const last = MODERATION_RETRY_DELAYS_MS.length - 1;
    // Failures 0 to 4 pick 2, 5, 15, 30 and 60 seconds; from 5 on the index stays at 4, which is
    // 60 seconds again.
    const delay = MODERATION_RETRY_DELAYS_MS[Math.min(failures, last)];
    failures += 1;
    retryTimer = setTimeout(() => {
      retryTimer = null;
      // A load asked for by other means may have succeeded during the wait.
      if (state.viewerId === null) void refresh();
    }, delay);
  }

  async function read(isCurrent: () => boolean): Promise<void> {
    try {
      const { userId } = await api.getMe();
      if (!isCurrent()) return;
      const blocked = readBlocked((await api.getBlockedUsers(userId)).blocks);
      if (!isCurrent()) return;
      failures = 0;
      // Before the viewer was known, open could not tell their own content from others'; such a
      // dialog is closed here.
      const target = state.target?.authorId === userId ? null : state.target;
      publish({ viewerId: userId, blocked, target, loading: false });
    } catch {
      // The failure of an overtaken load must not put an error over the state of newer work.
      if (!isCurrent()) return;
      publish({ loading: false, error: LOAD_FAILED });
      if (state.viewerId === null) retryLater();
    }
  }

  function refresh(): Promise<void> {
    if (!isAlive || state.busy) return Promise.resolve();
    // A call during a current load shares its promise. If a change has raised the version from 3
    // to 4 meanwhile, load 3 no longer matches and a new one starts as 5.
    if (load?.version === version) return load.done;
    version += 1;
    const own = version;
    publish({ loading: true, error: null });
    // The callback runs after `load` is set below, as promise callbacks wait for the present code
    // to end. It clears only its own load, since a newer one may have taken the place.
    const done = read(() => isAlive && version === own).finally(() => {
      if (load?.version === own) load = null;
    });
    load = { version: own, done };
    return done;
  }

  /** `send` gives what the confirmed answer changes, or throws. */
  async function change(
    send: (viewerId: string) => Promise<Partial<ModerationState>>,
  ): Promise<void> {
    const { viewerId, busy } = state;
    // A second change during the first is dropped without an error, not queued.
    if (!isAlive || busy || viewerId === null) return;
    // A list read before this change could undo it on screen, so any running load is made out of
    // date. That load will not lower its own loading flag any more, so the next line does.
    version += 1;
    publish({ busy: true, error: null, success: null, loading: false });
    try {
      const { userId } = await api.getMe();
      if (!isAlive) return;
      // The session may have passed to another account since the load; the request must not go out
      // for the wrong person.
      if (userId !== viewerId) throw new Error('Another account is signed in.');
      publish(await send(viewerId));
    } catch {
      publish({ error: UNCONFIRMED, success: null });
    } finally {
      // Comes after the result, in a notice of its own, and also after a failure, so that a new
      // change can begin.
      publish({ busy: false });
    }
  }

  // Throwing from inside `send` lands in the catch of change, which shows the unconfirmed text and
  // leaves the blocked list alone.
  function confirm(isConfirmed: boolean): void {
    if (!isConfirmed) throw new Error('The server did not confirm it.');
  }

  /** The open target, unless it is the viewer's own. */
  const othersTarget = () =>
    state.target && state.target.authorId !== state.viewerId ? state.target : null;

  return {
    getState: () => state,
    subscribe: changed.add,
    refresh,

    open(target: ModerationTarget): void {
      const { busy, viewerId } = state;
      if (busy || !target.subjectId || !target.authorId || target.authorId === viewerId) return;
      publish({ target, error: null, success: null });
      // Reports and blocks need the viewer's id, so opening the dialog starts the first load or
      // joins the one running.
      if (viewerId === null) void refresh();
    },

    close(): void {
      if (!state.busy) publish({ target: null, error: null, success: null });
    },

    // The rest parameter passes the draft on just as given: when it is left out, reportContent
    // gets two arguments and not a third that is undefined.
    async report(typed: string, ...draft: [Draft?]): Promise<void> {
      const target = othersTarget();
      if (!target) return;
      const words = typed.trim();
      if (!words) {
        publish({ error: 'Tell us why you are reporting this content.' });
        return;
      }
      const reason = reportPrefix(target) + words;
      if (reason.length > LONGEST_REPORT) {
        publish({ error: 'Keep your report under 500 characters.' });
        return;
      }
      const { subjectType, subjectId } = target;
      await change(async (viewerId) => {
        const report = { subjectType, subjectId, reason };
        const reply = await api.reportContent(viewerId, report, ...draft);
        confirm(Boolean(reply.reportId) && reply.status === 'open');
        return { success: 'Report received. It has been added to the moderation queue.' };
      });
    },

    async block(): Promise<void> {
      const target = othersTarget();
      if (!target) return;
      const { authorId, authorName } = target;
      await change(async (viewerId) => {
        confirm((await api.blockUser(viewerId, authorId)).blocked === true);
        const { blocked, names } = state;
        // An id already on the list is not added twice, but its name is still brought up to date.
        return {
          blocked: blocked.includes(authorId) ? blocked : [...blocked, authorId],
          names: { ...names, [authorId]: authorName },
          success: 'Account blocked. You can unblock it in Profile → Blocked accounts.',
        };
      });
    },

    async unblock(userId: string): Promise<void> {
      // Works from the id alone, with no open target, as it is called from the list of blocked
      // accounts.
      await change(async (viewerId) => {
        confirm((await api.unblockUser(viewerId, userId)).blocked === false);
        return { blocked: state.blocked.filter((id) => id !== userId), success: null };
      });
    },

    dispose(): void {
      // Stops publishing, loading and new changes at once; a request already sent is not
      // cancelled, but its reply has no effect here.
      isAlive = false;
      if (retryTimer !== null) clearTimeout(retryTimer);
    },
  };
}

export type ModerationController = ReturnType<typeof createModerationController>;
