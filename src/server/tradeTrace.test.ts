/*
 * Checks what a trace line may contain by catching the console output and parsing it back, and
 * that errors and intent keys are reduced to short labels.
 */
import { ApiError } from './apiError';
import { tradeTrace, tradeTraceError, tradeTraceIntent } from './tradeTrace';

/**
 * The start is not a number, so elapsedMs comes out as 0 and whole lines can be compared.
 */
function written(stage: string, fields: object) {
  const log = jest.spyOn(console, 'info').mockImplementation(() => {});
  tradeTrace(stage, Number.NaN, fields);
  const line = String(log.mock.calls[0]?.[0]);
  log.mockRestore();
  return JSON.parse(line.replace('[trade-trace] ', ''));
}

test('writes known steps and keeps money, addresses and credentials out', () => {
  // Some of these fail on their characters, such as the space or the slashes; the others are well
  // formed and are turned away by the PRIVATE pattern.
  const secrets = [
    '0xAbc123',
    'did:privy:abc',
    'https://murn.example/a',
    'eyJhbGciOi.abc',
    '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU',
    'two words',
  ];
  for (const orderId of secrets) expect(written('x', { orderId }).orderId).toBeUndefined();
  // Unknown states and codes become a general word, while the negative count, the flag given as
  // text and the unlisted amountUsd are missing from the line.
  expect(
    written('a step', {
      orderId: 'order_1:a',
      state: 'invented',
      reasonCode: 'AGG_QUOTE_EXPIRED',
      errorCode: 'HTTP_600',
      attempt: -1,
      terminal: 'true',
      amountUsd: 12,
    }),
  ).toEqual({
    layer: 'mobile',
    stage: 'invalid_stage',
    at: expect.any(String),
    elapsedMs: 0,
    orderId: 'order_1:a',
    state: 'unknown',
    reasonCode: 'AGG_QUOTE_EXPIRED',
    errorCode: 'other',
  });
});

test('names errors and intents without their content', () => {
  expect(tradeTraceError(new ApiError(503, 'HTTP_503', 'secret'))).toEqual({
    errorCode: 'HTTP_503',
    errorType: 'Error',
    httpStatus: 503,
  });
  expect(tradeTraceError('text')).toEqual({ errorType: 'unknown' });
  expect(tradeTraceIntent('')).toBe('811c9dc5');
  expect(tradeTraceIntent('a')).toBe('e40c292c');
  expect(tradeTraceIntent('k'.repeat(129))).toBeUndefined();
});
