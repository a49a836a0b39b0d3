import type { PushState, PushTransitionResult } from '../push/pushState';

export type SessionEnd = 'expired' | 'deleted';

type Setup = {
  identity: () => string | null;
  accessToken: () => Promise<string | null>;
  readAccount: () => Promise<unknown>;
  forgetBalance: (identity: string) => void;
  signOut: () => Promise<PushTransitionResult>;
  pushState: () => PushState;
  isCurrent: (authEpoch: number, identity: string | null) => boolean;
  wasDeleted: (identity: string) => boolean;
  /** Brings the user back to the start screen with the reason. */
  leave: (reason: SessionEnd) => void;
};

function field(error: unknown, name: string): unknown {
  return typeof error === 'object' && error !== null ? Reflect.get(error, name) : undefined;
}

/** Asks the server again after it refused the session, and ends the session when it meant it. */
export function createSessionWatch(setup: Setup) {
  let checking = false;
  let unsettled: SessionEnd | null = null;

  async function judge(): Promise<SessionEnd | null> {
    const token = await setup.accessToken().catch(() => null);
    if (!token) return 'expired';
    try {
      await setup.readAccount();
      return null;
    } catch (error) {
      if (field(error, 'status') !== 401) return null;
      return field(error, 'code') === 'ACCOUNT_DELETED' ? 'deleted' : 'expired';
    }
  }

  async function check(): Promise<void> {
    const identity = setup.identity();
    if (identity === null) return;
    const verdict = await judge();
    if (verdict === null || setup.identity() !== identity) return;
    setup.forgetBalance(identity);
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

  /** A sign-out that outlived its limit still has to bring the user off a private screen. */
  function settle(): void {
    if (unsettled === null) return;
    const { ready, transition, identity, authEpoch } = setup.pushState();
    if (!ready || transition !== null) return;
    if (identity !== null) {
      unsettled = null;
    } else if (setup.isCurrent(authEpoch, null)) {
      const reason = unsettled;
      unsettled = null;
      setup.leave(reason);
    }
  }

  return {
    settle,
    rejected(): void {
      if (checking) return;
      checking = true;
      check()
        .catch(() => undefined)
        .finally(() => {
          checking = false;
        });
    },
  };
}
