/*
 * Runs the deposit flow from the Link connection to the payment against a fake server and a fake
 * component, which succeed unless a test changes them. The main rule under test is that a payment
 * which may have been charged keeps its session: the flow goes to 'uncertain' and asks for no new
 * quote. What decides this is whether the component called `readClientSecret`, since that is how
 * the server gets asked for a checkout. `begin` opens a flow, and `atReview` and `resuming` bring
 * it to the steps from which tests pay.
 */
import type { Onramp } from '../../platform/onrampKit';
import { createStripeFlow, type StripeFlowInputs } from './stripeFlow';
import { CONFIGURATION, testSession } from './testSession';

type Checkout = Onramp['performCheckout'];

const DOCUMENT = 'crypto_onramp_missing_document_verification';
const failure = (code: string) => Object.assign(new Error(code), { code });
/** The component gives up before it asks the server for anything. */
const fails =
  (code: string): Checkout =>
  async () => ({ error: failure(code) });
/** The component fails once the server has begun to charge, or was asked to. */
const asksThenFails =
  (code: string, times = 1): Checkout =>
  async (_session, readClientSecret) => {
    // Server errors are swallowed, so that the component's own failure is what the flow gets back.
    // With `times` at 2, the secret is asked for twice within one checkout.
    for (let call = 0; call < times; call++) await readClientSecret().catch(() => undefined);
    return { error: failure(code) };
  };
const pays: Checkout = async (_session, readClientSecret) => {
  await readClientSecret();
  return {};
};

/**
 * Answers both `authorizeFlow` and `getCustomer`. With a verified 'l2' tier, connecting leads past
 * the identity steps, and a quote can be prepared at once.
 */
const VERIFIED = { customerId: 'ann', kycTiers: [{ tier: 'l2', status: 'verified' }] };

function begin(inputs: Partial<StripeFlowInputs> = {}) {
  const api = {
    createFlow: jest.fn(async () => ({ flowId: 'flow', authIntentId: 'intent' }) as unknown),
    authorizeFlow: jest.fn(async () => VERIFIED as unknown),
    getCustomer: jest.fn(async () => VERIFIED as unknown),
    createSession: jest.fn<Promise<unknown>, unknown[]>(async () => testSession()),
    checkout: jest.fn(async () => ({ clientSecret: 'secret' }) as unknown),
  };
  // The ids count up within a flow, so a test can tell a repeated request, with the same id, from
  // a new one such as 'request-2'.
  let ids = 0;
  const onramp = {
    start: async () => ({}),
    hasLinkAccount: async () => ({ hasLinkAccount: true }),
    registerLinkUser: async () => ({}),
    authorize: jest.fn(async () => ({ status: 'Consented', customerId: 'ann' })),
    attachKycInfo: jest.fn(async () => ({})),
    presentKycInfoVerification: async () => ({ status: 'Confirmed' }),
    verifyIdentity: async () => ({}),
    registerWalletAddress: async () => ({}),
    collectCard: async () => ({ displayData: { label: 'Visa' } }),
    createCryptoPaymentToken: async () => ({ cryptoPaymentToken: 'token' }),
    performCheckout: jest.fn(pays),
    logOut: jest.fn(async () => ({})),
    isAuthError: () => false,
  };
  const flow = createStripeFlow(
    {
      userId: 'u1',
      amount: '25.00',
      configuration: CONFIGURATION,
      api,
      initialEmail: 'ann@murn.test',
      ...inputs,
    },
    { onramp, randomUuid: () => `request-${++ids}`, dismissKeyboard: () => undefined },
  );
  const close = flow.open();
  return { flow, api, onramp, close, step: () => flow.get().step };
}

/**
 * Gives pending promises twenty turns to run, which is enough for fakes that answer at once and
 * needs no timers. Tests wait for this after `begin`, so that opening is done before they connect.
 */
const settled = async () => {
  for (let turn = 0; turn < 20; turn++) await null;
};

async function atReview() {
  const all = begin();
  await settled();
  await all.flow.connect();
  await all.flow.prepareQuote();
  expect(all.step()).toBe('review');
  return all;
}

/**
 * A resumed payment may already have been charged, so connecting leads to 'uncertain' without any
 * quote being prepared.
 */
async function resuming() {
  const all = begin({ resumeSession: testSession(), resumeCustomerId: 'ann' });
  await settled();
  await all.flow.connect();
  expect(all.step()).toBe('uncertain');
  return all;
}

it('pays once for two quick taps', async () => {
  const { flow, api, step } = await atReview();
  // The second call starts before the first has finished, so the flow itself must hold it back.
  await Promise.all([flow.pay(), flow.pay()]);
  expect(api.checkout).toHaveBeenCalledTimes(1);
  expect(step()).toBe('complete');
});

describe('a first payment', () => {
  // The last column is the step expected after paying. Only a failure that came before the server
  // was asked leaves the quote open for review.
  it.each([
    ['closed before the server was asked', fails('Canceled'), 'review'],
    ['closed after', asksThenFails('Canceled'), 'uncertain'],
    [
      'an expired quote, says the component after the server began',
      asksThenFails('QUOTE_EXPIRED'),
      'uncertain',
    ],
    ['a declined card', asksThenFails('card_declined'), 'uncertain'],
  ])('%s', async (_case, checkout, step) => {
    const all = await atReview();
    all.onramp.performCheckout.mockImplementation(checkout);
    await all.flow.pay();
    expect(all.step()).toBe(step);
    // Changing the card leads from 'review' back to 'payment'. From 'uncertain' it must do
    // nothing, because another card would mean a second payment.
    all.flow.changeCard();
    expect(all.step()).toBe(step === 'review' ? 'payment' : 'uncertain');
  });

  // A first refusal of the quote is a clear no, so a new quote may follow. Once a secret has been
  // handed out, the same refusal no longer proves that nothing was charged, and a timeout proves
  // nothing either.
  it.each([
    ['refuses the quote', 1, 'QUOTE_CHANGED', 'payment'],
    ['refuses it when asked again', 2, 'QUOTE_CHANGED', 'uncertain'],
    ['can’t be reached', 1, 'REQUEST_TIMEOUT', 'uncertain'],
  ])('the server %s', async (_case, times, code, step) => {
    const all = await atReview();
    all.onramp.performCheckout.mockImplementation(asksThenFails('Failed', times));
    // Queued ahead of the rejection below, so the first call gets a secret and the second is
    // refused.
    if (times === 2) all.api.checkout.mockResolvedValueOnce({ clientSecret: 'secret' });
    all.api.checkout.mockRejectedValueOnce(failure(code));
    await all.flow.pay();
    expect(all.step()).toBe(step);
    if (step !== 'payment') return;
    await all.flow.prepareQuote();
    // Picks the second argument of the second `createSession` call. It must have a new request id
    // and the same amount.
    const [, [, again]] = all.api.createSession.mock.calls as [unknown, [unknown, unknown]];
    expect(again).toMatchObject({ requestId: 'request-2', fiatAmount: '25.00' });
  });
});

it('finishes a payment whose bank check was closed, although the component still waits for it', async () => {
  const { flow, api, onramp, step } = await atReview();
  // Stands for a component still busy with the closed bank check. While it is true a new checkout
  // never settles, and only logging out clears it, so the flow must log out before it tries again
  // or this test hangs.
  let waits = false;
  onramp.logOut.mockImplementation(async () => {
    waits = false;
    return {};
  });
  onramp.performCheckout.mockImplementation(async (...asked) => {
    if (waits) return new Promise(() => undefined);
    // True for the first checkout alone, when the server has not been called yet. That one is
    // canceled after asking the server; the later one pays.
    waits = api.checkout.mock.calls.length === 0;
    return waits ? asksThenFails('Canceled')(...asked) : pays(...asked);
  });
  await flow.pay();
  expect(step()).toBe('uncertain');
  // The denied authorization sends the second attempt back to 'email'. Connecting again must bring
  // back the same payment and not a new one.
  onramp.authorize.mockResolvedValueOnce({ status: 'Denied', customerId: '' });
  await flow.pay();
  expect(step()).toBe('email');
  await flow.connect();
  expect(step()).toBe('uncertain');
  await flow.pay();
  expect(step()).toBe('complete');
  // One session from start to finish shows that the retry paid for the original quote.
  expect(api.createSession).toHaveBeenCalledTimes(1);
});

// Whatever the component says of a payment that may have been charged, no new quote is asked for.
describe.each([
  'QUOTE_EXPIRED',
  'QUOTE_CHANGED',
  'charged_with_expired_quote',
  'Canceled',
  'FLOW_EXPIRED',
])('%s before the server is asked', (code) => {
  it('while an earlier payment is resumed', async () => {
    const { flow, onramp, step } = await resuming();
    // Fails once only, after which the default `pays` takes over and the second attempt can
    // complete.
    onramp.performCheckout.mockImplementationOnce(fails(code));
    await flow.pay();
    expect(flow.get()).toMatchObject({ step: 'uncertain', session: { sessionId: 'session' } });
    await flow.pay();
    expect(step()).toBe('complete');
  });

  it('after a checkout was held for a photo ID', async () => {
    const { flow, api, onramp, step } = await atReview();
    onramp.performCheckout.mockImplementationOnce(asksThenFails(DOCUMENT));
    await flow.pay();
    expect(flow.get()).toMatchObject({
      step: 'identity',
      errorText: 'Stripe needs a photo ID check before this deposit.',
    });
    await flow.verifyIdentity();
    // The flow returns to 'uncertain' and not to 'review', since the server was already asked for
    // this checkout before the photo ID was demanded.
    expect(step()).toBe('uncertain');

    onramp.performCheckout.mockImplementationOnce(fails(code));
    await flow.pay();
    expect(flow.get()).toMatchObject({ step: 'uncertain', session: { sessionId: 'session' } });
    await flow.pay();
    expect(step()).toBe('complete');
    expect(api.createSession).toHaveBeenCalledTimes(1);
  });
});

it('keeps a held checkout through a new Link connection, and for its own account only', async () => {
  const { flow, api, onramp, step } = await atReview();
  onramp.performCheckout.mockImplementationOnce(asksThenFails(DOCUMENT));
  await flow.pay();
  // The connection expires while the customer is read after the ID check, which leads back to
  // 'email' with the payment still held.
  api.getCustomer.mockRejectedValueOnce(failure('FLOW_EXPIRED'));
  await flow.verifyIdentity();
  expect(step()).toBe('email');

  // Component and server both name 'bob', so they agree with each other and the only mismatch is
  // with the account that holds the payment.
  onramp.authorize.mockResolvedValueOnce({ status: 'Consented', customerId: 'bob' });
  api.authorizeFlow.mockResolvedValueOnce({ ...VERIFIED, customerId: 'bob' });
  await flow.connect();
  expect(flow.get()).toMatchObject({
    step: 'email',
    errorText: 'Reconnect the Link account used for this deposit.',
  });
  // The fakes answer 'ann' again here, and the held checkout comes back.
  await flow.connect();
  expect(step()).toBe('uncertain');
});

it.each(['createFlow', 'authorizeFlow'] as const)(
  'says so when %s names no account',
  async (call) => {
    const { flow, api } = begin();
    await settled();
    // An empty reply is a successful call without the ids the flow needs, and must be treated as a
    // failed connection.
    api[call].mockResolvedValueOnce({});
    await flow.connect();
    expect(flow.get()).toMatchObject({
      step: 'email',
      errorText: 'Unable to verify your Link account. Please reconnect.',
    });
  },
);

it('asks again for the same session when the answer was lost', async () => {
  const { flow, api, step } = begin();
  await settled();
  await flow.connect();
  api.createSession.mockRejectedValueOnce(failure('REQUEST_TIMEOUT'));
  await flow.prepareQuote();
  expect(step()).toBe('payment');
  await flow.prepareQuote();
  const [first, second] = api.createSession.mock.calls;
  // Equal arguments include the request id. The lost answer may have left a session behind, so the
  // retry must be the same request, unlike after a refused quote.
  expect(second).toEqual(first);
});

it('sends nothing more once it is closed, and forgets what was typed', async () => {
  const { flow, api, onramp, close } = await atReview();
  flow.editKyc({ ssn: '123456789' });
  // Keeps the component's callback, so that the test can use it after closing, as a slow component
  // might.
  let ask = async () => '';
  onramp.performCheckout.mockImplementation((_session, readClientSecret) => {
    ask = readClientSecret;
    return new Promise(() => undefined);
  });
  // Not awaited, because this checkout never settles.
  void flow.pay();
  close();
  // The flow itself must turn the late request down, before any call reaches the server.
  await expect(ask()).rejects.toThrow('Canceled');
  expect(api.checkout).not.toHaveBeenCalled();
  expect(onramp.logOut).toHaveBeenCalled();
  expect(flow.get().kycForm.ssn).toBe('');
});

it('clears the identity form once the provider has it', async () => {
  const { flow, api, onramp, step } = begin();
  await settled();
  // Without tiers the flow still gets as far as paying. The demand for a document then opens the
  // identity form for additional details, and not the photo step that follows with a verified
  // 'l2'.
  api.authorizeFlow.mockResolvedValueOnce({ customerId: 'ann', kycStatus: 'verified' });
  await flow.connect();
  onramp.performCheckout.mockImplementationOnce(asksThenFails(DOCUMENT));
  await flow.prepareQuote();
  await flow.pay();
  expect(flow.get()).toMatchObject({ step: 'kyc', supplementOnly: true });
  flow.editKyc({ ssn: '123456789', birthDate: '1990-01-02' });
  await flow.submitKyc();
  // Only the two supplementary details are sent. '1990-01-02' becomes day 2, month 1 and year
  // 1990, with months counted from one.
  expect(onramp.attachKycInfo).toHaveBeenCalledWith({
    idNumber: '123456789',
    dateOfBirth: { day: 2, month: 1, year: 1990 },
  });
  expect(flow.get().kycForm.ssn).toBe('');
  // The checkout had already been asked for, so the new details lead back to that payment.
  expect(step()).toBe('uncertain');
});

// A rejected 'l1', or a rejection without tiers, leads to the details form with a reason, and a
// rejected 'l2' to the photo ID. An identity that is merely unverified gets the form with no
// error.
it.each([
  [{ kycTiers: [{ tier: 'l1', status: 'rejected' }] }, 'kyc', /verify these details/],
  [{ kycStatus: 'rejected' }, 'kyc', /verify these details/],
  [{ kycTiers: [{ tier: 'l2', status: 'rejected' }] }, 'identity', /verify your photo ID/],
  [{ kycStatus: 'unverified' }, 'kyc', null],
])('tells of an identity that was rejected: %j', async (standing, step, text) => {
  const { flow, api } = begin();
  await settled();
  api.authorizeFlow.mockResolvedValueOnce({ customerId: 'ann', ...standing });
  await flow.connect();
  // With a null `text` the error must be exactly null; otherwise it has to match the pattern.
  expect(flow.get()).toMatchObject({ step, errorText: text && expect.stringMatching(text) });
});
