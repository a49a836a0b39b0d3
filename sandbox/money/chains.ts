/**
 * Lists the networks that money can move over, with their fee in dollars and the tokens each
 * takes, and finds one by number or by key. Amounts of a token are whole numbers in its smallest
 * unit, so `decimals` has to be read per chain: USDT has 6 on Ethereum but 18 on BNB Chain.
 */
export type Token = { symbol: string; address: string; decimals: number };
export type Chain = {
  chainId: number;
  key: string;
  name: string;
  feeUsd: number;
  tokens: Token[];
};

const SOLANA_USDC = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v';

/** Networks that money comes in by and goes out to. */
export const CHAINS: Chain[] = [
  {
    chainId: 137,
    key: 'polygon',
    name: 'Polygon',
    feeUsd: 0.02,
    tokens: [
      { symbol: 'USDC', address: '0x3c499c542cef5e3811e1192ce70d8cc03d5c3359', decimals: 6 },
      { symbol: 'USDC.e', address: '0x2791bca1f2de4661ed88a30c99a7a9449aa84174', decimals: 6 },
    ],
  },
  {
    chainId: 8453,
    key: 'base',
    name: 'Base',
    feeUsd: 0.05,
    tokens: [
      { symbol: 'USDC', address: '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913', decimals: 6 },
    ],
  },
  {
    chainId: 1,
    key: 'ethereum',
    name: 'Ethereum',
    feeUsd: 1.2,
    tokens: [
      { symbol: 'USDC', address: '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48', decimals: 6 },
      { symbol: 'USDT', address: '0xdac17f958d2ee523a2206206994597c13d831ec7', decimals: 6 },
    ],
  },
  {
    chainId: 56,
    key: 'bsc',
    name: 'BNB Chain',
    feeUsd: 0.1,
    tokens: [
      { symbol: 'USDT', address: '0x55d398326f99059ff775485246999027b3197955', decimals: 18 },
    ],
  },
  {
    chainId: 792703809,
    key: 'solana',
    name: 'Solana',
    feeUsd: 0.03,
    tokens: [{ symbol: 'USDC', address: SOLANA_USDC, decimals: 6 }],
  },
];

/**
 * Compares strictly, so the text '137' finds nothing where the number 137 finds Polygon.
 */
export const chainById = (chainId: unknown) => CHAINS.find((chain) => chain.chainId === chainId);
export const chainByKey = (key: unknown) => CHAINS.find((chain) => chain.key === key);

export function validAddress(chain: Chain, address: unknown): address is string {
  const form = chain.key === 'solana' ? /^[1-9A-HJ-NP-Za-km-z]{32,44}$/ : /^0x[0-9a-f]{40}$/i;
  return typeof address === 'string' && form.test(address);
}
