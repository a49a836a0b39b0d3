/*
 * Describes the four card providers and decides, without any state, what each accepts and what is
 * said about it. Server replies pass through the two readers into CardOffers, which the other
 * functions take as an argument. The amount check, the quick amounts and the hints all draw on
 * cardLimits, so a limit changed there reaches all three. The hints for Apple Pay are the
 * exception, as they print the offer's own strings.
 */
import { flag, orElse, type Read, record, text } from '../../lib/reader';
import { displayPrice, groupedNumber } from '../../money/format';
import { stripeLimits } from '../stripe/stripeQuote';

const NAMES = {
  applepay: 'Apple Pay',
  moonpay: 'MoonPay',
  stripe: 'Stripe',
  coinbase: 'Coinbase',
} as const;

export type CardProviderId = keyof typeof NAMES;

export const providerName = (id: CardProviderId): string => NAMES[id];

/** A provider without a letter has a logo. */
export const CARD_PROVIDERS: readonly {
  id: CardProviderId;
  name: string;
  mark?: string;
  color?: string;
}[] = [
  { id: 'applepay', name: NAMES.applepay },
  { id: 'moonpay', name: NAMES.moonpay, mark: 'M', color: '#6f3ff5' },
  { id: 'stripe', name: NAMES.stripe, mark: 'S', color: '#635bff' },
  { id: 'coinbase', name: NAMES.coinbase, mark: 'C', color: '#0052ff' },
];

/**
 * Disabled is the fallback, so Stripe has to be switched on explicitly by the reply.
 */
export const readStripeOffer = record({
  enabled: orElse(flag, false),
  testMode: orElse(flag, false),
});
export type StripeOffer = Read<typeof readStripeOffer>;
/**
 * Amounts stay as text so that the hint can print them with their decimals; cardLimits converts
 * them to numbers.
 */
export const readCoinbaseOffer = record({
  testMode: orElse(flag, false),
  minAmount: orElse(text, '5.00'),
  maxAmount: orElse(text, '500.00'),
});
export type CoinbaseOffer = Read<typeof readCoinbaseOffer>;

export type CardOffers = {
  stripe: StripeOffer | null;
  coinbase: CoinbaseOffer | null;
  /** Both have been read, or won't be. */
  settled: boolean;
};

/**
 * The starting point of each reading: null means no answer so far, and with settled true it means
 * that none came.
 */
export const NO_OFFERS: CardOffers = { stripe: null, coinbase: null, settled: false };

const QUICK_AMOUNTS = [50, 100, 500];
/**
 * In USDC, applied to MoonPay and Coinbase whatever the server offers.
 */
const USDC_LIMITS = { least: 5, most: 10_000 };

/** MoonPay and Coinbase sell an amount of USDC; the others take an amount of dollars. */
export const sellsUsdc = (provider: CardProviderId): provider is 'moonpay' | 'coinbase' =>
  provider === 'moonpay' || provider === 'coinbase';

/**
 * Gives limits even before an offer has been read, so an amount can be judged at any time.
 */
function cardLimits(
  provider: CardProviderId,
  { stripe, coinbase }: CardOffers,
): { least: number; most: number } {
  if (provider === 'applepay') {
    // A missing offer gives NaN, which falls through to the default, as does text that is not a
    // number. An offer of "10.00" to "250.00" gives 10 and 250. Zero counts as absent too.
    return {
      least: Number(coinbase?.minAmount) || 5,
      most: Number(coinbase?.maxAmount) || 500,
    };
  }
  return provider === 'stripe' ? stripeLimits(stripe?.testMode === true) : USDC_LIMITS;
}

/**
 * Both limits are inclusive. With 5 to 500, "5", "5." and "500.00" pass, while "4.99" and "500.01"
 * fail.
 */
export function isCardAmount(
  amount: string,
  provider: CardProviderId,
  offers: CardOffers,
): boolean {
  const { least, most } = cardLimits(provider, offers);
  const value = Number(amount);
  // The pattern rejects what Number alone would accept, such as an empty string, "1e2" or " 50",
  // and more than two decimals.
  return /^\d+(?:\.\d{0,2})?$/.test(amount) && value >= least && value <= most;
}

/**
 * Only the upper limit filters: with a maximum of 250 the result is 50 and 100.
 */
export const quickAmounts = (provider: CardProviderId, offers: CardOffers): number[] =>
  QUICK_AMOUNTS.filter((amount) => amount <= cardLimits(provider, offers).most);

/**
 * The server's offers matter only to Stripe and Apple Pay, so the checking text is kept from
 * MoonPay and Coinbase, which go straight to unavailable.
 */
export function providerDetail(
  provider: CardProviderId,
  available: boolean,
  { settled }: CardOffers,
): string {
  if (available) {
    return provider === 'applepay' ? 'Powered by Coinbase · USDC' : 'Card checkout · USDC';
  }
  if (!sellsUsdc(provider) && !settled) return 'Checking availability…';
  return provider === 'applepay' ? 'Available on iPhone' : 'Currently unavailable';
}

/** What is worth knowing before going on to the provider. */
export function providerHints(
  provider: CardProviderId,
  available: boolean,
  offers: CardOffers,
): string[] {
  const { stripe, coinbase, settled } = offers;
  // Held back until the offers have settled, so that a provider still being checked is not called
  // unavailable. The USDC sellers below look at available alone.
  const gone = !available && settled;
  const { least, most } = cardLimits(provider, offers);
  if (provider === 'applepay') {
    return [
      'Apple Pay deposits are available to US users with an eligible debit card. Coinbase handles verification securely in the app.',
      `$${coinbase?.minAmount ?? '5.00'}–$${coinbase?.maxAmount ?? '500.00'} USD including fees · USDC sent to your Murn wallet on Polygon.`,
      ...(coinbase?.testMode ? ['Test mode · No real money or crypto will move.'] : []),
      ...(gone ? ['Apple Pay deposits are available on iPhone.'] : []),
    ];
  }
  if (provider === 'stripe') {
    const range = `${displayPrice(least, 0)}–${displayPrice(most, 0)} USD`;
    return [
      'Choose how much USD to spend. Review Stripe’s USDC quote and fees before you pay.',
      stripe?.testMode
        ? `Sandbox · ${range} · Test USDC on Base.`
        : `${range} · USDC sent to your Murn wallet on Polygon.`,
      ...(gone ? [STRIPE_GONE] : []),
    ];
  }
  const name = providerName(provider);
  return [
    `Choose how much USDC to buy. Review your final USD payment, including fees, with ${name}.`,
    `${groupedNumber(least)}–${groupedNumber(most)} USDC · Sent to your Murn wallet on Polygon.`,
    ...(available ? [] : [`${name} is currently unavailable. You can choose another provider.`]),
  ];
}

export const STRIPE_GONE = 'Stripe deposits are currently unavailable. Choose MoonPay or Coinbase.';
export const APPLE_PAY_GONE =
  'Apple Pay deposits are currently unavailable. Please choose another method.';
