/*
 * Pins down the rules the withdrawal form applies to amounts, networks and destination addresses.
 * Most cases are tables: a row holds an input and the exact text or value expected, with null
 * standing for no objection. The functions under test get all they need as arguments, so no
 * screen, server or clock is involved. Amounts come first, then the networks built from a server
 * answer, then addresses, and last the font size of an amount.
 */
import { amountFontSize } from '../ui/amountFontSize';
import { destinationError } from './destination';
import { amountError, typedAmount } from './form';
import {
  aggNetworks,
  LEGACY_TOKEN_ADDRESSES,
  LEGACY_WITHDRAW_NETWORKS,
  networkOnChain,
  ownAddress,
  validAddress,
} from './networks';

/**
 * These texts are written out again instead of imported, so a new wording in amountError fails
 * here until both are changed.
 */
const MALFORMED = 'Enter a positive decimal amount with at most 6 decimal places.';
const TOO_MUCH = 'That is more than your available balance.';
const RANGE = 'Withdraw between $1 and $1,000.';

// The last column follows the order of the checks in amountError. '12.345678' has six decimals and
// passes, a seventh is malformed. 1000.01 passes for agg with 5000 available, because the upper
// limit of $1,000 holds for legacy alone.
test.each<['agg' | 'legacy', string, number | null, string | null]>([
  ['agg', '', 50, null],
  ['agg', '0', 50, MALFORMED],
  ['agg', '.', 50, MALFORMED],
  ['agg', '12.345678', 50, null],
  ['agg', '12.3456789', 50, MALFORMED],
  ['agg', '5.', 50, null],
  ['agg', '51', 50, TOO_MUCH],
  // Nobody is held to a figure that may be old.
  ['agg', '51', null, null],
  ['agg', '0.5', 50, 'Withdraw at least $1.'],
  ['agg', '1000.01', 5000, null],
  ['legacy', '0.5', 50, RANGE],
  ['legacy', '1000.01', 5000, RANGE],
])('%s: "%s" with %s available', (source, amountText, spendable, error) => {
  // With maxPick null the amount is read from the text, not taken from a stored Max figure.
  expect(amountError({ source, amountText, maxPick: null }, spendable)).toBe(error);
});

// A comma parts thousands only where groups of exactly three digits follow it. '12,345678' has six
// digits after it, so it becomes a decimal point, and '1,000' becomes a thousand.
test.each([
  ['1,5', '1.5'],
  [' 0,125 ', '0.125'],
  ['12,345678', '12.345678'],
  ['1,000', '1000'],
  ['1,234,567.89', '1234567.89'],
  // Neither one nor the other: refused as it stands.
  ['1,00,0', '1.00.0'],
])('"%s" is taken as %s', (typed, taken) => {
  expect(typedAmount(typed)).toBe(taken);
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
  // Polygon loses DAI, chain 10 drops out because its support is undefined, and chain 1 keeps both
  // tokens in the order of the answer.
  const networks = aggNetworks(answer);
  expect(networks.map(({ key }) => key)).toEqual(['137:USDC', '1:USDT', '1:USDC']);
  // Polygon has no USDT on offer, so its USDC stands in: the chain counts for more than the token.
  expect(networkOnChain(networks, '137', 'USDT')?.key).toBe('137:USDC');
  expect(networkOnChain(networks, '1', 'USDT')?.key).toBe('1:USDT');
  // An answer that isn't ready offers nothing, even though it lists chains.
  expect(aggNetworks({ ...answer, ready: false })).toEqual([]);
});

test('an address fits its network, and is known as one’s own in any letter case', () => {
  // Picked by position: the list has to keep Base first and Solana third.
  const [base, , solana] = LEGACY_WITHDRAW_NETWORKS;
  const evm = `0x${'aB'.repeat(20)}`;
  // Forty characters without 0x: a fit for Solana, none for an EVM chain.
  const wallet = '4'.repeat(40);
  expect(validAddress(base ?? null, ` ${evm} `)).toBe(true);
  expect(validAddress(base ?? null, wallet)).toBe(false);
  expect(validAddress(solana ?? null, wallet)).toBe(true);
  expect(validAddress(null, evm)).toBe(false);
  expect(ownAddress([evm], evm.toLowerCase())).toBe(true);
  // Case is part of a Solana address, so another spelling is another address.
  expect(ownAddress(['SoLana'], 'solana')).toBe(false);
});

const TYPO = 'This address has a typo. Copy it again.';
const OWNERLESS = 'Nobody owns this address. Money sent there is lost.';
const COIN = 'This address belongs to a coin, not to a wallet. Money sent there is lost.';
/**
 * Its mixed case is a valid checksum. The typo rows below alter it, and the rows in one case drop
 * the checksum.
 */
const WALLET = '0x71C7656EC7ab88b098defB751B7401B5f6d8976F';
const SOLANA_WALLET = '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU';

// An address in a single case has no checksum to break, so hasTypo lets it through. The two
// altered ones are still 40 hex digits and fit the network, which is why they get the typo text
// and not the one about the network.
test.each([
  ['a wallet', 'base', WALLET, null],
  ['a wallet without its checksum', 'base', WALLET.toLowerCase(), null],
  ['a wallet in capitals', 'base', `0x${WALLET.slice(2).toUpperCase()}`, null],
  ['a swapped digit', 'base', WALLET.replace('C765', 'C756'), TYPO],
  ['a letter in the wrong case', 'base', WALLET.replace('C7ab', 'C7Ab'), TYPO],
  ['one digit too few', 'base', WALLET.slice(0, -1), 'This address doesn’t fit Base.'],
  ['a Solana wallet', 'base', SOLANA_WALLET, 'This address doesn’t fit Base.'],
  ['the zero address', 'base', `0x${'0'.repeat(40)}`, OWNERLESS],
  ['the burn address', 'base', `0x${'0'.repeat(36)}dEaD`, OWNERLESS],
  ['the same in small letters', 'base', `0x${'0'.repeat(36)}dead`, OWNERLESS],
  // Somebody’s, as far as anyone knows.
  ['all ones', 'base', `0x${'1'.repeat(40)}`, null],
  ['all a', 'base', `0x${'a'.repeat(40)}`, null],
  ['a coin’s contract', 'base', '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913', COIN],
  ['the same in small letters', 'base', '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913', COIN],
  ['a Solana wallet', 'solana', SOLANA_WALLET, null],
  ['an EVM wallet', 'solana', WALLET, 'This address doesn’t fit Solana.'],
  ['the system program', 'solana', '1'.repeat(32), OWNERLESS],
  ['the incinerator', 'solana', '1nc1nerator11111111111111111111111111111111', OWNERLESS],
  ['a coin’s mint', 'solana', 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v', COIN],
])('%s as a destination on %s', (_, key, address, error) => {
  const network = LEGACY_WITHDRAW_NETWORKS.find((one) => one.key === key);
  const known = { ownAddresses: [], tokenAddresses: LEGACY_TOKEN_ADDRESSES };
  // The space in front shows that the address is trimmed first. A key that matches no network
  // gives undefined, which is neither null nor a text, so such a row fails instead of passing
  // unnoticed.
  expect(network && destinationError(network, ` ${address}`, known)).toBe(error);
});

// Both calls share 360, so the second argument alone, 10 against 1, brings 72 down to 49.
test('a long amount shrinks to its row', () => {
  expect(amountFontSize(360, 10)).toBe(49);
  expect(amountFontSize(360, 1)).toBe(72);
});
