import { fieldsOf } from '../../lib/record';
import { knownStripeFailure, stripeFailureCode, stripeFailureMessage } from './stripeFailures';
import {
  EMPTY_KYC_FORM,
  type StripeCustomer,
  type StripeKycForm,
  stripeKycSupplementOnly,
} from './stripeIdentity';
import type { StripeDepositSession } from './stripeQuote';

export type StripeStep =
  | 'initializing'
  | 'email'
  | 'register'
  | 'kyc'
  | 'address'
  | 'identity'
  | 'pending'
  | 'payment'
  | 'review'
  | 'uncertain'
  | 'complete';

export type StripeFlowState = {
  step: StripeStep;
  busy: boolean;
  errorText: string | null;
  email: string;
  phone: string;
  fullName: string;
  kycForm: StripeKycForm;
  /** The identity form asks for birth date and Social Security number alone. */
  supplementOnly: boolean;
  customer: StripeCustomer | null;
  cardDisplay: { label: string; sublabel?: string } | null;
  session: StripeDepositSession | null;
  flowId: string | null;
  documentRequired: boolean;
  /** The card, as the server is to charge it; a repeated request must name it the same way. */
  preparedPayment: { paymentToken: string; requestId: string } | null;
  /** The checkout under way, or the one whose result is open, may have charged the card. */
  chargePossible: boolean;
  /** Some checkout was begun and never came to an end: no new quote may be asked for. */
  priorAttempt: boolean;
  /** A checkout that waits for identity checks. */
  heldCheckout: { session: StripeDepositSession; customerId: string } | null;
  /** The server's own refusal of the first and only call of this checkout. */
  refusal: unknown;
  /** Every checkout so far was refused before a card could be charged. */
  refused: boolean;
};

export const freshFlow = (email: string, resumes: boolean): StripeFlowState => ({
  step: 'initializing',
  busy: false,
  errorText: null,
  email,
  phone: '',
  fullName: '',
  kycForm: EMPTY_KYC_FORM,
  supplementOnly: false,
  customer: null,
  cardDisplay: null,
  session: null,
  flowId: null,
  documentRequired: false,
  preparedPayment: null,
  chargePossible: false,
  priorAttempt: resumes,
  heldCheckout: null,
  refusal: null,
  refused: false,
});

const MORE_IDENTITY = 'crypto_onramp_missing_identity_verification';
const IDENTITY = [MORE_IDENTITY, 'crypto_onramp_missing_minimum_identity_verification'];
const REFUSED_UNCHARGED = ['QUOTE_CHANGED', 'QUOTE_EXPIRED'];
const QUOTE_OVER = [...REFUSED_UNCHARGED, 'charged_with_expired_quote'];
export const LINK_OVER = ['FLOW_EXPIRED', 'FLOW_NOT_FOUND'];

/** Where a failure leads. Whatever may have charged the card is confirmed, and never repeated. */
export function afterFailure(
  state: StripeFlowState,
  failure: unknown,
  isAuthError: (failure: unknown) => boolean,
): Partial<StripeFlowState> {
  const { session, customer, heldCheckout, chargePossible, priorAttempt, refusal } = state;
  const code = stripeFailureCode(failure) ?? '';
  const errorText = stripeFailureMessage(failure);
  const wantsDocument = code.includes('missing_document_verification');

  const check = identityCheck(state, code, wantsDocument);
  if (check && session && customer && (chargePossible || heldCheckout)) {
    const { customerId } = customer;
    const held = { heldCheckout: { session, customerId }, priorAttempt: true };
    return { ...check, ...held, chargePossible: false, errorText };
  }
  const isUncharged = !priorAttempt && failure === refusal && REFUSED_UNCHARGED.includes(code);
  if (chargePossible && !isUncharged) {
    // No new quote can be had here, so there is no use in a text that asks for one.
    const reason = QUOTE_OVER.includes(code) ? null : knownStripeFailure(failure);
    const isRefused = reason !== null && failure === refusal && isRefusal(failure);
    const refused = isRefused && (state.refused || !priorAttempt);
    return { priorAttempt: true, refused, step: 'uncertain', errorText: reason };
  }
  if (code === 'Canceled') return {};

  const noQuote = { session: null, preparedPayment: null };
  if (check) return { ...check, ...noQuote, errorText };
  if (QUOTE_OVER.includes(code) && !priorAttempt) {
    return { ...noQuote, chargePossible: false, step: 'payment', errorText };
  }
  if (LINK_OVER.includes(code) || isAuthError(failure)) {
    const noLink = { flowId: null, customer: null, cardDisplay: null };
    return { ...noQuote, ...noLink, step: 'email', errorText };
  }
  return { errorText };
}

/** Of any other failure the server can't tell what became of the request either. */
function isRefusal(failure: unknown): boolean {
  const { status } = fieldsOf(failure);
  return typeof status === 'number' && status >= 400 && status < 500;
}

function identityCheck(
  { customer, documentRequired }: StripeFlowState,
  code: string,
  wantsDocument: boolean,
): Pick<StripeFlowState, 'step' | 'supplementOnly' | 'documentRequired'> | null {
  if (!wantsDocument && !code.includes('missing_kyc') && !IDENTITY.includes(code)) return null;
  const supplementOnly =
    (wantsDocument || code === MORE_IDENTITY) && stripeKycSupplementOnly(customer);
  return {
    supplementOnly,
    documentRequired: documentRequired || wantsDocument,
    step: wantsDocument && !supplementOnly ? 'identity' : 'kyc',
  };
}
