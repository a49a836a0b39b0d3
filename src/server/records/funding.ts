/*
 * Turns untyped funding replies into typed records: deposit addresses, coins for a relay and the
 * state of relay conversions. Small readers are nested into larger ones, and the exported types
 * are derived from them, so a changed field changes both check and type. `orElse` marks what a
 * reply may lack.
 */
import {
  every,
  flag,
  list,
  nullable,
  number,
  oneOf,
  orElse,
  type Read,
  record,
  text,
} from '../../lib/reader';

const readChainAsset = record({ symbol: text });

export const readDepositAddresses = record({
  userId: orElse(text, undefined),
  evm: nullable(
    record({
      address: text,
      chains: list(
        record({
          chain: orElse(text, undefined),
          chainId: orElse(number, undefined),
          assets: list(readChainAsset),
        }),
      ),
    }),
  ),
  solana: nullable(record({ address: text, assets: list(readChainAsset) })),
  polymarketDepositWallet: orElse(text, null),
});
export type DepositAddresses = Read<typeof readDepositAddresses>;

/**
 * Gaps inside a network become undefined, so `{ chainId: 5 }` stays in the list.
 */
export const readAggDepositAddresses = record({
  ready: orElse(flag, false),
  evmAddress: orElse(text, null),
  svmAddress: orElse(text, null),
  supportedChains: every(
    record({
      chainId: orElse(number, undefined),
      name: orElse(text, undefined),
      withdrawalSupported: orElse(flag, undefined),
      tokens: orElse(list(record({ symbol: text, address: text })), undefined),
    }),
  ),
});
export type AggDepositAddresses = Read<typeof readAggDepositAddresses>;

const readRelayAsset = record({
  symbol: text,
  address: text,
  decimals: number,
  native: orElse(flag, false),
});
export type RelayAsset = Read<typeof readRelayAsset>;
export const readRelayAssets = record({
  available: orElse(flag, false),
  assets: list(readRelayAsset),
});

/** A word that the app doesn't know tells nothing of the money. */
const live = orElse(
  record({ status: oneOf('pending', 'success', 'failure', 'refund') }),
  undefined,
);
/**
 * The request, the address and the coin to send are required: with `originSymbol` null the read
 * throws instead of giving an address with no coin named.
 */
const readRelayIntent = record({
  requestId: text,
  depositAddress: text,
  amountInFormatted: orElse(text, undefined),
  amountOutFormatted: orElse(text, undefined),
  originSymbol: text,
  createdAt: orElse(text, undefined),
  live,
});
export type RelayIntent = Read<typeof readRelayIntent>;
export const readRelayAddress = record({ intent: readRelayIntent });
/**
 * Rows here need just `requestId`, so a listed conversion isn't lost for want of an address.
 */
export const readRelayIntents = record({ intents: list(record({ requestId: text, live })) });
