/*
 * Tests the rules behind a card deposit that need no component or server: counting money, matching
 * a quote with what was asked for, shaping the identity form, choosing the verification step and
 * wording failures. Most cases are tables in which a row changes a valid base, so a failing row
 * points to the rule it breaks.
 */
import { ApiError } from '../../server/apiError';
import { stripeFailureMessage } from './stripeFailures';
import {
  EMPTY_KYC_FORM,
  readStripeCustomer,
  stripeKycInfo,
  stripeL1Info,
  stripeVerificationStep,
} from './stripeIdentity';
import { decimalUnits, validateStripeQuote, validStripeAmount } from './stripeQuote';
import { CONFIGURATION, testSession } from './testSession';

it('counts money exactly, and only within the limits', () => {
  // A leading zero passes, while a bare point, a third decimal, an exponent and thirteen whole
  // digits give null instead of a rounded or cut number.
  const counted = ['12.5', '012', '1.', '.5', '1.234', '1e3', '1'.repeat(13)].map((text) =>
    decimalUnits(text, 2),
  );
  expect(counted).toEqual([1250n, 1200n, null, null, null, null, null]);
  // The same amounts run against both limits: 5 to 10,000 dollars live and 5 to 100 in test mode,
  // with both ends included and a cent beyond them refused.
  const passes = (testMode: boolean) =>
    ['4.99', '5', '100.00', '100.01', '10000.00', '10000.01'].map((amount) =>
      validStripeAmount(amount, testMode),
    );
  expect(passes(false)).toEqual([false, true, true, true, true, false]);
  expect(passes(true)).toEqual([false, true, true, false, false, false]);
});

// The first argument of testSession changes the quote, the second the session around it. 'another
// amount' moves source and total together, so that the comparison with the asked amount is tested
// too, not just the sum.
it.each([
  ['as asked for', testSession(), true],
  ['the wallet in capitals', testSession({}, { destinationAddress: `0x${'AB'.repeat(20)}` }), true],
  ['another wallet', testSession({}, { destinationAddress: `0x${'ac'.repeat(20)}` }), false],
  ['another network', testSession({}, { network: 'base' }), false],
  ['a test session', testSession({}, { testMode: true }), false],
  ['a cent too much in all', testSession({ sourceTotalAmount: '26.04' }), false],
  ['another amount', testSession({ sourceAmount: '25.01', sourceTotalAmount: '26.04' }), false],
  ['nothing arrives', testSession({ destinationAmount: '0.00' }), false],
  ['no session', null, false],
])('judges a quote: %s', (_case, session, passes) => {
  // The amount is '25' without decimals; it is compared as 2500 cents, so the way it is written
  // doesn't matter.
  const check = () => validateStripeQuote(session, '25', CONFIGURATION);
  if (passes) expect(check).not.toThrow();
  else expect(check).toThrow('Stripe returned an unexpected quote.');
});

/**
 * Valid but untidy: spaces around the name, mixed separators in the number, a real leap day and a
 * state in small letters.
 */
const FORM = {
  ...EMPTY_KYC_FORM,
  firstName: ' Ann ',
  lastName: 'Lee',
  birthDate: '2000-02-29',
  ssn: '123-45 6789',
  line1: '1 Main St',
  city: 'Austin',
  state: 'tx',
  postalCode: '78701-1234',
};

// The empty line2 of the base form must be missing from the address; an empty text there would
// fail the comparison.
it('hands over an identity the way the component takes it', () => {
  expect(stripeKycInfo(FORM)).toEqual({
    firstName: 'Ann',
    lastName: 'Lee',
    idNumber: '123456789',
    dateOfBirth: { day: 29, month: 2, year: 2000 },
    address: {
      line1: '1 Main St',
      city: 'Austin',
      state: 'TX',
      postalCode: '78701-1234',
      country: 'US',
    },
  });
});

// Rows with two faults fix the order of the checks: the name is reported before the birth date,
// and the Social Security number before the address.
it.each([
  [{ firstName: '', birthDate: '' }, 'Enter your legal first and last name.'],
  [{ birthDate: '2001-2-3' }, 'Enter your birth date as YYYY-MM-DD.'],
  [{ birthDate: '2001-02-29' }, 'Enter a valid birth date.'],
  [{ birthDate: '1899-12-31' }, 'Enter a valid birth date.'],
  [{ ssn: '12345678', state: 'ny' }, 'Enter your nine-digit Social Security number.'],
  [{ state: 'ny' }, 'Stripe card deposits are not available in New York.'],
  [{ postalCode: '7870' }, 'Enter your street address, city, two-letter state, and ZIP code.'],
])('asks again for %j', (change, text) => {
  expect(() => stripeKycInfo({ ...FORM, ...change })).toThrow(text);
});

it('takes no birth date of today or later', () => {
  // Months count from 0 here, so this is 29 February, the form's own birth date. At that instant
  // it is refused, and a millisecond later it passes.
  const midnight = Date.UTC(2000, 1, 29);
  expect(() => stripeL1Info(FORM, midnight)).toThrow('Enter a valid birth date.');
  expect(stripeL1Info(FORM, midnight + 1).dateOfBirth.year).toBe(2000);
});

const tiers = (...all: [tier: string, status: string][]) => ({
  kycTiers: all.map(([tier, status]) => ({ tier, status })),
});
/**
 * With both fields provided there is nothing left to supplement, so a demand for a document goes
 * on to the photo ID.
 */
const GIVEN = { providedFields: ['dob', 'id_number'] };

// The first row shows that a rejected higher tier outweighs a verified lower one. The last three
// differ only in what was provided and in the photo ID status, and so end at 'kyc', 'pending' and
// 'identity'.
it.each([
  [tiers(['l2', 'rejected'], ['l0', 'verified']), false, 'identity'],
  [tiers(['l1', 'rejected']), false, 'kyc'],
  [tiers(['l0', 'pending']), false, 'pending'],
  [{ kycStatus: 'in_progress' }, false, 'pending'],
  [{}, false, 'kyc'],
  [{ kycStatus: 'verified' }, false, 'payment'],
  [tiers(['l2', 'verified']), true, 'payment'],
  [tiers(['l0', 'verified']), true, 'kyc'],
  [{ ...tiers(['l0', 'verified']), ...GIVEN, idDocStatus: 'processing' }, true, 'pending'],
  [{ ...tiers(['l0', 'verified']), ...GIVEN }, true, 'identity'],
])('sends %j (photo ID needed: %s) to %s', (customer, documentRequired, step) => {
  // Goes through the reader, so that fields a row leaves out get their fallbacks as in a server's
  // reply.
  const read = readStripeCustomer({ customerId: 'c', ...customer });
  expect(stripeVerificationStep(read, documentRequired)).toBe(step);
});

// A Stripe code inside a server error decides the text. 'constructor' is a name that plain objects
// inherit, and it must not pass for a known code, so the failure's own userMessage is expected.
it.each([
  [
    new ApiError(409, 'FAILED', 'x', { stripeCode: 'transaction_limit_reached' }),
    'This deposit exceeds your Stripe transaction limit.',
  ],
  [{ code: 'constructor', userMessage: 'Try later.', message: 'x' }, 'Try later.'],
  ['a text', 'Unable to continue with Stripe. Please try again.'],
])('words a failure', (failure, text) => {
  expect(stripeFailureMessage(failure)).toBe(text);
});
