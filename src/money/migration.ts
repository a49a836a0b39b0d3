/*
 * Checks conversion offers and statuses of unknown shape and hands back frozen copies that hold
 * only the known fields. Both validators run the shared terms through `termsOf` first, then test
 * what is their own, and the first rule that fails throws the same error. The helpers at the end
 * compare the terms of two checked objects, tell whether a state is final and write an amount for
 * display.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord } from '../lib/record';
import { isPositiveAtomic } from './atomic';
import { atomicLabel } from './format';
import { isEvmHash } from './history/chains';

/** What moves, from where to where: an offer and everything later said of it must agree on these. */
export type MigrationTerms = {
  chainId: 137;
  sourceWallet: string;
  destinationWallet: string;
  sourceToken: 'mUSD';
  destinationToken: 'USDC.e';
  amountAtomic: string;
  receiveAmountAtomic: string;
};

export type MigrationPreview = Readonly<
  MigrationTerms & {
    /** Also the id of the conversion that confirming the offer starts. */
    previewId: string;
    expiresAt: string;
  }
>;

const STATES = [
  'preview',
  'prepared',
  'sending',
  'submitted',
  'conversion_confirmed',
  'completed',
  'cancelled',
  'failed',
  'uncertain',
] as const;
const AUTHORITIES = ['legacy', 'verifying', 'agg'] as const;

export type MigrationStateName = (typeof STATES)[number];

export type MigrationStatus = Readonly<
  MigrationTerms & {
    migrationId: string;
    state: MigrationStateName;
    authority: (typeof AUTHORITIES)[number];
    txHash: string | null;
    reason: string | null;
    canCancel: boolean;
  }
>;

const POLYGON = 137;

export const migrationInvalid = () =>
  new Error('The conversion details could not be verified. Check its status before continuing.');

/**
 * The `asserts` return type narrows the tested values, so the lines after a check use them without
 * casts.
 */
function check(holds: boolean): asserts holds {
  if (!holds) throw migrationInvalid();
}

/**
 * The second pattern refuses the all-zero address, which the first would let through.
 */
const isWallet = (value: unknown): value is string =>
  typeof value === 'string' && /^0x[\da-f]{40}$/i.test(value) && !/^0x0+$/.test(value);

function termsOf(sent: Record<string, unknown>): MigrationTerms {
  const { chainId, sourceWallet, destinationWallet, sourceToken, destinationToken } = sent;
  const { amountAtomic, receiveAmountAtomic } = sent;
  check(chainId === POLYGON && sourceToken === 'mUSD' && destinationToken === 'USDC.e');
  check(isWallet(sourceWallet) && isWallet(destinationWallet));
  // Compared in lower case, because one wallet can be spelled with different capitals.
  check(sourceWallet.toLowerCase() !== destinationWallet.toLowerCase());
  check(isPositiveAtomic(amountAtomic) && isPositiveAtomic(receiveAmountAtomic));
  // Compared as numbers: as text, '9' would rank above '10'.
  check(BigInt(receiveAmountAtomic) <= BigInt(amountAtomic));
  return {
    chainId,
    sourceWallet,
    destinationWallet,
    sourceToken,
    destinationToken,
    amountAtomic,
    receiveAmountAtomic,
  };
}

/** An offer read back from the device may have expired since: it was confirmed in time. */
export function validateMigrationPreview(
  value: unknown,
  fresh = true,
  now = Date.now(),
): MigrationPreview {
  check(isRecord(value));
  const terms = termsOf(value);
  const { previewId, expiresAt } = value;
  check(isOpaqueId(previewId) && typeof expiresAt === 'string');
  const expiresAtMs = Date.parse(expiresAt);
  // An unreadable date parses to NaN and is refused even when `fresh` is false. An offer whose
  // expiry equals `now` is already too old.
  check(Number.isFinite(expiresAtMs) && (!fresh || expiresAtMs > now));
  return Object.freeze({ ...terms, previewId, expiresAt });
}

export function validateMigrationStatus(value: unknown): MigrationStatus {
  check(isRecord(value));
  const terms = termsOf(value);
  const { migrationId, txHash, reason, canCancel } = value;
  // `find` returns the known literal itself, which gives the narrow type; an unknown value becomes
  // undefined and is refused below.
  const state = STATES.find((known) => known === value.state);
  const authority = AUTHORITIES.find((known) => known === value.authority);
  check(isOpaqueId(migrationId) && state !== undefined && authority !== undefined);
  const isUnsent = state === 'preview' || state === 'prepared';
  // False passes in every state, but true only before anything is sent. A missing flag is refused.
  check(canCancel === false || (canCancel === true && isUnsent));
  // A conversion counts as completed only once the authority is 'agg'.
  check(state !== 'completed' || authority === 'agg');
  check(txHash === null || isEvmHash(txHash));
  check(reason === null || isOpaqueId(reason));
  return Object.freeze({ ...terms, migrationId, state, authority, txHash, reason, canCancel });
}

/**
 * Wallets are compared without regard to case, amounts as exact text.
 */
export const sameMigrationTerms = (one: MigrationTerms, other: MigrationTerms): boolean =>
  one.chainId === other.chainId &&
  one.sourceWallet.toLowerCase() === other.sourceWallet.toLowerCase() &&
  one.destinationWallet.toLowerCase() === other.destinationWallet.toLowerCase() &&
  one.sourceToken === other.sourceToken &&
  one.destinationToken === other.destinationToken &&
  one.amountAtomic === other.amountAtomic &&
  one.receiveAmountAtomic === other.receiveAmountAtomic;

/**
 * 'uncertain' and 'conversion_confirmed' are not final, so a conversion in either may still move
 * on.
 */
export const migrationTerminal = ({ state }: Pick<MigrationStatus, 'state'>): boolean =>
  state === 'completed' || state === 'cancelled' || state === 'failed';

/**
 * Grouping commas are taken out, so 1234000000 reads "1234.00". Zero and anything that is not an
 * atomic amount give a dash.
 */
export const migrationAmount = (atomic: unknown): string =>
  isPositiveAtomic(atomic) ? atomicLabel(atomic).replaceAll(',', '') : '—';
