import { isRecord } from '../lib/record';
import type { PushState, PushTransitionResult } from '../push/pushState';
import { isNoSessionAnswer } from './signInConnection';

export type SessionEnd = 'expired' | 'deleted';

type Setup = {
  identity: () => string | null;
  /** Whether this device still holds a session, which may yet come back. */
  hasStoredSession: () => boolean;
  accessToken: () => Promise<string | null>;
  readAccount: () => Promise<unknown>;
  forgetBalance: (identity: string) => void;
  signOut: () => Promise<PushTransitionResult>;
  pushState: () => PushState;
  isCurrent: (authEpoch: number, identity: string | null) => boolean;
  wasDeleted: (identity: string) => boolean;
  /** Brings the user back to the start screen with the reason. */
  leave: (reason: SessionEnd) => void;
  /** The refusal was a mistake, and what it made fail can be read again. */
  goOn: () => void;
  now: () => number;
};

/** What else the same moment makes fail is known by then. */
const GO_ON_AFTER_MS = 5_000;
/** What is refused again within this time, while the session stands, is no mistake of a moment. */
const MISTAKE_GAP_MS = 90_000;

/** Asks the server again after it refused the session, and ends the session when it meant it. */
export function createSessionWatch(setup: Setup) {
  let checking = false;
  let refusedAt = Number.NEGATIVE_INFINITY;
  let unsettled: SessionEnd | null = null;
  /** Who is signed in, as long as the app itself signs nobody out. */
  let present: string | null = null;
  /** Whether this device's pushes were ended since somebody was signed in, here or in an earlier run. */
  let isCleaned = false;

  async function judge(): Promise<SessionEnd | null> {
    try {
      if (!(await setup.accessToken())) return 'expired';
    } catch (error) {
      // A sign-in service out of reach says nothing about the session.
      return isNoSessionAnswer(error) ? 'expired' : null;
    }
    const isFirst = setup.now() - refusedAt > MISTAKE_GAP_MS;
    refusedAt = setup.now();
    try {
      await setup.readAccount();
      if (isFirst) setTimeout(setup.goOn, GO_ON_AFTER_MS);
      return null;
    } catch (error) {
      if (!isRecord(error) || error.status !== 401) return null;
      return error.code === 'ACCOUNT_DELETED' ? 'deleted' : 'expired';
    }
  }

  async function check(): Promise<void> {
    const identity = setup.identity();
    if (identity === null) return;
    const verdict = await judge();
    if (verdict === null || setup.identity() !== identity) return;
    setup.forgetBalance(identity);
    unsettled = null;
    const result = await setup.signOut();
    const reason = setup.wasDeleted(identity) ? 'deleted' : verdict;
    if (
      result.status === 'completed' &&
      result.identity === null &&
      setup.isCurrent(result.authEpoch, null)
    ) {
      setup.leave(reason);
    } else {
      unsettled = reason;
      settle();
    }
  }

  /**
   * Nobody stays on a private screen: not when a sign-out outlives its limit, and not when the
   * sign-in service ends the session by itself.
   */
  function settle(): void {
    const { ready, transition, identity, authEpoch } = setup.pushState();
    if (transition === 'logout') {
      present = null;
      isCleaned = true;
    }
    if (!ready || transition !== null) return;
    if (identity !== null) {
      unsettled = null;
      present = identity;
      isCleaned = false;
      return;
    }
    if (present !== null) unsettled = setup.wasDeleted(present) ? 'deleted' : 'expired';
    present = null;
    if (!setup.isCurrent(authEpoch, null)) return;
    const reason = unsettled;
    unsettled = null;
    if (reason !== null) setup.leave(reason);
    if (isCleaned || (reason === null && setup.hasStoredSession())) return;
    // The device's own key ends its pushes: no session is needed for it.
    isCleaned = true;
    setup.signOut().then(
      ({ status }) => {
        if (status === 'completed') return;
        isCleaned = false;
        // A sign-in came between, and may come to nothing.
        if (status === 'stale') settle();
      },
      () => undefined,
    );
  }

  function rejected(): void {
    if (checking) return;
    checking = true;
    check()
      .catch(() => undefined)
      .finally(() => {
        checking = false;
      });
  }

  return {
    settle,
    rejected,
    /** For when the connection or the app is back: makes up for what failed without them. */
    retry(): void {
      settle();
      if (unsettled !== null) rejected();
    },
  };
}
