/*
 * Checks which coin, strike and round marketClassOf finds in a market's title, slug and closing
 * time, and when these make it a coin market.
 */
import { marketClassOf } from './marketClass';

/**
 * The extra fields are spread last, so a case can replace the binary kind as well as add a slug.
 */
const classOf = (title: string, more: object = {}) =>
  marketClassOf({ kind: 'binary', title, category: 'Crypto', ...more });

test('what a market is about shows in its words', () => {
  // The slug's start, 1700000100 seconds, lies 900 seconds before the close, which makes a round
  // of 15 minutes.
  const round = { slug: 'btc-updown-15m-1700000100', closesAtMs: 1_700_001_000_000 };
  expect(classOf('Bitcoin Up or Down', round)).toMatchObject({
    coin: 'BTC',
    upOrDown: true,
    coinMarket: true,
    roundLength: '15m',
  });
  // With this close the window matches no known round length, so the length is null.
  expect(classOf('Bitcoin Up or Down', { ...round, closesAtMs: 1 }).roundLength).toBeNull();
  expect(classOf('ETH above $5k?')).toMatchObject({ strike: 5000, coinMarket: true, window: null });
  expect(classOf('Will Solana fork?')).toMatchObject({ coin: 'SOL', coinMarket: false });
  // A strike is parsed for binary markets only, and a coin without one is not enough.
  expect(classOf('ETH above $5k?', { kind: 'multi' }).coinMarket).toBe(false);
  expect(classOf('Stocks up or down?').upOrDown).toBe(false);
});
