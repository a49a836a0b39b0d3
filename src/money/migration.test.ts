/*
 * Pins down which conversion offers and statuses the validators accept, and how terms are compared
 * and amounts written. The cases start from the shared test offer and status and change a field or
 * two, so a refusal can be traced to that change.
 */
import {
  migrationAmount,
  sameMigrationTerms,
  validateMigrationPreview,
  validateMigrationStatus,
} from './migration';
import { testOffer, testStatus } from './testMigration';

const OFFER = testOffer();
/**
 * Only the start of the real message: `toThrow` with a string looks for it anywhere in the text.
 */
const INVALID = 'The conversion details could not be verified.';

it('keeps the fields of an offer and drops the rest', () => {
  const offer = validateMigrationPreview(testOffer({ note: 'x' }));
  expect(JSON.stringify(offer)).toBe(JSON.stringify(OFFER));
  expect(Object.isFrozen(offer)).toBe(true);
  // The clock stands exactly at the expiry, which already counts as expired; the same offer passes
  // once freshness is not asked for.
  const late = Date.parse(OFFER.expiresAt);
  expect(() => validateMigrationPreview(OFFER, true, late)).toThrow(INVALID);
  expect(validateMigrationPreview(OFFER, false, late)).toEqual(OFFER);
});

// These changes break the terms that offers and statuses share, so both validators have to refuse
// them.
it.each([
  ['chain as text', { chainId: '137' }],
  ['another token', { destinationToken: 'USDC' }],
  ['more arrives than leaves', { receiveAmountAtomic: '1500001' }],
  ['nothing leaves', { amountAtomic: '0' }],
  ['one wallet in two spellings', { destinationWallet: `0x${'A'.repeat(40)}` }],
  ['the empty wallet', { destinationWallet: `0x${'0'.repeat(40)}` }],
])('refuses an offer and a status: %s', (_case, change) => {
  expect(() => validateMigrationPreview(testOffer(change))).toThrow(INVALID);
  expect(() => validateMigrationStatus(testStatus(change))).toThrow(INVALID);
});

// 'constructor' guards against looking states up in a way that finds inherited names.
it.each([
  [{ state: 'completed' }, false],
  [{ state: 'completed', authority: 'agg' }, true],
  [{ state: 'sending', canCancel: true }, false],
  [{ state: 'prepared', canCancel: true }, true],
  [{ state: 'constructor' }, false],
  [{ txHash: `0x${'F'.repeat(64)}` }, true],
  [{ txHash: `0x${'f'.repeat(63)}` }, false],
  [{ reason: '' }, false],
])('judges a status with %j', (change, passes) => {
  const read = () => validateMigrationStatus(testStatus(change));
  if (passes) expect(read()).toEqual(testStatus(change));
  else expect(read).toThrow(INVALID);
});

it('compares terms and writes amounts', () => {
  const offer = validateMigrationPreview(OFFER);
  const upper = validateMigrationStatus(testStatus({ sourceWallet: `0x${'A'.repeat(40)}` }));
  expect(sameMigrationTerms(offer, upper)).toBe(true);
  expect(sameMigrationTerms(offer, { ...upper, receiveAmountAtomic: '1' })).toBe(false);
  const amounts = ['1234000000', '1500000', '1234567', '5', '0', 'x'].map(migrationAmount);
  expect(amounts).toEqual(['1234.00', '1.5', '1.234567', '0.000005', '—', '—']);
});
