import { amountFontSize } from '../ui/amountFontSize';
import { amountAtomic, amountError } from './form';
import {
  aggNetworks,
  LEGACY_WITHDRAW_NETWORKS,
  networkOnChain,
  ownAddress,
  validAddress,
} from './networks';

const MALFORMED = 'Enter a positive decimal amount with at most 2 decimal places.';
const TOO_MUCH = 'That is more than your available balance.';
const RANGE = 'Withdraw between $1 and $1,000.';

test.each<['agg' | 'legacy', string, number | null, string | null]>([
  ['agg', '', 50, null],
  ['agg', '0', 50, MALFORMED],
  ['agg', '.', 50, MALFORMED],
  // A pasted 1,000, whose comma has become a point.
  ['agg', '1.000', 50, MALFORMED],
  ['agg', '12.34', 50, null],
  ['agg', '5.', 50, null],
  ['agg', '51', 50, TOO_MUCH],
  // Nobody is held to a figure that may be old.
  ['agg', '51', null, null],
  ['agg', '0.5', 50, 'Withdraw at least $1.'],
  ['agg', '1000.01', 5000, null],
  ['legacy', '0.5', 50, RANGE],
  ['legacy', '1000.01', 5000, RANGE],
])('%s: "%s" with %s available', (source, amountText, spendable, error) => {
  expect(amountError({ source, amountText, maxPick: null }, spendable)).toBe(error);
});

test.each(['agg', 'legacy'] as const)('%s: Max is exact to the last digit', (source) => {
  const maxPick = { shown: '12.345678', atomic: '12345678' };
  const form = { source, amountText: '12.345678', maxPick };
  expect(amountAtomic(form)).toBe('12345678');
  expect(amountError(form, 12.345678)).toBeNull();
  expect(amountError({ ...form, amountText: '12.34567' }, 50)).toBe(MALFORMED);
});

test('only networks and tokens that money can leave by are offered', () => {
  const usdc = { symbol: 'USDC', address: '0x1' };
  const chain = { chainId: 137, name: 'Polygon', withdrawalSupported: true, tokens: [usdc] };
  const answer = {
    ready: true,
    evmAddress: null,
    svmAddress: null,
    supportedChains: [
      { ...chain, tokens: [usdc, { symbol: 'DAI', address: '0x2' }] },
      { ...chain, chainId: 10, withdrawalSupported: undefined },
      { ...chain, chainId: 1, tokens: [{ symbol: 'USDT', address: '0x3' }, usdc] },
    ],
  };
  const networks = aggNetworks(answer);
  expect(networks.map(({ key }) => key)).toEqual(['137:USDC', '1:USDT', '1:USDC']);
  expect(networkOnChain(networks, '137', 'USDT')?.key).toBe('137:USDC');
  expect(networkOnChain(networks, '1', 'USDT')?.key).toBe('1:USDT');
  expect(aggNetworks({ ...answer, ready: false })).toEqual([]);
});

test('an address fits its network, and is known as one’s own in any letter case', () => {
  const [base, , solana] = LEGACY_WITHDRAW_NETWORKS;
  const evm = `0x${'aB'.repeat(20)}`;
  const wallet = '4'.repeat(40);
  expect(validAddress(base ?? null, ` ${evm} `)).toBe(true);
  expect(validAddress(base ?? null, wallet)).toBe(false);
  expect(validAddress(solana ?? null, wallet)).toBe(true);
  expect(validAddress(null, evm)).toBe(false);
  expect(ownAddress([evm], evm.toLowerCase())).toBe(true);
  expect(ownAddress(['SoLana'], 'solana')).toBe(false);
});

test('a long amount shrinks to its row', () => {
  expect(amountFontSize(360, 10)).toBe(49);
  expect(amountFontSize(360, 1)).toBe(72);
});
