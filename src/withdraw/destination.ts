import { isAddress } from 'viem/utils';
import { sameAddress } from '../money/withdrawals';
import { ownAddress, validAddress, type WithdrawNetwork } from './networks';

const BASE58 = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';
const SOLANA_BYTES = 32;
const SYSTEM_PROGRAM = '1'.repeat(32);
const INCINERATOR = '1nc1nerator11111111111111111111111111111111';
/** No key leads to these: money is sent there to destroy it. */
const OWNERLESS = /^0x(?:0{32}|(.)\1{39}|dead0{16}|(?:dead){10})/i;

function base58Bytes(text: string): number {
  const zeros = text.search(/[^1]|$/);
  const rest = [...text.slice(zeros)].reduce(
    (value, digit) => value * 58n + BigInt(BASE58.indexOf(digit)),
    0n,
  );
  return zeros + (rest === 0n ? 0 : Math.ceil(rest.toString(16).length / 2));
}

/** Letters of both cases carry a checksum. */
const hasTypo = (address: string): boolean =>
  /[a-f]/.test(address) && /[A-F]/.test(address) && !isAddress(address);

const isOwnerless = (address: string): boolean =>
  OWNERLESS.test(address) || address === SYSTEM_PROGRAM || address === INCINERATOR;

/** A chat or a list may put marks around what is copied: nobody could see why it doesn't fit. */
export const withoutUnseen = (text: string): string =>
  text.replace(/[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u206f\ufeff]/g, '');

type Known = { ownAddresses: readonly string[]; tokenAddresses: readonly string[] };

/** Why money can't be sent there, or would be lost; null where nothing speaks against it. */
export function destinationError(
  network: WithdrawNetwork,
  text: string,
  { ownAddresses, tokenAddresses }: Known,
): string | null {
  const address = text.trim();
  if (ownAddress(ownAddresses, address)) {
    return 'This is your Murn deposit address. Paste a wallet outside Murn.';
  }
  const hasForm = validAddress(network, address);
  if (!hasForm || (network.solana && base58Bytes(address) !== SOLANA_BYTES)) {
    return `This address doesn’t fit ${network.label}.`;
  }
  if (!network.solana && hasTypo(address)) return 'This address has a typo. Copy it again.';
  if (isOwnerless(address)) return 'Nobody owns this address. Money sent there is lost.';
  return tokenAddresses.some((token) => sameAddress(address, token))
    ? 'This address belongs to a coin, not to a wallet. Money sent there is lost.'
    : null;
}
