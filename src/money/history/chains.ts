/*
 * Turns chain keys and numeric chain ids into names, explorer links and an answer about USDC
 * precision, all from one table. An unknown chain is no error: its name falls back to the key or
 * the number, and its link is left out.
 */
import { own } from '../../lib/record';

/**
 * sixDecimalUsdc lets an amount be read when its record gives no decimals; where it is false the
 * precision stays unknown.
 */
type Chain = { name: string; chainId: number; explorer: string; sixDecimalUsdc: boolean };

const CHAINS: Record<string, Chain> = {
  ethereum: {
    name: 'Ethereum',
    chainId: 1,
    explorer: 'https://etherscan.io',
    sixDecimalUsdc: true,
  },
  optimism: {
    name: 'Optimism',
    chainId: 10,
    explorer: 'https://optimistic.etherscan.io',
    sixDecimalUsdc: true,
  },
  bsc: {
    name: 'BNB Chain',
    chainId: 56,
    explorer: 'https://bscscan.com',
    sixDecimalUsdc: false,
  },
  polygon: {
    name: 'Polygon',
    chainId: 137,
    explorer: 'https://polygonscan.com',
    sixDecimalUsdc: true,
  },
  base: { name: 'Base', chainId: 8453, explorer: 'https://basescan.org', sixDecimalUsdc: true },
  arbitrum: {
    name: 'Arbitrum',
    chainId: 42161,
    explorer: 'https://arbiscan.io',
    sixDecimalUsdc: true,
  },
  solana: {
    name: 'Solana',
    chainId: 792703809,
    explorer: 'https://explorer.solana.com',
    sixDecimalUsdc: true,
  },
};

export const POLYGON_TRANSACTIONS = `${CHAINS.polygon?.explorer}/tx/`;

const EVM_HASH = /^0x[\da-fA-F]{64}$/;
const SOLANA_SIGNATURE = /^[1-9A-HJ-NP-Za-km-z]{64,88}$/;

export const isEvmHash = (value: unknown): value is string =>
  typeof value === 'string' && EVM_HASH.test(value);

/** Letter case means nothing in a hex hash, and everything in a base58 one. */
export const normalisedHash = (hash: string): string =>
  hash.startsWith('0x') ? hash.toLowerCase() : hash;

export const chainKeyOf = (chainId: number): string | undefined =>
  Object.keys(CHAINS).find((key) => CHAINS[key]?.chainId === chainId);

export const chainName = (key: string): string => own(CHAINS, key)?.name ?? key;

/**
 * 137 gives 'Polygon'; 43114 is not in the table and gives 'Chain 43114'.
 */
export function chainIdName(chainId: number): string {
  const key = chainKeyOf(chainId);
  return key ? chainName(key) : `Chain ${chainId}`;
}

/**
 * An unknown chain ends as false, not undefined.
 */
export const hasSixDecimalUsdc = (chainId: number): boolean =>
  own(CHAINS, chainKeyOf(chainId))?.sixDecimalUsdc === true;

/** The page of a transaction at its chain's public explorer. */
export function explorer(chainKey: string | undefined, hash: unknown): string | undefined {
  const chain = own(CHAINS, chainKey);
  if (!chain || typeof hash !== 'string') return undefined;
  // The hash must have the shape used on this chain, so a base58 signature under 'polygon' gets no
  // link.
  const known = (chainKey === 'solana' ? SOLANA_SIGNATURE : EVM_HASH).test(hash);
  return known ? `${chain.explorer}/tx/${hash}` : undefined;
}
