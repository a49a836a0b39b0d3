/**
 * Names the HTTP header that carries an idempotency key.
 */
export const IDEMPOTENCY_KEY_HEADER = 'Idempotency-Key';
