import { isAddress } from 'viem/utils';
import { ownAddress as isAmong, validAddress, type WithdrawNetwork } from './networks';

/** No key leads to these: money is sent there to destroy it. */
const OWNERLESS = [
  `0x${'0'.repeat(40)}`,
  `0x${'0'.repeat(36)}dEaD`,
  // Solana's system program and its incinerator.
  '1'.repeat(32),
  '1nc1nerator11111111111111111111111111111111',
];

/** Letters of both cases carry a checksum. */
const hasTypo = (address: string): boolean =>
  /[a-f]/.test(address) && /[A-F]/.test(address) && !isAddress(address);

/** A chat or a list may put marks around what is copied: nobody could see why it doesn't fit. */
export const withoutUnseen = (text: string): string =>
  text.replace(/[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u206f\ufeff]/g, '');

/** Whether it is long enough for an address there. */
export const isWhole = ({ solana }: WithdrawNetwork, text: string): boolean =>
  text.trim().length >= (solana ? 32 : 42);

type Known = { ownAddresses: readonly string[]; tokenAddresses: readonly string[] };

/** Why money can't be sent there, or would be lost; null where nothing speaks against it. */
export function destinationError(
  network: WithdrawNetwork,
  text: string,
  { ownAddresses, tokenAddresses }: Known,
): string | null {
  const address = text.trim();
  if (isAmong(ownAddresses, address)) {
    return 'This is your Murn deposit address. Paste a wallet outside Murn.';
  }
  if (!validAddress(network, address)) return `This address doesn’t fit ${network.label}.`;
  if (!network.solana && hasTypo(address)) return 'This address has a typo. Copy it again.';
  if (isAmong(OWNERLESS, address)) return 'Nobody owns this address. Money sent there is lost.';
  return isAmong(tokenAddresses, address)
    ? 'This address belongs to a coin, not to a wallet. Money sent there is lost.'
    : null;
}
