/*
 * Asks whether a coin will end a week or a month above some price, as single questions and as
 * ladders of several prices. The strike comes from the term and a factor, not from the present
 * moment, so slug and id hold still while the term runs. Chance and winner are both read from
 * coinUsd, which keeps the price shown and the result in step.
 */
import { dated, HOUR, type Term, termsOf } from './calendar';
import { COINS, type Coin, coinUsd, usualMove } from './coins';
import { conditionIdOf } from './ids';
import { ladderListing } from './questions';
import type { Listing, Market } from './types';
import { normalBelow } from './walk';

const TINT = '#f8d3a8';

/** Questions on where a coin ends, priced from the coin itself. */
export function strikesAt(now: number): Listing[] {
  const single = (coin: Coin, factor: number) =>
    termsOf('week', now).map((term) => ({
      market: above(coin, strikeFor(coin, term, factor), term),
      inLists: term.newest,
    }));
  // The rungs do not exclude each other: a coin that ends above the highest strike is above the
  // lower ones too.
  const ladder = (coin: Coin, factors: number[]) =>
    termsOf('month', now).map((term) => ({
      ...ladderListing({
        slug: `${COINS[coin].slug}-price-${new Date(term.endsAtMs).toISOString().slice(0, 10)}`,
        title: dated(`${COINS[coin].name} price on {date}?`, term.endsAtMs),
        exclusive: false,
        rungs: factors.map((factor) => above(coin, strikeFor(coin, term, factor), term)),
      }),
      inLists: term.newest,
    }));
  return [
    ...single('BTC', 1.01),
    ...single('ETH', 0.99),
    ...single('SOL', 1.03),
    ...single('DOGE', 1),
    ...ladder('BTC', [0.85, 0.95, 1.05, 1.15, 1.3]),
    ...ladder('ETH', [0.8, 1, 1.2, 1.4]),
  ];
}

/** A round figure near the price some days before the end, so that the question stays open. */
function strikeFor(coin: Coin, { endsAtMs, opensAtMs }: Term, factor: number): number {
  // Three quarters of the way through the term, which for seven days is 42 hours before the end.
  const seenAt = endsAtMs - (endsAtMs - opensAtMs) / 4;
  const usd = coinUsd(coin, seenAt) * factor;
  // The step is a twentieth of the leading power of ten: 64,321 has a step of 500 and becomes
  // 64,500, and 0.1234 has 0.005 and becomes 0.125. toPrecision then removes the stray digits of
  // floating point, which would otherwise show up in slug and question.
  const step = 10 ** Math.floor(Math.log10(usd)) / 20;
  return Number((Math.round(usd / step) * step).toPrecision(4));
}

function above(coin: Coin, strike: number, term: Term): Market {
  const { name, slug: coinSlug } = COINS[coin];
  const price = `$${strike.toLocaleString('en-US', { maximumFractionDigits: 4 })}`;
  const day = new Date(term.endsAtMs).toISOString().slice(0, 10);
  const slug = `${coinSlug}-above-${String(strike).replace('.', 'pt')}-on-${day}`;
  return {
    conditionId: conditionIdOf(slug),
    slug,
    question: dated(`Will ${name} be above ${price} on {date}?`, term.endsAtMs),
    names: ['Yes', 'No'],
    lineName: `Above ${price}`,
    category: 'Crypto',
    tags: ['Crypto', name],
    art: { emoji: coin === 'DOGE' ? '🐕' : coin, tint: TINT },
    kind: 'binary',
    opensAtMs: term.opensAtMs,
    closesAtMs: term.endsAtMs,
    settlesAtMs: term.endsAtMs + HOUR / 4,
    chanceAt: (atMs) => {
      const distance = Math.log(coinUsd(coin, atMs) / strike);
      return normalBelow(distance / usualMove(coin, term.endsAtMs - atMs));
    },
    // A price equal to the strike is not above it and gives No, unlike a round, where equal prices
    // give Up.
    winner: () => (coinUsd(coin, term.endsAtMs) > strike ? 0 : 1),
    turnoverUsd: coin === 'BTC' ? 2_400_000 : 780_000,
    venues: coin === 'DOGE' ? ['polymarket'] : ['polymarket', 'kalshi', 'limitless'],
    source: 'Binance',
    rules: `This market resolves to “Yes” if the Binance price of ${name} is above ${price} at 11:59 PM UTC on ${dated('{date}, {year}', term.endsAtMs)}, and to “No” otherwise.`,
  };
}
