/*
 * Reads what the server knows of a Link customer, decides which identity check comes next, and
 * turns the typed form into what the component takes. A customer read here goes to
 * stripeVerificationStep for the step and to stripeRejection for the text beside it; both judge by
 * the same highest decided tier. The form functions trim and check the input and throw the first
 * problem as a sentence for the user. No state is kept between calls.
 */
import { id, list, nullable, orElse, type Read, type Reader, record, text } from '../../lib/reader';
import type { OnrampAddress, OnrampIdentity } from '../../platform/onrampKit';
import { failingAs } from '../../server/calls';

/** The user reads why a Link account couldn't be understood. */
export const readingLink = <T>(read: Reader<T>): Reader<T> =>
  failingAs('INVALID_REPLY', 'Unable to verify your Link account. Please reconnect.', read);

/**
 * Only the customer id is indispensable. The other fields have fallbacks, so a customer with
 * nothing but an id is readable and is sent to 'kyc'.
 */
const readCustomer = record({
  customerId: id,
  kycTiers: orElse(list(record({ tier: text, status: text })), []),
  kycStatus: orElse(nullable(text), null),
  idDocStatus: orElse(nullable(text), null),
  providedFields: orElse(list(text), []),
});
export type StripeCustomer = Read<typeof readCustomer>;
export const readStripeCustomer = readingLink(readCustomer);

/** As it is typed. It holds a Social Security number: it lives on the screen, and nowhere else. */
export type StripeKycForm = {
  firstName: string;
  lastName: string;
  birthDate: string;
  ssn: string;
  line1: string;
  line2?: string;
  city: string;
  state: string;
  postalCode: string;
};

/**
 * One object shared by every reset, so an edit has to copy it, as editKyc does, and not write into
 * it.
 */
export const EMPTY_KYC_FORM: StripeKycForm = {
  firstName: '',
  lastName: '',
  birthDate: '',
  ssn: '',
  line1: '',
  line2: '',
  city: '',
  state: '',
  postalCode: '',
};

export type StripeVerificationStep = 'pending' | 'kyc' | 'identity' | 'payment';

const FIRST_YEAR = 1900;
/**
 * Highest first: decidedTier takes the first match, so this order is the ranking.
 */
const TIERS = ['l2', 'l1', 'l0'];
/**
 * A tier with any other status counts as undecided and is passed over.
 */
const DECISIVE = ['pending', 'rejected', 'verified'];
/**
 * Applies to the overall and the photo ID status; tiers are judged by DECISIVE instead.
 */
const UNDER_REVIEW = ['pending', 'processing', 'in_progress', 'submitted'];

const includes = (known: readonly string[], status: string | null | undefined) =>
  typeof status === 'string' && known.includes(status);

/**
 * A blank second line is left out, not sent as empty text. The state is put in capitals first, so
 * 'ny' is caught by the New York check as well.
 */
export function stripeAddress(form: StripeKycForm): OnrampAddress {
  const line1 = form.line1.trim();
  const line2 = form.line2?.trim();
  const city = form.city.trim();
  const state = form.state.trim().toUpperCase();
  const postalCode = form.postalCode.trim();
  if (!line1 || !city || !/^[A-Z]{2}$/.test(state) || !/^\d{5}(?:-\d{4})?$/.test(postalCode)) {
    throw new Error('Enter your street address, city, two-letter state, and ZIP code.');
  }
  if (state === 'NY') throw new Error('Stripe card deposits are not available in New York.');
  return { line1, ...(line2 ? { line2 } : {}), city, state, postalCode, country: 'US' };
}

/** Only what a customer with an older, simpler check still has to add. */
export function stripeL1Info(
  form: StripeKycForm,
  now = Date.now(),
): Pick<OnrampIdentity, 'idNumber' | 'dateOfBirth'> {
  const birth = /^(\d{4})-(\d{2})-(\d{2})$/.exec(form.birthDate.trim());
  if (!birth) throw new Error('Enter your birth date as YYYY-MM-DD.');
  const [year = 0, month = 0, day = 0] = birth.slice(1).map(Number);
  const date = new Date(Date.UTC(year, month - 1, day));
  // Date.UTC rolls an impossible day over: 2001-02-29 becomes 1 March, whose month no longer
  // matches, and is refused.
  const isReal = date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
  // The birth date counts from midnight UTC and must lie before now; the very same instant is
  // refused.
  if (!isReal || year < FIRST_YEAR || date.getTime() >= now) {
    throw new Error('Enter a valid birth date.');
  }
  const idNumber = form.ssn.replace(/[- ]/g, '');
  if (!/^\d{9}$/.test(idNumber)) {
    throw new Error('Enter your nine-digit Social Security number.');
  }
  return { idNumber, dateOfBirth: { day, month, year } };
}

/**
 * Checks the name, then birth date, Social Security number and address, so a form with several
 * faults shows them one at a time.
 */
export function stripeKycInfo(form: StripeKycForm, now = Date.now()): OnrampIdentity {
  const firstName = form.firstName.trim();
  const lastName = form.lastName.trim();
  if (!firstName || !lastName) throw new Error('Enter your legal first and last name.');
  return { firstName, lastName, ...stripeL1Info(form, now), address: stripeAddress(form) };
}

/** Whether birth date and Social Security number are all that is missing. */
export function stripeKycSupplementOnly(customer?: Partial<StripeCustomer> | null): boolean {
  if (!customer) return false;
  const { kycStatus } = customer;
  const kycTiers = customer.kycTiers ?? [];
  const provided = customer.providedFields ?? [];
  // A decided 'l1' tier means the added details were already judged or are being judged, so they
  // aren't asked for alone.
  if (kycTiers.some(({ tier, status }) => tier === 'l1' && includes(DECISIVE, status)))
    return false;
  // Where tiers are listed, only a verified 'l0' counts and the overall status is ignored; it
  // speaks only when there are none.
  const hasBase =
    kycTiers.length > 0
      ? kycTiers.some(({ tier, status }) => tier === 'l0' && status === 'verified')
      : kycStatus === 'verified';
  // One of the two is not enough: with just 'dob' provided, the supplement is still asked for.
  return hasBase && !['dob', 'id_number'].every((field) => provided.includes(field));
}

/**
 * With 'l2' rejected and 'l0' verified this gives the rejected 'l2'. Without a decided tier it
 * gives undefined, and callers turn to the overall status.
 */
const decidedTier = ({ kycTiers = [] }: Partial<StripeCustomer>) =>
  TIERS.flatMap((name) =>
    kycTiers.filter(({ tier, status }) => tier === name && includes(DECISIVE, status)),
  )[0];

/** What to say when a step asks again for what the provider has just turned down. */
export function stripeRejection(
  customer: StripeCustomer,
  step: StripeVerificationStep,
): string | null {
  const status = decidedTier(customer)?.status ?? customer.kycStatus;
  if (step === 'kyc' && status === 'rejected') {
    return 'Stripe could not verify these details. Check them and enter them again.';
  }
  if (step === 'identity' && [status, customer.idDocStatus].includes('rejected')) {
    return 'Stripe could not verify your photo ID. Please try again.';
  }
  return null;
}

export function stripeVerificationStep(
  customer: Partial<StripeCustomer>,
  documentRequired = false,
): StripeVerificationStep {
  const { kycStatus, idDocStatus } = customer;
  const decided = decidedTier(customer);
  if (decided?.status === 'pending') return 'pending';
  // A rejected 'l2' is answered with a new photo ID, a lower tier with the form.
  if (decided?.status === 'rejected') return decided.tier === 'l2' ? 'identity' : 'kyc';
  if (!decided && kycStatus !== 'verified') {
    return includes(UNDER_REVIEW, kycStatus) ? 'pending' : 'kyc';
  }
  // A decided 'l2' can only be verified at this point, and that meets a demand for a document just
  // as a verified photo ID does.
  if (!documentRequired || decided?.tier === 'l2' || idDocStatus === 'verified') return 'payment';
  // Missing birth date and Social Security number are collected before the photo ID is asked for.
  if (stripeKycSupplementOnly(customer)) return 'kyc';
  return includes(UNDER_REVIEW, idDocStatus) ? 'pending' : 'identity';
}
