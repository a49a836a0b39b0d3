/*
 * Finds the address to which an account's USDC deposits go on one chain. Either reader asks its
 * own endpoint and boils the answer down to an address and whether USDC is listed for that chain;
 * the exported function then applies one check to both.
 */
import type { getAggDepositAddresses, getDepositAddresses } from '../server/endpoints/funding';
import { isEvmAddress } from './crypto/depositAddresses';

export type WalletCalls = {
  getAggDepositAddresses: typeof getAggDepositAddresses;
  getDepositAddresses: typeof getDepositAddresses;
};

/**
 * A function, so that each failure gets a new error with its own stack.
 */
export const walletNotReady = () =>
  new Error('Your deposit wallet is still getting ready. Please try again.');

const isUsdc = ({ symbol }: { symbol: string }) => symbol === 'USDC';

/** The account's own wallet, where it takes USDC on that chain. */
export async function readUsdcWallet(
  mode: 'agg' | 'legacy',
  userId: string,
  chainId: number,
  calls: WalletCalls,
): Promise<string> {
  const { address, takesUsdc } = await (mode === 'agg'
    ? readAgg(chainId, calls)
    : readLegacy(userId, chainId, calls));
  // A missing address and an unlisted chain end in the same error, so callers can't tell them
  // apart.
  if (!takesUsdc || !isEvmAddress(address)) throw walletNotReady();
  return address;
}

async function readAgg(chainId: number, calls: WalletCalls) {
  const { ready, evmAddress, supportedChains } = await calls.getAggDepositAddresses();
  const isListed = supportedChains.some(
    (chain) => chain.chainId === chainId && chain.tokens?.some(isUsdc),
  );
  return { address: evmAddress, takesUsdc: ready && isListed };
}

async function readLegacy(userId: string, chainId: number, calls: WalletCalls) {
  const { evm } = await calls.getDepositAddresses(userId);
  // Without an `evm` entry this is undefined, which counts as not taking USDC.
  const isListed = evm?.chains.some(
    (chain) => chain.chainId === chainId && chain.assets.some(isUsdc),
  );
  return { address: evm?.address, takesUsdc: isListed };
}
