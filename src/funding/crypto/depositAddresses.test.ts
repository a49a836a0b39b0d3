/*
 * Checks how a server answer is turned into networks and coins to offer. Most cases build an
 * answer with chain and answer, send it through aggFundingAddresses and depositNetworks, and
 * compare the keys that remain. Doubtful entries are dropped quietly, while some malformed ones
 * reject the whole answer.
 */
import type { AggDepositAddresses } from '../../server/records/funding';
import { aggFundingAddresses } from './depositAddresses';
import { currencyOptions, defaultAggCurrency, depositNetworks } from './networks';

const EVM = `0x${'a1'.repeat(20)}`;
const SVM = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v';
/**
 * The first token address given is labelled USDC and any later one USDT.
 */
const chain = (chainId: number, name: string, ...tokens: string[]) => ({
  chainId,
  name,
  tokens: tokens.map((address, place) => ({ symbol: place === 0 ? 'USDC' : 'USDT', address })),
});
const answer = (
  supportedChains: AggDepositAddresses['supportedChains'],
  change: Partial<AggDepositAddresses> = {},
): AggDepositAddresses => ({
  ready: true,
  evmAddress: EVM,
  svmAddress: SVM,
  supportedChains,
  ...change,
});
const keysOf = (...chains: AggDepositAddresses['supportedChains']) =>
  depositNetworks(aggFundingAddresses('u1', answer(chains))).map(({ key }) => key);

test('only networks and tokens that can be right are offered', () => {
  expect(
    keysOf(chain(137, 'Polygon', EVM), chain(1, 'Ethereum', EVM), chain(999, 'X', EVM)),
  ).toEqual(['polygon', 'ethereum']);
  // Two entries claim chain 137, so neither is kept, and the BNB entry has a token address of the
  // wrong form.
  expect(
    keysOf(chain(137, 'Polygon', EVM), chain(137, 'Matic', EVM), chain(56, 'BNB', SVM)),
  ).toEqual([]);
  expect(keysOf(chain(1, 'Solana', EVM), chain(8453, 'Base', EVM))).toEqual(['base']);
  // Only the token with the unsuitable address is dropped; the network stays for the other one.
  expect(keysOf(chain(792703809, 'Solana', SVM, EVM))).toEqual(['solana']);
  expect(keysOf(chain(1337, 'Solana', SVM))).toEqual([]);
  expect(keysOf(chain(5, 'solana', SVM), chain(6, 'Solana', SVM))).toEqual([]);
  // Incomplete entries are skipped here, and chain 1 is recognised by its id although it is called
  // 'C'.
  expect(keysOf({ name: 'A' }, { chainId: 146, name: 'B' }, chain(1, 'C', EVM))).toEqual([
    'ethereum',
  ]);
  // The missing token list belongs to chain 1, which is otherwise offered, so the whole answer is
  // refused; chain 146 above was merely skipped for the same gap.
  expect(() => keysOf({ chainId: 1, name: 'Ethereum' })).toThrow('could not be verified');
  expect(() => keysOf({ chainId: 1, tokens: [] }, chain(137, 'Polygon', EVM))).toThrow(
    'could not be verified',
  );
});

// 'l0' can't be a Solana address, as base58 has neither a small l nor a zero.
test.each([
  [{ ready: false }, 'Your receiving addresses are being prepared. Please try again shortly.'],
  [{ svmAddress: 'l0' }, 'Your receiving address could not be verified. Please try again.'],
  [{ evmAddress: null }, 'Your receiving address could not be verified. Please try again.'],
])('%j gives no address', (change, text) => {
  expect(() => aggFundingAddresses('u1', answer([], change))).toThrow(text);
});

test('an older account is offered a converted coin where its address takes none', () => {
  const network = {
    key: 'polygon',
    label: '',
    address: EVM,
    assets: [{ symbol: 'USDC.e', address: EVM }],
  };
  const relay = {
    available: true,
    assets: [{ symbol: 'POL', address: '0x0', decimals: 18, native: true }],
  };
  // USDT is listed but disabled, because the relay names only POL and the network itself takes
  // just USDC.e.
  const options = currencyOptions({ legacy: true, networkKey: 'polygon', network, relay });
  expect(options.map(({ symbol, rail, disabled }) => [symbol, rail, disabled])).toEqual([
    ['USDC.e', 'direct', false],
    ['USDT', 'relay', true],
    ['POL', 'relay', false],
  ]);
  // USDC is matched whatever its case and preferred to USDC.e, yet it doesn't displace a USDT that
  // comes before it.
  expect(defaultAggCurrency([{ symbol: 'USDC.e' }, { symbol: 'usdc' }])).toBe('usdc');
  expect(defaultAggCurrency([{ symbol: 'USDT' }, { symbol: 'USDC' }])).toBe('USDT');
});
