/*
 * Turns the server's answer about an account's deposit addresses into the shape that the deposit
 * code works with. The answer must be ready and carry two well-formed addresses before its
 * networks are looked at; these are then sifted into EVM chains and at most one Solana entry.
 * Networks and tokens that fail a check are dropped quietly, while a missing name or token list
 * can reject the whole answer.
 */
import type { AggDepositAddresses } from '../../server/records/funding';

export type DepositAsset = { symbol: string };

/** Where an account can be sent crypto, whichever money system owns it. */
export type DepositAddresses = {
  userId?: string;
  evm: {
    address: string;
    chains: { chain?: string; chainId?: number; assets: DepositAsset[] }[];
  } | null;
  solana: { address: string; assets: DepositAsset[] } | null;
  polymarketDepositWallet: string | null;
};

const EVM_CHAINS = new Map([
  [1, 'ethereum'],
  [10, 'optimism'],
  [56, 'bnb'],
  [137, 'polygon'],
  [8453, 'base'],
  [42161, 'arbitrum'],
  [43114, 'avalanche'],
]);
/** An exchange's own chain that goes by Solana's name. */
const NOT_SOLANA = 1337;

export const isEvmAddress = (value: unknown): value is string =>
  typeof value === 'string' && /^0x[\da-fA-F]{40}$/.test(value);
const isSolanaAddress = (value: unknown): value is string =>
  typeof value === 'string' && /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(value);

type Chain = AggDepositAddresses['supportedChains'][number];

const unverified = () =>
  new Error('Your receiving address could not be verified. Please try again.');

function given<T>(part: T | undefined): T {
  if (part === undefined) throw unverified();
  return part;
}

/** Only networks that the app knows, and tokens that can be right; throws a text for the user. */
export function aggFundingAddresses(userId: string, answer: AggDepositAddresses): DepositAddresses {
  const { ready, evmAddress, svmAddress, supportedChains } = answer;
  if (ready !== true) {
    throw new Error('Your receiving addresses are being prepared. Please try again shortly.');
  }
  if (!isEvmAddress(evmAddress) || !isSolanaAddress(svmAddress)) throw unverified();
  // An id must be a positive whole number that occurs once in the answer. Two entries with id 137
  // are both refused, since nothing tells which of them is right.
  const isUsable = (chainId: number | undefined): chainId is number =>
    Number.isSafeInteger(chainId) &&
    Number(chainId) > 0 &&
    supportedChains.filter((chain) => chain.chainId === chainId).length === 1;
  const isSolana = ({ name }: Chain) => given(name).toLowerCase() === 'solana';

  const chains = supportedChains.flatMap((offered) => {
    const { chainId } = offered;
    // An entry named Solana under an EVM id, such as 1, is dropped here and fails the Solana check
    // below too.
    const chain = isUsable(chainId) && !isSolana(offered) && EVM_CHAINS.get(chainId);
    if (!chain) return [];
    // Tokens are read only after the chain is accepted, so an unknown network may lack them
    // without rejecting the answer.
    const assets = given(offered.tokens).filter(({ address }) => isEvmAddress(address));
    return assets.length > 0 ? [{ chain, chainId, assets }] : [];
  });

  // The name is checked across the whole list, so one nameless network rejects the answer. Two
  // entries named Solana leave none on offer.
  const [solana, ...others] = supportedChains.filter(isSolana);
  const takesSolana =
    solana &&
    others.length === 0 &&
    isUsable(solana.chainId) &&
    !EVM_CHAINS.has(solana.chainId) &&
    solana.chainId !== NOT_SOLANA;
  const solanaAssets = takesSolana
    ? given(solana.tokens)
        .filter(({ address }) => isSolanaAddress(address))
        .map((token) => ({ ...token, mint: token.address }))
    : [];

  return {
    userId,
    evm: chains.length > 0 ? { address: evmAddress, chains } : null,
    solana: solanaAssets.length > 0 ? { address: svmAddress, assets: solanaAssets } : null,
    polymarketDepositWallet: null,
  };
}
