/*
 * Carries one card deposit through sign-in, identity checks, card choice and quote to payment, as
 * state that a screen can read and subscribe to. Opening marks the flow active and starts the
 * component; later actions go through run, which lets one work at a time and turns a thrown
 * failure into new state with afterFailure. Signing in and rereading the customer both end in
 * applyCustomer, which picks the next step. prepareQuote stores a checked session, and pay hands
 * it to the component. A session that may have charged the card is kept and tried again, even
 * across a new sign-in.
 */
import { id, orElse, record } from '../../lib/reader';
import { createState } from '../../lib/state';
import { displayPrice } from '../../money/format';
import type { Onramp, OnrampResult } from '../../platform/onrampKit';
import type { stripeDepositApi } from '../../server/endpoints/funding';
import { STRIPE_URL_SCHEME } from '../../session/linkRules';
import { colors } from '../../ui/theme';
import { STRIPE_SWITCHED_OFF, stripeFailureCode } from './stripeFailures';
import { afterFailure, freshFlow, LINK_OVER, type StripeFlowState } from './stripeFlowState';
import {
  EMPTY_KYC_FORM,
  readingLink,
  readStripeCustomer,
  type StripeCustomer,
  type StripeKycForm,
  stripeAddress,
  stripeKycInfo,
  stripeKycSupplementOnly,
  stripeL1Info,
  stripeRejection,
  stripeVerificationStep,
} from './stripeIdentity';
import {
  isStripeKey,
  type StripeDepositConfiguration,
  type StripeDepositSession,
  stripeLimits,
  validateStripeQuote,
  validStripeAmount,
} from './stripeQuote';

export type StripeFlowInputs = {
  userId: string;
  /** Dollars. */
  amount: string;
  configuration: StripeDepositConfiguration;
  api: typeof stripeDepositApi;
  initialEmail?: string;
  /** An earlier checkout that the server still holds open: it is finished, never replaced. */
  resumeSession?: StripeDepositSession;
  /**
   * Required along with resumeSession: initialize refuses a session without it, and applyCustomer
   * compares it with the account that signs in.
   */
  resumeCustomerId?: string;
};

type Device = { onramp: Onramp; randomUuid: () => string; dismissKeyboard: () => void };

/**
 * A reply that can't be read fails with the text about the Link account, not with a general one.
 */
const readLinkFlow = readingLink(record({ flowId: id, authIntentId: id }));
const readSecret = record({ clientSecret: orElse(id, null) });

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
/**
 * A plus and 8 to 15 digits, the first not zero. Spaces or dashes between the digits fail.
 */
const PHONE = /^\+[1-9]\d{7,14}$/;
/** The component's own failures: those of its server come with a code of theirs. */
const BROKEN_OFF = ['Canceled', 'Failed'];

export type StripeFlow = ReturnType<typeof createStripeFlow>;

/** One card deposit, from the Link sign-in to the payment. */
export function createStripeFlow(inputs: StripeFlowInputs, device: Device) {
  const { userId, amount, configuration, api, resumeSession, resumeCustomerId } = inputs;
  const { onramp, randomUuid, dismissKeyboard } = device;
  const state = createState(freshFlow(inputs.initialEmail ?? '', Boolean(resumeSession)));
  // True from open until leave. run starts nothing without it, and requireActive checks it again
  // after a wait.
  let active = false;
  // Held from the start of an action to its end, so that a second tap does nothing and the fields
  // can't be edited meanwhile.
  let inFlight = false;
  /**
   * The component takes a checkout whose bank check was closed, or failed, for one still under way:
   * it never answers the next, unless it is started anew.
   */
  let isSpent = false;

  // Called after an await, because the deposit may have been left in the meantime. The throw ends
  // the action, and run then writes no failure to the state.
  function requireActive(): void {
    if (!active) throw Object.assign(new Error('Canceled'), { code: 'Canceled' });
  }

  // The component reports failure in its result; this turns it into a throw, so callers can take
  // fields from a result that has no error. Leaving is checked first and wins over the component's
  // own error.
  async function check<T>(answer: Promise<OnrampResult<T>>): Promise<OnrampResult<T>> {
    const result = await answer;
    requireActive();
    if (result.error) throw result.error;
    return result;
  }

  // Its promise doesn't reject for a failed action: the failure becomes state instead. busy is
  // lowered after the failure's state is set, so the screen isn't released before it shows where
  // the failure led.
  async function run(action: () => Promise<void>): Promise<void> {
    if (inFlight || !active) return;
    inFlight = true;
    state.set({ busy: true, errorText: null });
    dismissKeyboard();
    try {
      await action();
    } catch (failure) {
      if (active) state.set(afterFailure(state.get(), failure, onramp.isAuthError));
    } finally {
      inFlight = false;
      if (active) state.set({ busy: false });
    }
  }

  async function initialize(): Promise<void> {
    const { testMode, publishableKey } = configuration;
    // Amount, key and resumed session are checked before the component starts, so a bad one fails
    // with the step still at 'initializing'.
    if (!validStripeAmount(amount, testMode)) {
      const { least, most } = stripeLimits(testMode);
      const range = `${displayPrice(least, 0)} to ${displayPrice(most, 0)}`;
      throw new Error(`Enter an amount from ${range}${testMode ? ' for a test deposit' : ''}.`);
    }
    if (!isStripeKey(publishableKey, testMode)) throw new Error(STRIPE_SWITCHED_OFF);
    if (resumeSession) {
      // The resumed session must match this deposit's amount, wallet, network and mode exactly, as
      // a fresh quote must.
      validateStripeQuote(resumeSession, amount, configuration);
      if (!resumeCustomerId) {
        throw new Error('Unable to recover the original Link account for this deposit.');
      }
    }
    await check(
      onramp.start({
        publishableKey,
        urlScheme: STRIPE_URL_SCHEME,
        merchantDisplayName: 'Murn',
        colors: {
          primary: colors.primary,
          contentOnPrimary: '#ffffff',
          borderSelected: '#635bff',
        },
      }),
    );
    state.set({ step: 'email' });
  }

  // An address with a Link account goes straight to consent; another one first needs the
  // registration form.
  async function connect(): Promise<void> {
    const email = state.get().email.trim();
    if (!EMAIL.test(email)) throw new Error('Enter a valid email address.');
    const { hasLinkAccount } = await check(onramp.hasLinkAccount(email));
    if (hasLinkAccount) await authorizeEmail();
    else state.set({ step: 'register' });
  }

  // The country sent is the United States, whatever country code the phone has. A new account then
  // takes the same path through consent as an existing one.
  async function register(): Promise<void> {
    const { email, phone, fullName } = state.get();
    if (!PHONE.test(phone.trim())) {
      throw new Error('Enter your phone number with its country code, such as +14155551234.');
    }
    if (!fullName.trim()) throw new Error('Enter your full legal name.');
    await check(
      onramp.registerLinkUser({
        email: email.trim(),
        phone: phone.trim(),
        country: 'US',
        fullName: fullName.trim(),
      }),
    );
    await authorizeEmail();
  }

  // The server opens a flow, the component asks for consent to it, and the server then confirms
  // which customer consented. startAnew also uses this, with the email still in the state.
  async function authorizeEmail(): Promise<void> {
    const email = state.get().email.trim();
    const { flowId, authIntentId } = readLinkFlow(await api.createFlow(userId, email));
    requireActive();
    const { status, customerId } = await check(onramp.authorize(authIntentId));
    // Refusing consent is no failure: the flow goes back to the email step and returns normally.
    // Only 'Denied' gets a text; any other status goes back without one.
    if (status !== 'Consented' || !customerId) {
      const isDenied = status === 'Denied';
      const errorText = isDenied ? 'Connect your Link account to continue with Stripe.' : null;
      state.set({ step: 'email', errorText });
      return;
    }
    // Stored before the customer is read, because refreshCustomer and prepareQuote name the flow
    // by it.
    state.set({ flowId });
    const customer = readStripeCustomer(await api.authorizeFlow(userId, flowId, customerId));
    requireActive();
    // The component and the server must name the same customer, or the identity and payment steps
    // could concern different accounts.
    if (customer.customerId !== customerId) {
      throw new Error('Unable to verify your Link account. Please reconnect.');
    }
    applyCustomer(customer);
  }

  // Chooses the next step in one of three ways: for a held checkout, for a resumed one, or for a
  // new deposit. A customer already in the state can't be swapped for another.
  function applyCustomer(customer: StripeCustomer): void {
    requireActive();
    const { customer: known, heldCheckout, documentRequired } = state.get();
    const { customerId } = customer;
    if (known && known.customerId !== customerId) {
      throw new Error('Your Link account changed. Close this deposit and reconnect.');
    }
    const step = stripeVerificationStep(customer, documentRequired);
    const supplementOnly = stripeKycSupplementOnly(customer);
    const errorText = stripeRejection(customer, step);
    // Comes before the resumed case, because a resumed checkout that was stopped for identity
    // checks is held too and has to pass them first.
    if (heldCheckout) {
      const { session } = heldCheckout;
      if (heldCheckout.customerId !== customerId) {
        throw new Error('Reconnect the Link account used for this deposit.');
      }
      validateStripeQuote(session, amount, configuration);
      // A held checkout already has its quote, so a customer who is fully verified goes to
      // 'uncertain' to finish it, not to 'payment' to ask for a new one.
      const next = step === 'payment' ? 'uncertain' : step;
      state.set({ customer, session, supplementOnly, step: next, errorText });
    } else if (resumeSession) {
      if (resumeCustomerId !== customerId) {
        throw new Error('Reconnect the Link account used for your previous deposit.');
      }
      validateStripeQuote(resumeSession, amount, configuration);
      const session = resumeSession;
      // Verification is passed over here: the earlier checkout may have charged already, so its
      // outcome comes first. If paying then asks for identity, afterFailure holds the checkout and
      // the branch above takes over.
      state.set({ customer, session, chargePossible: true, step: 'uncertain' });
    } else {
      state.set({ customer, supplementOnly, step, errorText });
    }
  }

  async function refreshCustomer(): Promise<void> {
    const { flowId } = state.get();
    if (!flowId) throw new Error('Connect your Link account first.');
    applyCustomer(readStripeCustomer(await api.getCustomer(userId, flowId)));
  }

  const clearForm = () => state.set({ kycForm: EMPTY_KYC_FORM });

  // Details that don't pass the form's checks throw before anything is sent, so what was typed
  // stays. Once accepted they are cleared before the reread, and a failed reread doesn't leave the
  // Social Security number in the state.
  async function submitKyc(): Promise<void> {
    const { kycForm, supplementOnly } = state.get();
    const identity = supplementOnly ? stripeL1Info(kycForm) : stripeKycInfo(kycForm);
    await check(onramp.attachKycInfo(identity));
    clearForm();
    await refreshCustomer();
  }

  async function updateAddress(): Promise<void> {
    const address = stripeAddress(state.get().kycForm);
    const { status } = await check(onramp.presentKycInfoVerification(address));
    // Without confirmation the typed address and the step stay as they are.
    if (status !== 'Confirmed') return;
    clearForm();
    await refreshCustomer();
  }

  async function verifyIdentity(): Promise<void> {
    await check(onramp.verifyIdentity());
    await refreshCustomer();
  }

  // Shows the details without a new address. A wish to change it leads to the address step, where
  // updateAddress presents them again with the typed one.
  async function reviewIdentity(): Promise<void> {
    const { status } = await check(onramp.presentKycInfoVerification(null));
    if (status === 'UpdateAddress') state.set({ step: 'address' });
    else await refreshCustomer();
  }

  async function prepareCard() {
    const { destinationAddress, network } = configuration;
    await check(onramp.registerWalletAddress(destinationAddress, network));
    const { displayData } = await check(onramp.collectCard());
    if (!displayData) throw new Error('Choose a card to continue.');
    state.set({ cardDisplay: displayData });
    const { cryptoPaymentToken } = await check(onramp.createCryptoPaymentToken());
    if (!cryptoPaymentToken) {
      throw new Error('Unable to prepare your card. Please choose it again.');
    }
    // The request id is made once per card token and stored with it, so that a retry after a lost
    // reply sends the same pair.
    const preparedPayment = { paymentToken: cryptoPaymentToken, requestId: randomUuid() };
    state.set({ preparedPayment });
    return preparedPayment;
  }

  async function prepareQuote(): Promise<void> {
    const { flowId, customer, preparedPayment } = state.get();
    if (!flowId || !customer) throw new Error('Connect your Link account first.');
    // After a failed createSession the stored card is used again, unless afterFailure dropped it;
    // then the card is asked for anew.
    const payment = preparedPayment ?? (await prepareCard());
    // '12.5' becomes '12.50'. initialize has already refused more than two decimals, so nothing is
    // rounded off.
    const fiatAmount = Number(amount).toFixed(2);
    const session = await api.createSession(userId, { flowId, ...payment, fiatAmount });
    requireActive();
    validateStripeQuote(session, amount, configuration);
    state.set({ session, step: 'review' });
  }

  /** Does what closing this deposit and opening it again would do. */
  async function startAnew(): Promise<void> {
    const { session, customer } = state.get();
    // Taken before signing out, so that applyCustomer can insist on the same account and put the
    // same session back.
    const heldCheckout = session && customer && { session, customerId: customer.customerId };
    // With chargePossible lowered, a failure while reconnecting can lead back to the email step.
    // heldCheckout remembers the possible charge, and pay raises the flag again.
    state.set({ heldCheckout, chargePossible: false, step: 'initializing' });
    isSpent = false;
    await onramp.logOut().catch(() => undefined);
    await initialize();
    // initialize ends at the email step; going on at once with the known email spares the user
    // from entering it again.
    await authorizeEmail();
  }

  async function pay(): Promise<void> {
    if (isSpent) {
      await startAnew();
      // Only 'uncertain' means that the held session is back and its customer verified. Refused
      // consent gives 'email' and an open check gives a step such as 'kyc', and paying waits.
      if (state.get().step !== 'uncertain') return;
    }
    // Read after startAnew, which replaces the session and the held checkout in the state.
    const { session, priorAttempt, heldCheckout } = state.get();
    if (!session) throw new Error('Request a quote before paying.');
    validateStripeQuote(session, amount, configuration);
    // An earlier attempt may have charged already, whatever becomes of this one.
    if (priorAttempt || heldCheckout) state.set({ chargePossible: true });
    const { sessionId, onrampSessionId } = session;
    // Keeps the thrown objects themselves: afterFailure compares the failure with refusal by
    // identity, which an error rewrapped by the component would not pass.
    const failures: unknown[] = [];
    let calls = 0;
    async function readClientSecret(): Promise<string> {
      try {
        requireActive();
        calls++;
        // Set before the request leaves, because a request whose reply is lost may still have
        // charged the card.
        state.set({ chargePossible: true, refusal: null });
        const { clientSecret } = readSecret(await api.checkout(userId, sessionId));
        requireActive();
        if (!clientSecret) throw new Error('Stripe did not return a checkout result.');
        return clientSecret;
      } catch (failure) {
        failures.push(failure);
        // Only a first call can be recorded as refused. If the component calls twice and both
        // fail, the second call has reset refusal to null, and the outcome stays uncertain.
        if (calls === 1) state.set({ refusal: failure });
        throw failure;
      }
    }
    const result = await onramp
      .performCheckout(onrampSessionId, readClientSecret)
      .catch((error: unknown): OnrampResult => ({ error }));
    requireActive();
    // The callback's own failure goes before the component's result, as it says more exactly what
    // went wrong.
    const failure = failures[0] ?? result.error;
    if (failure) {
      const code = stripeFailureCode(failure) ?? '';
      const isOver = [...BROKEN_OFF, ...LINK_OVER].includes(code) || onramp.isAuthError(failure);
      // A bank check closed after the secret was requested gives 'Canceled' with chargePossible
      // true, so the next pay starts anew. Closed before that, with no earlier attempt, it leaves
      // this false and pay runs directly.
      isSpent = isOver && state.get().chargePossible;
      throw failure;
    }
    state.set({
      chargePossible: false,
      priorAttempt: false,
      heldCheckout: null,
      kycForm: EMPTY_KYC_FORM,
      preparedPayment: null,
      step: 'complete',
    });
  }

  // Lowers active first, so an action still waiting stops at its next check, and then drops the
  // card token and the typed identity.
  function leave(): void {
    active = false;
    state.set({ preparedPayment: null, kycForm: EMPTY_KYC_FORM });
  }

  // Refused during an action, as connect checks the email and authorizeEmail reads it again later:
  // both must see the same one.
  const edit = (change: Partial<Pick<StripeFlowState, 'email' | 'phone' | 'fullName'>>) => {
    if (!inFlight) state.set(change);
  };

  return {
    get: state.get,
    subscribe: state.subscribe,
    edit,
    editKyc(change: Partial<StripeKycForm>) {
      if (!inFlight) state.set({ kycForm: { ...state.get().kycForm, ...change } });
    },

    // Actions call one another by the plain functions, not by these: run would return at once
    // while another action holds inFlight.
    initialize: () => run(initialize),
    connect: () => run(connect),
    register: () => run(register),
    submitKyc: () => run(submitKyc),
    updateAddress: () => run(updateAddress),
    verifyIdentity: () => run(verifyIdentity),
    refreshCustomer: () => run(refreshCustomer),
    reviewIdentity: () => run(reviewIdentity),
    prepareQuote: () => run(prepareQuote),
    pay: () => run(pay),

    useAnotherEmail() {
      if (!inFlight) state.set({ step: 'email' });
    },
    changeCard() {
      const { chargePossible } = state.get();
      // Once a charge is possible, the session must stay for its outcome to be confirmed.
      if (inFlight || chargePossible) return;
      state.set({ session: null, preparedPayment: null, step: 'payment' });
    },

    /** Begins when it is first shown; the result stops it. */
    open(): () => void {
      // Must come before run, which does nothing while the flow is inactive.
      active = true;
      void run(initialize);
      return () => {
        leave();
        onramp.logOut().catch(() => undefined);
      };
    },
    /** Nothing that still runs is drawn, or sends anything more. */
    leave,
  };
}
