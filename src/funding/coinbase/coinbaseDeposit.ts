/*
 * Runs one deposit from preparation through payment, as a state that views read and a set of
 * methods they call. open stores the funding and prepares a checkout; on success a follower polls
 * its status until the payment is over, the server reports a recovery reason or the deposit is
 * closed. A new preparation stops the old follower, and late answers to earlier work are dropped.
 * Buttons pass back the actions number they were drawn with, so an outdated press has no effect.
 * Page messages change the events and prompt a status check.
 */
import { createPause } from '../../lib/pause';
import { isRecord } from '../../lib/record';
import { createState } from '../../lib/state';
import type { getCoinbaseDepositSession } from '../../server/endpoints/funding';
import {
  type CheckoutEvents,
  type CoinbaseCheckout,
  checkoutStanding,
  NO_EVENTS,
} from './coinbaseCheckout';
import {
  coinbaseErrorMessage,
  coinbaseLimiterUnavailable,
  coinbaseRetryDelayMs,
} from './coinbaseFailures';
import {
  coinbaseSessionState,
  isCoinbasePaymentUrl,
  validateCoinbaseSession,
} from './coinbaseSession';
import { readPageMessage } from './pageMessage';
import {
  type CheckoutCalls,
  type CheckoutRequest,
  type CoinbaseLaunch,
  isLaunched,
  prepareCheckout,
} from './prepareCheckout';

type Funding = Parameters<typeof prepareCheckout>[0]['funding'];

/**
 * Clock, ids and app state are passed in, so tests can control them.
 */
type Setup = CheckoutCalls & {
  getCoinbaseDepositSession: typeof getCoinbaseDepositSession;
  randomUuid: () => string;
  now: () => number;
  isAppActive: () => boolean;
  onAppActive: (listener: (active: boolean) => void) => () => void;
  /** Opens this screen anew, for another test checkout. */
  relaunch: (launch: Required<CoinbaseLaunch>) => void;
};

type CoinbaseState = {
  checkout: CoinbaseCheckout | null;
  preparing: boolean;
  failure: string | null;
  /**
   * Preparation came back without a checkout, which is not a failure.
   */
  needsFunding: boolean;
  checkoutNotice: string | null;
  statusNotice: string | null;
  events: CheckoutEvents;
  /** How often the page was loaded afresh. */
  loads: number;
  /** Grows with everything that was done: a button that was drawn before counts no more. */
  actions: number;
};

/**
 * Leaves out the two counters, which must outlive a new preparation. If actions began again at
 * zero, an old button could match once more.
 */
const BEGINNING: Omit<CoinbaseState, 'loads' | 'actions'> = {
  checkout: null,
  preparing: true,
  failure: null,
  needsFunding: false,
  checkoutNotice: null,
  statusNotice: null,
  events: NO_EVENTS,
};

const CHECK_EVERY_MS = 5_000;
const LIMITER_WAIT_MS = 15_000;
const PROCESSING = 'Your payment may still be processing.';
/**
 * After these codes a retry uses a new request id. After other failures it repeats the old one, as
 * the first request may have reached the server.
 */
const FRESH_ID = ['COINBASE_NOT_CONFIGURED', 'COINBASE_REQUEST_REJECTED', 'COINBASE_RATE_LIMITED'];

export type CoinbaseDeposit = ReturnType<typeof createCoinbaseDeposit>;

/** One Apple Pay deposit, as one person opened it. */
export function createCoinbaseDeposit(identity: string, launch: CoinbaseLaunch, setup: Setup) {
  const state = createState<CoinbaseState>({ ...BEGINNING, loads: 0, actions: 0 });
  // Kept between preparations, so a retry sends the same id and amount unless something replaces
  // it.
  let request: CheckoutRequest = {
    requestId: launch.requestId ?? setup.randomUuid(),
    fiatAmount: launch.amount ?? '',
  };
  let wantsFreshId = false;
  /** "Try again" does nothing before its end. */
  const retryPause = createPause(setup.now);
  let funding: Funding | null = null;
  // Marks the latest preparation; an earlier one sees that it no longer matches and drops its
  // result.
  let run: object | null = null;
  let follower: ReturnType<typeof followStatus> | null = null;

  const bumped = () => ({ actions: state.get().actions + 1 });
  const note = (change: Partial<CheckoutEvents>) => ({
    events: { ...state.get().events, ...change },
  });

  const retryWaitMs = () => Math.max(0, retryPause.end() - setup.now());

  function stopFollowing(): void {
    follower?.stop();
    follower = null;
  }

  async function prepare(): Promise<void> {
    if (!funding) return;
    // A new object equals only itself, so it serves as a mark without a counter.
    const own = {};
    run = own;
    stopFollowing();
    retryPause.set(0);
    state.set({ ...BEGINNING, ...bumped() });
    try {
      const checkout = await prepareCheckout({ identity, launch, request, funding }, setup);
      if (run !== own) return;
      // Null means that funding must be settled first; the screen then shows the prompt or keeps
      // waiting.
      state.set({ ...bumped(), checkout, preparing: false, needsFunding: checkout === null });
      if (checkout) follower = followStatus(checkout);
    } catch (error) {
      if (run !== own) return;
      const code = isRecord(error) ? error.code : null;
      // A launch that isLaunched accepts keeps its request id, whatever the code.
      wantsFreshId = !isLaunched(launch) && FRESH_ID.some((known) => known === code);
      // Set before the state, because the redraw reads the remaining wait for its countdown. No
      // delay means the wait is already over.
      retryPause.set(setup.now() + (coinbaseRetryDelayMs(error) ?? 0));
      state.set({ preparing: false, failure: coinbaseErrorMessage(error) });
    }
  }

  /** Asks how the payment stands until it is over, and only while the app is in front. */
  function followStatus({ userId, config, destination, session: first }: CoinbaseCheckout) {
    // Taken from the first session, and each later answer is held against them.
    const { sessionId, orderId, fiatAmount } = first;
    let running = true;
    let reading = false;
    const pause = createPause(setup.now);
    let timer: ReturnType<typeof setTimeout> | undefined;

    const shown = () => state.get().checkout?.session ?? first;
    const isOver = () => ['completed', 'failed'].includes(coinbaseSessionState(shown().status));

    // Clears the old timer first, so at most one is pending. It also runs when the app comes to
    // the front or leaves it, and in the background it just clears.
    function schedule(): void {
      clearTimeout(timer);
      if (!running || isOver() || shown().recoveryReason || !setup.isAppActive()) return;
      const look = () => {
        // It waited the pause out, whatever the clock says.
        pause.set(0);
        void refresh();
      };
      // After a one-minute limit the next check comes in 60 seconds, otherwise in 5.
      timer = setTimeout(look, Math.max(CHECK_EVERY_MS, pause.end() - setup.now()));
    }

    async function refresh(): Promise<void> {
      const isDue = setup.now() >= pause.end();
      // Timer, button and page message all come through here, so this line alone keeps requests
      // from overlapping or cutting a pause short.
      if (!running || reading || isOver() || !setup.isAppActive() || !isDue) return;
      reading = true;
      clearTimeout(timer);
      // Noted before the request goes out, as an answer vouches only for an error that was there
      // when it was asked.
      const noted = state.get().events.error;
      // Compares the object itself: if the page reported a new error meanwhile, that one stays
      // unverified.
      const judge = (verified: boolean) =>
        noted && state.get().events.error === noted ? note({ error: { ...noted, verified } }) : {};
      // Asked again after the wait, since the deposit may have closed or the app gone to the back.
      const isWanted = () => running && setup.isAppActive();
      try {
        const session = await setup.getCoinbaseDepositSession(userId, sessionId);
        const { checkout } = state.get();
        if (!isWanted() || !checkout) return;
        validateCoinbaseSession(session, config, destination, fiatAmount);
        // An answer about another order is treated like a failed check, so the shown session stays
        // as it was.
        if (session.sessionId !== sessionId || session.orderId !== orderId) {
          throw new Error('Could not verify the payment status.');
        }
        state.set({ ...judge(true), statusNotice: null, checkout: { ...checkout, session } });
      } catch (error) {
        if (!isWanted()) return;
        const limitedMs = coinbaseRetryDelayMs(error);
        const limiterGone = coinbaseLimiterUnavailable(error);
        // The server's own delay comes first, then 15 seconds if the limiter is down, then the
        // usual 5.
        const waitMs = limitedMs ?? (limiterGone ? LIMITER_WAIT_MS : CHECK_EVERY_MS);
        pause.set(setup.now() + waitMs);
        const statusNotice =
          limitedMs !== null
            ? `Payment status checks are temporarily limited. Please wait before checking again. ${PROCESSING}`
            : limiterGone
              ? `Payment status is temporarily unavailable. Please check again shortly. ${PROCESSING}`
              : `We could not refresh the payment status. ${PROCESSING} You can check again or return later.`;
        state.set({ ...judge(false), statusNotice });
      } finally {
        // Runs after the early returns too; otherwise one dropped answer would block later checks.
        reading = false;
        schedule();
      }
    }

    // schedule ignores the value it is given and asks isAppActive itself.
    const forget = setup.onAppActive(schedule);
    schedule();
    return {
      refresh,
      stop() {
        // A request already out can't be called back, but its answer is now dropped and no timer
        // follows.
        running = false;
        clearTimeout(timer);
        forget();
      },
    };
  }

  /** Runs what a button offers, once, and only while it still holds. */
  function act(drawn: number, work: (checkout: CoinbaseCheckout) => void): void {
    const { checkout, actions } = state.get();
    if (!checkout || actions !== drawn) return;
    // Raised before the work begins, so a double press finds a different number.
    state.set(bumped());
    work(checkout);
  }

  // Both callers name the session left behind, but replaceSessionId is passed only when an unended
  // checkout is to be replaced.
  function start(fiatAmount: string, instead: string, replaceSessionId?: string): void {
    request = { requestId: setup.randomUuid(), fiatAmount, instead, replaceSessionId };
    void prepare();
  }

  return {
    get: state.get,
    subscribe: state.subscribe,

    /** Prepares anew for how the account stands now; the result ends it. */
    open(standing: Funding): () => void {
      funding = standing;
      void prepare();
      return () => {
        // Disowns a preparation still under way, so its answer can't bring back a checkout after
        // closing.
        run = null;
        stopFollowing();
        state.set({ ...bumped(), checkout: null });
      };
    },

    retry(drawn: number) {
      const { preparing, actions } = state.get();
      if (preparing || actions !== drawn || retryWaitMs() > 0 || !setup.isAppActive()) return;
      // Only the id changes; the amount and what is being replaced stay as they were.
      if (wantsFreshId) request = { ...request, requestId: setup.randomUuid() };
      wantsFreshId = false;
      void prepare();
    },

    retryWaitMs,
    refresh: () => void follower?.refresh(),

    replace: (drawn: number, amount: string) =>
      act(drawn, ({ session }) => {
        // A sandbox launch starts over through the route: the new id changes the screen's key, and
        // with it the deposit.
        if (launch.checkoutMode !== 'sandbox') {
          start(amount, session.sessionId, session.sessionId);
          return;
        }
        setup.relaunch({
          amount: Number(amount).toFixed(2),
          requestId: setup.randomUuid(),
          checkoutIdentity: identity,
          checkoutMode: 'sandbox',
        });
      }),
    startAfterEnded: (drawn: number) =>
      act(drawn, ({ session, requestAmount }) => start(requestAmount, session.sessionId)),
    continueSaved: (drawn: number) =>
      act(drawn, (checkout) => {
        // Checked again at the press, because a page failure changes the events without raising
        // actions.
        const { continuesSaved } = checkoutStanding(checkout, state.get().events);
        if (continuesSaved) state.set(note({ acceptsSaved: true }));
      }),
    reload: (drawn: number) =>
      act(drawn, () => {
        // Clearing the failure and raising the count go in one change, so the page returns under a
        // new key straight away.
        const loads = state.get().loads + 1;
        state.set({ ...note({ pageFailed: false }), checkoutNotice: null, loads });
      }),

    pageFailed: (checkoutNotice: string) =>
      state.set({ ...note({ pageFailed: true }), checkoutNotice }),
    showNotice: (checkoutNotice: string) => state.set({ checkoutNotice }),

    handleMessage(text: string, from: string) {
      const { checkout, events, checkoutNotice } = state.get();
      // The sender is checked before the text is read at all.
      const news = isCoinbasePaymentUrl(from) ? readPageMessage(text, events) : null;
      if (!checkout || !news) return;
      state.set({
        checkoutNotice: news.notice ?? checkoutNotice,
        ...(news.events ? { ...bumped(), ...note(news.events) } : {}),
      });
      // Asked at once and after the state is set, so this check can verify the error just noted.
      // If one is already under way, the next scheduled check does so.
      void follower?.refresh();
    },
  };
}
