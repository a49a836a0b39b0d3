/*
 * Spies on `console.info` to compare the exact lines that `marketDiagnostic` writes, then makes
 * the console throw.
 */
import { marketDiagnostic } from './marketDiagnostic';

/**
 * Mixed case, so that the expected lower-case id proves the conversion.
 */
const ID = `0x${'Ab'.repeat(32)}`;

test('a diagnostics line holds known fields only, and never disturbs the page', () => {
  const info = jest.spyOn(console, 'info').mockImplementation(() => {});
  marketDiagnostic('detail.failed', { conditionId: ID, range: 'MAX', status: 503, code: 'RATE_1' });
  // Each field breaks its own rule, which leaves only the event.
  marketDiagnostic('detail.failed', { conditionId: '0x1', range: '1D', status: 700, code: 'a b' });
  const series = [{ conditionId: ID, status: 'stale', observedAtMs: 5, secret: 'x' }];
  marketDiagnostic('history.state', { series });
  info.mockImplementation(() => {
    throw new Error('No console.');
  });
  expect(() => marketDiagnostic('history.state')).not.toThrow();

  const id = ID.toLowerCase();
  // The spy also records the call that threw, so the slice leaves out that fourth one.
  expect(info.mock.calls.slice(0, 3).map(([line]) => line)).toEqual([
    `[market-diagnostics] {"event":"detail.failed","conditionId":"${id}","range":"MAX","status":503,"code":"RATE_1"}`,
    '[market-diagnostics] {"event":"detail.failed"}',
    `[market-diagnostics] {"event":"history.state","series":[{"conditionId":"${id}","status":"stale","observedAtMs":5}]}`,
  ]);
  info.mockRestore();
});
