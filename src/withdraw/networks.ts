/*
 * Turns the account's deposit address answer into a flat list of options, one for each chain and
 * token, and answers the form's questions about such a list. Legacy accounts use a fixed table of
 * the same shape, so the helpers work on both. The carousel folds the list to one item per chain,
 * and the chain and currency helpers lead from there back to a single option. Nothing here keeps
 * state; the loader stores the results.
 */
import { sameAddress } from '../money/withdrawals';
import type { AggDepositAddresses } from '../server/records/funding';
import type { Picture } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';

export type WithdrawToken = 'USDC' | 'USDC.e' | 'USDT';

/** A destination to choose: a network and a token. */
export type WithdrawNetwork = {
  /**
   * The legacy chain name, such as 'base', or chain id and token, such as '8453:USDC'. The two
   * forms never match, so a key kept from the other source falls back to the default.
   */
  key: string;
  chainId: number;
  label: string;
  logo: Picture | null;
  solana: boolean;
  token: WithdrawToken;
  /** What the older money system calls the chain; only its options have it. */
  legacyChain?: string;
};

export type NetworkCarouselItem = {
  key: string;
  ticker: string;
  logo: Picture | null;
};

/**
 * Serves as the display order and also as the list of accepted tokens: a symbol that is missing
 * here is dropped from the agg options.
 */
export const CURRENCY_ORDER: readonly WithdrawToken[] = ['USDC', 'USDT', 'USDC.e'];

const legacyNetwork = (
  legacyChain: string,
  chainId: number,
  label: string,
  logo: Picture,
): WithdrawNetwork => ({
  key: legacyChain,
  chainId,
  label,
  logo,
  solana: legacyChain === 'solana',
  token: 'USDC',
  legacyChain,
});

export const LEGACY_WITHDRAW_NETWORKS: readonly WithdrawNetwork[] = [
  legacyNetwork('base', 8453, 'Base', murnAssets.chainBase),
  legacyNetwork('polygon', 137, 'Polygon', murnAssets.chainPolygon),
  legacyNetwork('solana', 7565164, 'Solana', murnAssets.chainSolana),
];

/** USDC's own on those networks. */
export const LEGACY_TOKEN_ADDRESSES: readonly string[] = [
  '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913',
  '0x3c499c542cef5e3811e1192ce70d8cc03d5c3359',
  'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v',
];

/**
 * A chain that is missing here still works: its logo falls back to the Solana one or null, and its
 * ticker to 'SOL' or the label in capitals.
 */
export const CHAIN_LOGOS: Partial<Record<number, Picture>> = {
  1: murnAssets.chainEthereum,
  56: murnAssets.chainBnb,
  137: murnAssets.chainPolygon,
  8453: murnAssets.chainBase,
};
export const CHAIN_TICKERS: Partial<Record<number, string>> = {
  1: 'ETH',
  56: 'BNB',
  137: 'POL',
  8453: 'BASE',
};

/**
 * The match is exact, so 'usdc' in small letters isn't accepted.
 */
const isToken = (symbol: string): symbol is WithdrawToken =>
  CURRENCY_ORDER.some((token) => token === symbol);

export function aggNetworks({ ready, supportedChains }: AggDepositAddresses): WithdrawNetwork[] {
  if (!ready) return [];
  return supportedChains
    .filter(({ withdrawalSupported }) => withdrawalSupported === true)
    .flatMap(({ chainId, name, tokens = [] }) =>
      tokens.flatMap(({ symbol, address }) => {
        // An empty array makes `flatMap` skip the token, so one incomplete chain or unknown symbol
        // doesn't spoil the rest of the list.
        if (chainId === undefined || name === undefined || !isToken(symbol)) return [];
        const logo = CHAIN_LOGOS[chainId] ?? (/solana/i.test(name) ? murnAssets.chainSolana : null);
        // Decided by the form of the token's address, while the logo goes by the chain's name.
        // `validAddress` later picks its pattern by this flag.
        const solana = !address.startsWith('0x');
        return [{ key: `${chainId}:${symbol}`, chainId, label: name, logo, solana, token: symbol }];
      }),
    );
}

/** The account's own deposit addresses: money sent there would only come back. */
export const ownAddressesOf = ({ ready, evmAddress, svmAddress }: AggDepositAddresses): string[] =>
  ready
    ? ([evmAddress, svmAddress].filter((address) => address !== null && address !== '') as string[])
    : [];

/**
 * Wider than the options on purpose of its use: it takes every listed token on every listed chain,
 * whether or not withdrawals are supported there, and doesn't ask for `ready`.
 */
export const tokenAddressesOf = ({ supportedChains }: AggDepositAddresses): string[] =>
  supportedChains.flatMap(({ tokens = [] }) => tokens.map(({ address }) => address));

/**
 * Keeps the key while the list still has it, then prefers the first USDC option, then the first of
 * all. With options '56:USDT' and '8453:USDC' and an unknown key, the result is '8453:USDC'; an
 * empty list gives an empty key.
 */
export function defaultNetwork(networks: readonly WithdrawNetwork[], key: string): string {
  if (networks.some((network) => network.key === key)) return key;
  return (networks.find(({ token }) => token === 'USDC') ?? networks[0])?.key ?? '';
}

export function validAddress(network: WithdrawNetwork | null, text: string): boolean {
  if (!network) return false;
  const form = network.solana ? /^[1-9A-HJ-NP-Za-km-z]{32,44}$/ : /^0x[\da-fA-F]{40}$/;
  return form.test(text.trim());
}

export function ownAddress(own: readonly string[], text: string): boolean {
  const given = text.trim();
  return own.some((address) => sameAddress(given, address));
}

export const ticker = ({ chainId, solana, label }: WithdrawNetwork): string =>
  CHAIN_TICKERS[chainId] ?? (solana ? 'SOL' : label.toUpperCase());

/** One for each chain, by its first option. */
export function carouselItems(networks: readonly WithdrawNetwork[]): NetworkCarouselItem[] {
  // An option stays only if it is the first with its chain id. For chain ids 1, 1, 56 the places 0
  // and 2 remain.
  const firsts = networks.filter(
    ({ chainId }, place) => networks.findIndex((other) => other.chainId === chainId) === place,
  );
  // The item's key is the bare chain id, not the key of an option; `networkOnChain` expects this
  // form.
  return firsts.map((first) => ({
    key: String(first.chainId),
    ticker: ticker(first),
    logo: first.logo,
  }));
}

/** Another chain keeps the token that was picked, where it has it. */
export function networkOnChain(
  networks: readonly WithdrawNetwork[],
  chainKey: string,
  token: WithdrawToken | undefined,
): WithdrawNetwork | undefined {
  const options = networks.filter(({ chainId }) => String(chainId) === chainKey);
  const withToken = (wanted?: WithdrawToken) => options.find((option) => option.token === wanted);
  // An undefined token matches no option and so falls through to USDC, then to the chain's first
  // option. The result is undefined only when the chain has no options.
  return withToken(token) ?? withToken('USDC') ?? options[0];
}

/**
 * With nothing chosen the chain id is undefined, which equals no option's, so the result is empty.
 */
export const currenciesOf = (
  networks: readonly WithdrawNetwork[],
  chosen: WithdrawNetwork | null,
): WithdrawNetwork[] =>
  CURRENCY_ORDER.flatMap((token) =>
    networks.filter((option) => option.chainId === chosen?.chainId && option.token === token),
  );

/**
 * USDC.e has no picture of its own here and shares the one of USDC.
 */
export const tokenLogo = (token: WithdrawToken) =>
  token === 'USDT' ? murnAssets.tokenUsdt : murnAssets.tokenUsdc;
