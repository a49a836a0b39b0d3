/*
 * Holds the state of a card deposit and runs its checkout, with device and server functions
 * injected through CardSetup. Two sorts of provider part ways in openCardCheckout: those selling
 * USDC open wallet funding with an address, while Stripe and Apple Pay move on to a route of their
 * own. Both must pass the funding gate first. A token object marks the running checkout, and after
 * each wait the code asks isLive before acting, so a cancelled attempt cannot open or report
 * anything.
 */
import { isRecord } from '../../lib/record';
import { createState } from '../../lib/state';
import { normalizeDecimalInput } from '../../money/decimalInput';
import {
  CHECKOUT_NOT_OPENED,
  FUNDING_CANCELLED,
  type WalletFunding,
} from '../../platform/walletFundingKit';
import type { getMe } from '../../server/endpoints/accounts';
import type {
  getCoinbaseOnrampConfig,
  getStripeOnrampConfig,
} from '../../server/endpoints/funding';
import { type DepositAddresses, isEvmAddress } from '../crypto/depositAddresses';
import type { FundingAuthority } from '../fundingAuthority';
import { walletNotReady } from '../usdcWallet';
import {
  APPLE_PAY_GONE,
  type CardOffers,
  type CardProviderId,
  isCardAmount,
  NO_OFFERS,
  providerName,
  readCoinbaseOffer,
  readStripeOffer,
  STRIPE_GONE,
  sellsUsdc,
} from './cardProviders';

export type CardSetup = {
  getMe: typeof getMe;
  getStripeOnrampConfig: typeof getStripeOnrampConfig;
  getCoinbaseOnrampConfig: typeof getCoinbaseOnrampConfig;
  randomUuid: () => string;
  hasOnrampComponent: () => boolean;
  /** Only iPhones take Apple Pay. */
  takesApplePay: () => boolean;
  dismissKeyboard: () => void;
};

type CardState = {
  provider: CardProviderId;
  amount: string;
  offers: CardOffers;
  opening: boolean;
  error: string | null;
  /** The checkout was left in a way that may mean a payment. */
  finished: boolean;
};

/** What the checkout needs of the screen around it. */
export type CardDesk = {
  identity: string | null;
  /**
   * captureFunding yields a check that is called again later; requireFunding is awaited just
   * before money can be requested.
   */
  gate: Pick<FundingAuthority, 'captureFunding' | 'requireFunding'>;
  funding: WalletFunding;
  readAddresses: () => Promise<DepositAddresses>;
  openRoute: (pathname: string, params: Record<string, string>) => void;
};

const POLYGON = 137;
/**
 * Spread into an update to clear the outcome of the previous attempt.
 */
const QUIET = { error: null, finished: false };

export function createCardDeposit(amount: string, setup: CardSetup) {
  const state = createState<CardState>({
    ...QUIET,
    provider: 'coinbase',
    amount,
    offers: NO_OFFERS,
    opening: false,
  });
  // Identity of the running checkout, or null when none runs. A fresh object for each attempt lets
  // an old one see that it has been replaced, which a boolean could not show.
  let checkout: object | null = null;

  // Stripe and Apple Pay depend on offers read from the server, so both are unavailable until
  // those arrive.
  function providerAvailable(provider: CardProviderId, funding: WalletFunding): boolean {
    const { stripe, coinbase } = state.get().offers;
    if (sellsUsdc(provider)) return funding.offers(provider);
    if (provider === 'applepay') return setup.takesApplePay() && coinbase !== null;
    return stripe?.enabled === true && setup.hasOnrampComponent();
  }

  const finish = () => state.set({ ...QUIET, finished: true });

  // Dropping the token makes isLive false for the running attempt. Work already awaited is not
  // stopped; its result is ignored.
  function cancelCheckout(): void {
    checkout = null;
    state.set({ opening: false });
  }

  // Never rejects for a failed checkout: the message lands in state.error. An invalid amount, a
  // failed gate check or a second call during a running checkout returns silently.
  async function openCardCheckout(desk: CardDesk): Promise<void> {
    const { provider, amount: typed, offers } = state.get();
    const { gate, funding } = desk;
    const check = gate.captureFunding();
    if (!check() || checkout || !isCardAmount(typed, provider, offers)) return;
    // USDC sellers skip this test because buyUsdc makes it after the address has been found.
    if (!sellsUsdc(provider) && !providerAvailable(provider, funding)) {
      state.set({ error: provider === 'stripe' ? STRIPE_GONE : APPLE_PAY_GONE });
      return;
    }
    const own = {};
    checkout = own;
    const isLive = () => checkout === own && check();
    state.set({ ...QUIET, opening: true });
    setup.dismissKeyboard();
    try {
      if (sellsUsdc(provider)) await buyUsdc(provider, typed, desk, isLive);
      else if ((await gate.requireFunding()) && isLive()) {
        // Gives the route a fixed form: "50" and "50." both become "50.00".
        const dollars = Number(typed).toFixed(2);
        if (provider === 'stripe') desk.openRoute('/stripe-deposit', { amount: dollars });
        else {
          desk.openRoute('/coinbase-deposit', {
            amount: dollars,
            requestId: setup.randomUuid(),
            checkoutIdentity: desk.identity ?? '',
            checkoutMode: offers.coinbase?.testMode ? 'sandbox' : 'live',
          });
        }
      }
    } catch (error) {
      // Closing the provider's window is a choice and not a failure, so it leaves no message.
      const closed = isRecord(error) && error.code === FUNDING_CANCELLED;
      if (isLive() && !closed) {
        state.set({
          error: error instanceof Error ? error.message : CHECKOUT_NOT_OPENED,
        });
      }
    } finally {
      // Clears opening after success, failure or early return alike. The comparison protects a
      // newer checkout from being ended by an older one that finishes late.
      if (checkout === own) cancelCheckout();
    }
  }

  async function buyUsdc(
    provider: 'moonpay' | 'coinbase',
    typed: string,
    { gate, funding, readAddresses }: CardDesk,
    isLive: () => boolean,
  ): Promise<void> {
    // The address must be a valid EVM one, and its Polygon entry must list USDC; otherwise the
    // purchase is refused before the provider opens.
    const { evm } = await readAddresses();
    if (!isLive()) return;
    const polygon = evm?.chains.find(({ chainId }) => chainId === POLYGON);
    const takesUsdc = polygon?.assets.some(({ symbol }) => symbol === 'USDC');
    if (!evm || !isEvmAddress(evm.address) || !takesUsdc) {
      throw walletNotReady();
    }
    if (!funding.offers(provider)) {
      throw new Error(
        `${providerName(provider)} deposits are currently unavailable. Please try another provider.`,
      );
    }
    if (!(await gate.requireFunding()) || !isLive()) return;
    // Number drops trailing zeros, so "50.00" is sent as "50" and "12.50" as "12.5".
    const request = { address: evm.address, amount: String(Number(typed)), provider };
    await funding.open(request, isLive);
    // Reaching this point means the provider's flow ended without an error, not that a deposit has
    // arrived.
    if (isLive()) finish();
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    providerAvailable,
    openCardCheckout,
    cancelCheckout,
    finish,

    /** Asks both providers what they offer now; `onUser` hears whose offers they are. */
    readOffers(onUser: (userId: string) => void): () => void {
      // Belongs to this one reading. The returned cleanup turns it off, so late answers for a
      // former owner cannot overwrite newer offers.
      let isLive = true;
      const add = (found: Partial<CardOffers>) => {
        if (isLive) state.set({ offers: { ...state.get().offers, ...found } });
      };
      const read = async () => {
        const { userId } = await setup.getMe();
        if (!isLive) return;
        onUser(userId);
        // Each config is stored as soon as it arrives, and one failing leaves the other usable.
        // The failed one stays null.
        await Promise.allSettled([
          setup
            .getStripeOnrampConfig(userId)
            .then((sent) => add({ stripe: readStripeOffer(sent) })),
          setup
            .getCoinbaseOnrampConfig(userId)
            .then((sent) => add({ coinbase: readCoinbaseOffer(sent) })),
        ]);
      };
      state.set({ offers: NO_OFFERS });
      // A failed getMe is swallowed as well, so settled becomes true in every case that was not
      // cleaned up, and the page stops saying it is checking.
      read()
        .catch(() => undefined)
        .then(() => add({ settled: true }));
      return () => {
        isLive = false;
      };
    },

    chooseProvider(provider: CardProviderId) {
      // Ignored while a checkout opens, so the provider on screen stays the one being opened.
      if (!state.get().opening) state.set({ ...QUIET, provider });
    },
    editAmount(text: string) {
      if (!state.get().opening) state.set({ ...QUIET, amount: normalizeDecimalInput(text.trim()) });
    },
  };
}
