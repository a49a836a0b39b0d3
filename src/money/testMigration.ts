/**
 * Builds sample balance conversions for tests, as an offer and as a status. Both spread the same
 * terms and use the id "offer", so they describe one conversion, and the change argument is spread
 * last to override defaults.
 */
const wallet = (digit: string) => `0x${digit.repeat(40)}`;

const TERMS = {
  chainId: 137,
  sourceWallet: wallet('a'),
  destinationWallet: wallet('b'),
  sourceToken: 'mUSD',
  destinationToken: 'USDC.e',
  amountAtomic: '1500000',
  receiveAmountAtomic: '1500000',
};

/** A balance conversion as the server sends it, for tests. */
export const testOffer = (change: object = {}) => ({
  ...TERMS,
  previewId: 'offer',
  expiresAt: '2999-01-01T00:00:00.000Z',
  ...change,
});

export const testStatus = (change: object = {}) => ({
  ...TERMS,
  migrationId: 'offer',
  state: 'submitted',
  authority: 'verifying',
  txHash: null,
  reason: null,
  canCancel: false,
  ...change,
});
