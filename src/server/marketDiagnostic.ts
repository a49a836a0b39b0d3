/*
 * Turns loosely typed details of a failed read into one JSON line on the console. Each top-level
 * field passes its own check or becomes undefined, and series entries are rebuilt by `seriesLine`.
 */
import { isConditionId } from '../lib/conditionId';
import { isRecord } from '../lib/record';

type SeriesFields = {
  conditionId?: unknown;
  status?: unknown;
  observedAtMs?: unknown;
  observedAtSource?: unknown;
  pointCount?: unknown;
};

export type DiagnosticFields = {
  conditionId?: unknown;
  range?: unknown;
  status?: unknown;
  code?: unknown;
  series?: readonly SeriesFields[];
};

const RANGES: readonly unknown[] = ['LIVE', '1W', '1M', '3M', 'MAX'];

const conditionIdOf = (value: unknown) => (isConditionId(value) ? value.toLowerCase() : undefined);

/**
 * Zero is included, as a request that timed out carries that status.
 */
const isStatus = (value: unknown) =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 599;

/**
 * Upper case, digits and underscores only, at most 80 characters, so free text such as 'a b' is
 * dropped.
 */
const isCode = (value: unknown) => typeof value === 'string' && /^[A-Z][A-Z\d_]{0,79}$/.test(value);

/** Writes one line about a read that went wrong: known fields of a known form, and nothing else. */
export function marketDiagnostic(event: string, fields: DiagnosticFields = {}): void {
  try {
    // Destructured inside the `try`, so that null fields can't throw at the caller.
    const { conditionId, range, status, code, series } = fields;
    // `JSON.stringify` leaves out undefined values, so a refused field vanishes together with its
    // key.
    const line = {
      event,
      conditionId: conditionIdOf(conditionId),
      range: RANGES.includes(range) ? range : undefined,
      status: isStatus(status) ? status : undefined,
      code: isCode(code) ? code : undefined,
      series: Array.isArray(series) ? series.filter(isRecord).map(seriesLine) : undefined,
    };
    console.info(`[market-diagnostics] ${JSON.stringify(line)}`);
  } catch {
    // A line for developers never disturbs the page.
  }
}

/**
 * Naming the keys one by one drops any others that an entry carries.
 */
const seriesLine = (series: SeriesFields) => ({
  conditionId: conditionIdOf(series.conditionId),
  status: series.status,
  observedAtMs: series.observedAtMs,
  observedAtSource: series.observedAtSource,
  pointCount: series.pointCount,
});
