export const WALLET = `0x${'ab'.repeat(20)}`;

/** A checkout of $25 as the server sends it, for tests. */
export const testCheckoutSession = (change: object = {}) => ({
  sessionId: 's1',
  orderId: 'o1',
  status: 'ONRAMP_ORDER_STATUS_PENDING_PAYMENT',
  testMode: false,
  asset: 'USDC',
  network: 'polygon',
  destinationAddress: WALLET,
  fiatAmount: '25.00',
  purchaseAmount: '24.385',
  paymentLinkUrl: 'https://pay.coinbase.com/v2/x',
  recoveryReason: null,
  ...change,
});
