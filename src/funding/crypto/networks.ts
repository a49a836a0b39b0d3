/*
 * Prepares what a deposit screen shows: the networks to choose from, the currencies on each, their
 * logos and tickers, and the address to send to. depositNetworks flattens the verified addresses
 * into one list, and currencyOptions then decides for the chosen network whether a currency goes
 * straight to the account's address or through a converting one. Once a converting address has
 * been issued, the relay helpers judge its progress and depositTarget prefers it over the
 * network's own address. Everything here is computed from its arguments and constant tables, with
 * no state kept between calls.
 */
import { capitalised } from '../../lib/capitalised';
import { own } from '../../lib/record';
import { sameText } from '../../lib/sameText';
import { RELAY_CHAIN_IDS } from '../../server/endpoints/funding';
import type { RelayAsset, RelayIntent } from '../../server/records/funding';
import type { MurnAssetKey } from '../../ui/murnAssets';
import type { DepositAddresses, DepositAsset } from './depositAddresses';

export type DepositNetwork = {
  key: string;
  label: string;
  address: string;
  assets: DepositAsset[];
};

/** What a converting address takes on one network. */
export type RelayAssets = { available: boolean; assets: RelayAsset[] };

/**
 * A relay option without an asset cannot be converted at present, so it stays in the list but is
 * disabled.
 */
export type CurrencyOption = {
  symbol: string;
  display: string;
  /** Sent to the account's own address, or to one that converts it. */
  rail: 'direct' | 'relay';
  asset?: RelayAsset;
  disabled: boolean;
};

export const NETWORK_TICKERS: Readonly<Record<string, string>> = {
  ethereum: 'ETH',
  base: 'BASE',
  polygon: 'POL',
  bnb: 'BNB',
  solana: 'SOL',
};
export const NATIVE_ASSETS: Readonly<Record<string, string>> = {
  ethereum: 'ETH',
  base: 'ETH',
  polygon: 'POL',
  bnb: 'BNB',
  solana: 'SOL',
};
const CHAIN_LOGOS: Readonly<Record<string, MurnAssetKey>> = {
  ethereum: 'chainEthereum',
  base: 'chainBase',
  polygon: 'chainPolygon',
  bnb: 'chainBnb',
  solana: 'chainSolana',
};
const ASSET_LOGOS: Readonly<Record<string, MurnAssetKey>> = {
  usdc: 'tokenUsdc',
  usdt: 'tokenUsdt',
  musd: 'tokenMusd',
  eth: 'tokenEth',
  pol: 'tokenPol',
  matic: 'tokenPol',
  bnb: 'tokenBnb',
  sol: 'tokenSol',
};

/**
 * A network without a ticker of its own shows its key in capitals: arbitrum becomes ARBITRUM.
 */
export const networkTicker = (key: string): string =>
  own(NETWORK_TICKERS, key) ?? key.toUpperCase();
export const chainLogo = (key: string): MurnAssetKey | null => own(CHAIN_LOGOS, key) ?? null;
/**
 * Only the part before the point counts, so USDC.e is looked up as usdc and shares the logo of
 * plain USDC.
 */
export const assetLogo = (symbol: string): MurnAssetKey | null =>
  own(ASSET_LOGOS, beforePoint(symbol).toLowerCase()) ?? null;
export const relayChainId = (key: string): number | undefined => own(RELAY_CHAIN_IDS, key);

const beforePoint = (symbol: string): string => symbol.split('.')[0] ?? symbol;

export function depositNetworks(addresses: DepositAddresses | null): DepositNetwork[] {
  const network = (key: string, address: string, assets: DepositAsset[]) => ({
    key,
    label: `${capitalised(key)} network`,
    address,
    assets,
  });
  // Null addresses fall through to two nulls and give an empty list, so a caller need not wait for
  // the load to finish.
  const { evm = null, solana = null } = addresses ?? {};
  return [
    ...(evm?.chains ?? []).flatMap(({ chain, assets }) =>
      evm && chain ? [network(chain.toLowerCase(), evm.address, assets)] : [],
    ),
    ...(solana ? [network('solana', solana.address, solana.assets)] : []),
  ];
}

type Choice = {
  legacy: boolean;
  networkKey: string;
  network: DepositNetwork | undefined;
  relay: RelayAssets | undefined;
};

/**
 * An account outside the legacy system gets the network's assets as they are, each sent directly.
 * A legacy account gets a fixed row of three: USDC, USDT and the network's native coin.
 */
export function currencyOptions({ legacy, networkKey, network, relay }: Choice): CurrencyOption[] {
  if (!legacy) {
    return (network?.assets ?? []).map(({ symbol }) => direct(symbol, symbol));
  }
  // While the network is unknown, USDC is assumed to be accepted directly; the other two then
  // depend on the relay. A known network with an empty asset list gets no such assumption.
  const assets = network?.assets ?? [{ symbol: 'USDC' }];
  const resolve = (display: string, native: boolean): CurrencyOption => {
    // Variants count as the currency itself: with USDC.e in the assets, the USDC option is direct,
    // displays USDC and keeps USDC.e as the symbol to send.
    const sent = assets.find(({ symbol }) => beforePoint(symbol).toUpperCase() === display);
    if (sent && !native) return direct(sent.symbol, display);
    // The native coin is found by its flag, not by its symbol, and goes through the relay even if
    // the network lists it as an asset.
    const asset = relay?.available
      ? relay.assets.find((one) => (native ? one.native : one.symbol.toUpperCase() === display))
      : undefined;
    return { symbol: asset?.symbol ?? display, display, rail: 'relay', asset, disabled: !asset };
  };
  return [
    resolve('USDC', false),
    resolve('USDT', false),
    resolve(own(NATIVE_ASSETS, networkKey) ?? 'ETH', true),
  ];
}

const direct = (symbol: string, display: string): CurrencyOption => ({
  symbol,
  display,
  rail: 'direct',
  disabled: false,
});

/** Plain USDC where the list begins with a variant of it. */
export function defaultAggCurrency(assets: readonly { symbol: string }[]): string {
  // With USDC.e first and USDC later in the list, the answer is USDC. With USDT first, it stays
  // USDT, and an empty list gives USDC.
  const first = assets[0]?.symbol;
  if (!first) return 'USDC';
  const plain = assets.find(({ symbol }) => sameText(symbol, 'USDC'));
  return first.toUpperCase().startsWith('USDC.') && plain ? plain.symbol : first;
}

export type RelayStatus = NonNullable<RelayIntent['live']>['status'];

/**
 * The table is partial, so a status without a text simply shows no line.
 */
const RELAY_LINES: Partial<Record<RelayStatus, string>> = {
  pending: 'Converting to USDC ...',
  success: 'Converted — crediting ...',
  failure: 'Refunded to your wallet',
  refund: 'Refunded to your wallet',
};

/**
 * Both parts are needed for a verdict: without an intent, or before a status is known, an address
 * counts as neither spent nor refunded.
 */
type Relay = { intent: RelayIntent | null; relayStatus: RelayStatus | null };

/** A one-time address takes one transfer, whatever becomes of it; it is pending from the start. */
export const isSpent = ({ intent, relayStatus }: Relay): boolean =>
  intent !== null && relayStatus !== null && relayStatus !== 'pending';
export const isRefunded = ({ intent, relayStatus }: Relay): boolean =>
  intent !== null && (relayStatus === 'failure' || relayStatus === 'refund');

/**
 * The one-time address of an intent wins over the network's own, and with neither the address is
 * an empty string.
 */
type Target = Relay & {
  networkKey: string;
  network: DepositNetwork | undefined;
};

/** Where the money is to be sent. */
export const depositTarget = ({ networkKey, network, intent, relayStatus }: Target) => ({
  address: intent?.depositAddress ?? network?.address ?? '',
  netName: capitalised(networkKey),
  relayLine: intent && relayStatus ? RELAY_LINES[relayStatus] : undefined,
});
