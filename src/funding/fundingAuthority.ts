/*
 * Keeps track of which money system owns an account and decides whether money may move. Focusing a
 * screen starts a read of the user and balance; its result is settled into shared state, from
 * which record() derives what the screen sees. An epoch counter links the parts: it grows when the
 * standing changes, is reset or the screen is left, and with it older reads, activations and
 * captured checks lose their force. Actions that move money can ask for a fresh read through the
 * require methods, or hold a check from the capture methods and call it just before acting.
 */
import { abortError } from '../lib/abort';
import { createState } from '../lib/state';
import type { getMe } from '../server/endpoints/accounts';
import type { getLegacyBalance, verifyAggFunding } from '../server/endpoints/trading';
import {
  ACCOUNT_INACTIVE,
  fundingActivationError,
  fundingReason,
  UNRECONCILED_INVENTORY,
} from './fundingFailure';

/** The money system that owns an account. */
export type FundingOwner = 'legacy' | 'agg' | 'verifying' | 'unknown';
export type ExecutionProvider = 'legacy' | 'agg' | 'unknown';
type Standing = { authority: FundingOwner; executionProvider: ExecutionProvider };

type Snapshot = Standing & {
  focused: boolean;
  loading: boolean;
  activating: boolean;
  error: string | null;
  migrationRequired: boolean;
};

/** True while money may still move on what was known when it was taken. */
export type FundingCheck = () => boolean;

/**
 * Combines the snapshot with the operations and with flags derived from the standing, so the flags
 * cannot drift from it.
 */
export type FundingAuthority = Omit<Snapshot, 'focused'> & {
  identity: string | null;
  canFund: boolean;
  canUseLegacyFunding: boolean;
  activationRequired: boolean;
  retry: () => void;
  activate: () => Promise<boolean>;
  requireLegacy: () => Promise<boolean>;
  requireFunding: () => Promise<boolean>;
  requireFundingMode: () => Promise<'agg' | 'legacy' | null>;
  captureFunding: () => FundingCheck;
  captureLegacy: () => FundingCheck;
};

export type FundingCalls = {
  getMe: typeof getMe;
  getLegacyBalance: typeof getLegacyBalance;
  verifyAggFunding: typeof verifyAggFunding;
};

const UNKNOWN: Standing = { authority: 'unknown', executionProvider: 'unknown' };
/**
 * Spread into an update to end whatever was loading, activating or failed. It has no focused
 * field, since only focus() and blur() set that.
 */
const QUIET = { loading: false, activating: false, error: null, migrationRequired: false };

const OWNERS = ['legacy', 'agg', 'verifying'] as const;
const PROVIDERS = ['legacy', 'agg'] as const;

const isLegacy = ({ authority, executionProvider }: Standing): boolean =>
  authority === 'legacy' && executionProvider === 'legacy';

const fundingMode = (standing: Standing): 'agg' | 'legacy' | null =>
  standing.authority === 'agg' ? 'agg' : isLegacy(standing) ? 'legacy' : null;

const needsActivation = ({ authority, executionProvider }: Standing): boolean =>
  authority === 'legacy' && executionProvider === 'agg';

/** What one screen knows of where one person's deposits go. Without an identity it reads nothing. */
export function createFundingScope(identity: string | null, calls: FundingCalls) {
  const state = createState<Snapshot>({ ...UNKNOWN, ...QUIET, focused: false });
  /** Grows whenever what was learned or checked before must no longer be trusted. */
  let epoch = 0;
  // Numbers the reads, so that of two reads within one epoch only the newer may write its result.
  let reads = 0;
  // Holds the running activation, if there is one. It blocks a second one and makes captured
  // checks fail meanwhile.
  let activation: AbortController | null = null;

  const isFocused = () => state.get().focused;

  function settle(standing: Standing): void {
    state.set({ ...QUIET, ...standing });
  }

  // The hook runs between the two calls, so a caller can stop by throwing before the balance is
  // fetched. A missing balance, or one of another user, throws as well. Owner or provider words
  // outside the known lists become unknown, which does not allow funding.
  async function readStanding(beforeBalance?: (me: { accountRestricted?: boolean }) => void) {
    const me = await calls.getMe();
    beforeBalance?.(me);
    const balance = await calls.getLegacyBalance(me.userId);
    if (balance?.userId !== me.userId) throw new Error('Deposit account identity mismatch');
    const { fundingAuthority, executionProvider } = balance;
    return {
      authority: OWNERS.find((known) => known === fundingAuthority) ?? 'unknown',
      executionProvider: PROVIDERS.find((known) => known === executionProvider) ?? 'unknown',
    } satisfies Standing;
  }

  // With reset, earlier checks are void at once and the state shows loading. Without it, the held
  // standing stays visible and checks survive unless the answer differs. Null means that there is
  // no usable answer: no focus, no identity, a failed read or one that was overtaken.
  async function read({ reset }: { reset: boolean }): Promise<Standing | null> {
    if (!isFocused() || !identity) return null;
    if (reset) epoch++;
    const begun = epoch;
    const request = ++reads;
    const isLive = () => epoch === begun && reads === request;
    if (reset) state.set({ ...QUIET, ...UNKNOWN, loading: true });
    try {
      const next = await readStanding();
      if (!isLive()) return null;
      // The comparison must come before settle(), which overwrites the held standing it is
      // compared with.
      if (differs(state.get(), next)) epoch++;
      settle(next);
      return next;
    } catch {
      // A failure of an overtaken read must not wipe what a newer one has learned.
      if (!isLive()) return null;
      epoch++;
      state.set({
        ...QUIET,
        ...UNKNOWN,
        error: 'We couldn’t check your deposit account. Try again to continue.',
      });
      return null;
    }
  }

  // Reads the standing again before sending anything, because the held one may be old. True means
  // the account is now under agg, whether this call moved it or found it moved. False covers
  // refusal, failure and being overtaken.
  async function activate(): Promise<boolean> {
    if (!isFocused() || activation || !needsActivation(state.get())) return false;
    const own = new AbortController();
    activation = own;
    const begun = epoch;
    const isLive = () => epoch === begun;
    state.set({ activating: true, error: null });
    try {
      const standing = await readStanding((me) => {
        if (me.accountRestricted) throw new Error(ACCOUNT_INACTIVE);
      });
      // After each await the epoch is compared again, since the screen may have been left or the
      // standing reset in the meantime.
      if (!isLive()) return false;
      if (standing.authority === 'agg') {
        epoch++;
        settle(standing);
        return true;
      }
      if (!needsActivation(standing)) {
        throw new Error('Your deposit account changed. Refresh before continuing.');
      }
      const { authority, reason } = await calls.verifyAggFunding({
        signal: own.signal,
        // A last look just before the request goes out. The abort thrown here reaches the catch
        // below, which writes nothing because the epoch has moved on.
        beforeDispatch() {
          if (!isLive()) throw abortError();
        },
      });
      if (!isLive()) return false;
      if (authority !== 'agg') {
        // The server's reason travels as the error's code, where fundingReason() finds it for the
        // text and for migrationRequired.
        throw Object.assign(new Error('Deposit activation is not ready.'), { code: reason });
      }
      epoch++;
      settle({ authority: 'agg', executionProvider: 'agg' });
      return true;
    } catch (failure) {
      // The standing is kept on failure, so activationRequired remains and the user can try again.
      if (isLive()) {
        state.set({
          activating: false,
          error: fundingActivationError(failure),
          migrationRequired: fundingReason(failure) === UNRECONCILED_INVENTORY,
        });
      }
      return false;
    } finally {
      // After a blur, a newer activation may already hold the slot; clearing it blindly would let
      // a third one start beside it.
      if (activation === own) activation = null;
    }
  }

  // The standing is fixed when the check is taken. A check taken while funding was not allowed
  // stays false, even if the account becomes able to fund later.
  function capture(allows: (standing: Standing) => boolean): FundingCheck {
    const taken = state.get();
    const begun = epoch;
    return () => {
      // The state is read again at each call, so one check can be asked repeatedly, right up to
      // the moment money moves.
      const now = state.get();
      return (
        allows(taken) &&
        now.focused &&
        activation === null &&
        epoch === begun &&
        now.authority === taken.authority &&
        now.executionProvider === taken.executionProvider
      );
    };
  }

  const requireFundingMode = async () => {
    // Reads without a reset, so asking for the mode does not by itself void checks that are
    // already held.
    const standing = await read({ reset: false });
    return standing && fundingMode(standing);
  };

  const operations = {
    retry: () => void read({ reset: true }),
    activate,
    requireFundingMode,
    requireFunding: async () => (await requireFundingMode()) !== null,
    requireLegacy: async () => (await requireFundingMode()) === 'legacy',
    captureFunding: () => capture((standing) => fundingMode(standing) !== null),
    captureLegacy: () => capture(isLegacy),
  };

  return {
    get: state.get,
    subscribe: state.subscribe,

    focus() {
      // Focus must be set first, because read() returns at once for a scope without it.
      state.set({ focused: true });
      void read({ reset: true });
    },
    blur() {
      // Raising the epoch first makes the aborted activation stale, so its failure is not shown as
      // an error on the next visit.
      epoch++;
      activation?.abort();
      activation = null;
      state.set({ ...QUIET, ...UNKNOWN, focused: false });
    },

    /** The conversion that it waited for may be over. */
    moneySettled() {
      if (state.get().authority === 'verifying') void read({ reset: false });
    },

    connectionBack() {
      const { error, authority } = state.get();
      // Retries only after a failed read. An activation error leaves a known authority and is not
      // repeated on reconnecting.
      if (error !== null && authority === 'unknown') operations.retry();
    },

    // Derives the screen's view from a given snapshot. Before focus it reports loading if there is
    // an identity to read for; without one, nothing will be read, so nothing is loading.
    record(snapshot: Snapshot): FundingAuthority {
      const { focused, ...shown } = snapshot;
      // A legacy owner with an unrecognised provider can neither fund nor activate, so it gets a
      // text unless an error is already shown.
      const unverified =
        snapshot.authority === 'legacy' && snapshot.executionProvider === 'unknown';
      return {
        ...shown,
        ...operations,
        identity,
        loading: focused ? snapshot.loading : identity !== null,
        error:
          snapshot.error ??
          (unverified
            ? 'This app could not verify which deposit system owns your account. Update or try again before adding funds.'
            : null),
        canFund: fundingMode(snapshot) !== null,
        canUseLegacyFunding: isLegacy(snapshot),
        activationRequired: needsActivation(snapshot),
      };
    },
  };
}

/**
 * Learning something for the first time is no change: unknown to legacy gives false, while legacy
 * to agg, or legacy to unknown, gives true and voids the held checks.
 */
const differs = (held: Standing, next: Standing): boolean =>
  (held.authority !== 'unknown' && held.authority !== next.authority) ||
  (held.executionProvider !== 'unknown' && held.executionProvider !== next.executionProvider);
