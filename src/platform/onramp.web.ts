/*
 * Plays the payment component in the browser: each step that needs a person becomes a dialog whose
 * buttons are the possible outcomes, and the other steps succeed at once. The address given to
 * hasLinkAccount is kept for the module and shapes the later customer id and payment token, so
 * that call comes before authorize and createCryptoPaymentToken.
 */
import { type DialogButton, showDialog } from './dialogs';
import type { Onramp } from './onrampKit';

// Development only: a component played by dialogs stands in while this is set.
export const hasOnrampComponent = (): boolean => localStorage.getItem('murn.dev.onramp') !== null;

const done = async () => ({});
const failure = (code: string, message = code) => ({ error: { code, message } });

/** Each answer gives what the component says of it. */
const ask = <T>(title: string, answers: Record<string, T>, message?: string): Promise<T> =>
  new Promise((resolve) => {
    // The promise settles only through a button, with the value listed under that button's text.
    const buttons = Object.entries(answers).map(
      ([text, answer]): DialogButton => ({ text, onPress: () => resolve(answer) }),
    );
    showDialog({ title, message, buttons });
  });

const closed = failure('Canceled', 'The sheet was closed.');
let email = '';

const onramp: Onramp = {
  start: done,
  /** An address that begins with "new" has no account yet. */
  async hasLinkAccount(asked) {
    email = asked;
    return { hasLinkAccount: !asked.startsWith('new') };
  },
  registerLinkUser: done,
  authorize: () =>
    ask(
      'Connect with Link',
      {
        Allow: { status: 'Consented', customerId: `customer-${email}` },
        Deny: { status: 'Denied' },
      },
      `Murn asks to use the Link account of ${email}.`,
    ),
  attachKycInfo: done,
  presentKycInfoVerification: () =>
    ask('Your identity details', {
      Confirm: { status: 'Confirmed' },
      'Update address': { status: 'UpdateAddress' },
    }),
  verifyIdentity: () => ask('Photo ID and selfie', { Done: {}, Close: closed }),
  registerWalletAddress: done,
  collectCard: () =>
    ask('Choose a card', {
      'Visa 4242': { displayData: { label: 'Link', sublabel: 'Visa Credit •••• 4242' } },
      Close: closed,
    }),
  createCryptoPaymentToken: async () => ({ cryptoPaymentToken: `token-${email}` }),
  async performCheckout(_session, readClientSecret) {
    const ready = await ask('Pay with Visa 4242', {
      Pay: null,
      'Ask for a photo ID': failure('crypto_onramp_missing_document_verification'),
      'Quote expired': failure('charged_with_expired_quote'),
      Close: closed,
    });
    // Pay gives null and goes on to the secret. The code that begins with "crypto" also has the
    // secret read first, and is returned afterwards. An expired quote or a closed sheet returns
    // here, so readClientSecret is never called for them.
    const asksFirst = ready?.error.code.startsWith('crypto');
    if (ready && !asksFirst) return ready;
    try {
      await readClientSecret();
    } catch {
      return failure('Failed', 'There is no client secret.');
    }
    return ready ?? {};
  },
  logOut: done,
  isAuthError: () => false,
};

export const useOnramp = (): Onramp => onramp;
