/*
 * Checks the funding scope against mocked server calls, and the texts chosen for failures. The
 * open helper builds a scope whose server answers can be changed in mid-test, and record gives the
 * view a screen would get at that moment. Tests focus the scope, let its read settle and then
 * compare the record. Those on activation also hold the unfinished promise, so that they can act
 * while it is still running.
 */
import { createFundingScope, type FundingCalls } from './fundingAuthority';
import { fundingActivationError, fundingReason } from './fundingFailure';

type Standing = [authority: string, executionProvider?: string];

function open(standing: Standing, calls: Partial<Record<keyof FundingCalls, jest.Mock>> = {}) {
  // The balance mock reads this object when it is called, so assigning held.standing changes what
  // the next read learns without a new scope.
  const held = { standing };
  const mocks = {
    getMe: jest.fn(async () => ({ userId: 'u1', accountRestricted: false })),
    getLegacyBalance: jest.fn(async () => ({
      userId: 'u1',
      fundingAuthority: held.standing[0],
      executionProvider: held.standing[1],
    })),
    verifyAggFunding: jest.fn(async () => ({ authority: 'agg' })),
    ...calls,
  };
  const scope = createFundingScope('ann', mocks as unknown as FundingCalls);
  // Takes a fresh snapshot on each call; a record kept in a variable would not show later changes.
  const record = () => scope.record(scope.get());
  return { scope, record, mocks, held };
}

/**
 * setImmediate fires after the pending promise callbacks have run, so the chain of mocked calls
 * started by focus() is finished by then.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve));

// A missing provider differs from an unknown owner: legacy without a provider gets an error text,
// while an unrecognised owner only becomes unknown and cannot fund.
test.each<[Standing, Partial<ReturnType<ReturnType<typeof open>['record']>>]>([
  [['agg', 'legacy'], { canFund: true, canUseLegacyFunding: false, activationRequired: false }],
  [['legacy', 'legacy'], { canFund: true, canUseLegacyFunding: true, error: null }],
  [['legacy', 'agg'], { canFund: false, activationRequired: true, error: null }],
  [
    ['legacy'],
    {
      canFund: false,
      activationRequired: false,
      error: expect.stringContaining('could not verify'),
    },
  ],
  [['verifying', 'agg'], { canFund: false, authority: 'verifying', error: null }],
  [['somebody', 'agg'], { canFund: false, authority: 'unknown', error: null }],
])('an account of %j', async (standing, expected) => {
  const { scope, record } = open(standing);
  // Nothing is focused or read yet, but an identity is set, so the record already reports loading
  // instead of a flash of unknown standing.
  expect(record().loading).toBe(true);
  scope.focus();
  await settled();
  expect(record()).toMatchObject({ ...expected, loading: false });
});

test('the balance of somebody else is a failed read, until it is read again', async () => {
  const { scope, record, mocks } = open(['agg']);
  // The user is u2 for one call while the balance still belongs to u1, which the scope must treat
  // as a failed read. The retry gets the default mock again and succeeds.
  mocks.getMe.mockResolvedValueOnce({ userId: 'u2', accountRestricted: false });
  scope.focus();
  await settled();
  expect(record()).toMatchObject({
    canFund: false,
    error: 'We couldn’t check your deposit account. Try again to continue.',
  });
  record().retry();
  await settled();
  expect(record()).toMatchObject({ canFund: true, error: null });
});

test('a check fails once the account changed hands or the screen was left', async () => {
  const { scope, record, held } = open(['legacy', 'legacy']);
  scope.focus();
  await settled();
  // The check is taken under legacy. The read in requireFundingMode finds the same standing, so
  // the check survives it.
  const check = record().captureFunding();
  expect(await record().requireFundingMode()).toBe('legacy');
  expect(check()).toBe(true);
  held.standing = ['agg', 'agg'];
  // This read discovers the new owner, and that discovery is what makes the earlier check fail on
  // the next line.
  expect(await record().requireLegacy()).toBe(false);
  expect(check()).toBe(false);

  const later = record().captureFunding();
  expect(later()).toBe(true);
  // Leaving and returning ends with the very same standing, yet the check taken before stays
  // false: it is bound to one visit, not just to the owner.
  scope.blur();
  scope.focus();
  await settled();
  expect(later()).toBe(false);
});

describe('activation', () => {
  test('ends under the new money system, and nothing may move meanwhile', async () => {
    const { scope, record, mocks } = open(['legacy', 'agg']);
    scope.focus();
    await settled();
    const done = record().activate();
    // The flag is set before the first await, so it is visible at once, and a second call gives up
    // without reaching the server.
    expect(record().activating).toBe(true);
    expect(await record().activate()).toBe(false);
    expect(await done).toBe(true);
    expect(mocks.verifyAggFunding).toHaveBeenCalledTimes(1);
    expect(record()).toMatchObject({ authority: 'agg', canFund: true, activating: false });
  });

  test('asks for nothing where it is done already, or the account is restricted', async () => {
    const { scope, record, mocks, held } = open(['legacy', 'agg']);
    scope.focus();
    await settled();
    // The restriction shows up in the user's record, so activation stops before it asks for the
    // balance; activationRequired stays true and a later attempt is possible.
    mocks.getMe.mockResolvedValueOnce({ userId: 'u1', accountRestricted: true });
    expect(await record().activate()).toBe(false);
    expect(record()).toMatchObject({
      activationRequired: true,
      error: 'Your account must be active before deposits can be activated.',
    });
    // The fresh read finds the account already moved, which counts as success without sending an
    // activation.
    held.standing = ['agg', 'agg'];
    expect(await record().activate()).toBe(true);
    expect(mocks.verifyAggFunding).not.toHaveBeenCalled();
  });

  test('leads to the old balance where that is in the way', async () => {
    // The server answers normally here instead of throwing; the scope turns its reason into a
    // failure, from which both the text and migrationRequired follow.
    const { scope, record } = open(['legacy', 'agg'], {
      verifyAggFunding: jest.fn(async () => ({
        authority: 'legacy',
        reason: 'LEGACY_INVENTORY_UNRECONCILED',
      })),
    });
    scope.focus();
    await settled();
    expect(await record().activate()).toBe(false);
    expect(record()).toMatchObject({
      migrationRequired: true,
      error: 'Your existing trading balance needs to be verified before deposits can be activated.',
    });
  });

  test('sends nothing once the screen was left', async () => {
    const { scope, record, mocks } = open(['legacy', 'agg']);
    scope.focus();
    await settled();
    const done = record().activate();
    // The blur comes while the first server call is still pending, so the activation ends after
    // its read and before it sends anything.
    scope.blur();
    expect(await done).toBe(false);
    expect(mocks.verifyAggFunding).not.toHaveBeenCalled();
  });
});

// Expected texts may be just a part of the full message. The two RATE_LIMITED rows show that
// status matters: 503 gets a fixed text, 429 keeps the server's own.
test.each([
  [{ code: 'AGG_PILOT_ACCOUNT_REQUIRED' }, 'Deposits are not enabled for this account yet.'],
  [{ status: 503, code: 'RATE_LIMITED' }, 'Deposit activation is temporarily unavailable.'],
  [{ status: 429, code: 'RATE_LIMITED', message: 'Too many.' }, 'Too many.'],
  [{ details: { reason: 'AGG_SETUP_REQUIRED' } }, 'Deposits are unavailable while Murn finishes'],
  [{ message: 'AGG_STRANGE' }, 'Deposit activation is unavailable. Try again.'],
  [undefined, 'Deposit activation is unavailable. Try again.'],
])('%j is told as "%s"', (failure, text) => {
  expect(fundingActivationError(failure)).toContain(text);
});

test('the reason is found wherever a failure carries it', () => {
  // One input for each place a reason can be. The second has both a reason and a code, and the
  // reason wins; a bare number yields null.
  const reasons = ['A', { reason: 'B', code: 'X' }, { details: { reason: 'C' } }, { code: 'D' }, 5];
  expect(reasons.map(fundingReason)).toEqual(['A', 'B', 'C', 'D', null]);
});
