import { isRecord } from '../lib/record';
import { ApiError } from './apiError';

type Value = string | number | boolean;
type Query = Record<string, Value | readonly string[] | null | undefined>;

export type Path = () => string;

function segment(value: unknown): string {
  const text = String(value ?? '');
  // URL parsers fold dots, encoded or not, and the call would reach another endpoint.
  if (text === '' || text === '.' || text === '..') {
    throw new ApiError(400, 'VALIDATION_FAILED', 'That value isn’t allowed.');
  }
  return encodeURIComponent(text);
}

function queryText(query: Query): string {
  const pairs = Object.entries(query).flatMap(([key, value]) => {
    if (value == null) return [];
    const texts = typeof value === 'object' ? value : [String(value)];
    return [`${key}=${texts.map(encodeURIComponent).join(',')}`];
  });
  return pairs.length > 0 ? `?${pairs.join('&')}` : '';
}

/**
 * A server path: texts fill segments, a record becomes the query without its missing values.
 * Read only when the call is made, so that a refused value fails that call's promise.
 */
export function path(texts: TemplateStringsArray, ...values: (Value | Query)[]): Path {
  return () =>
    texts.reduce((built, text, at) => {
      const value = values[at - 1];
      return built + (isRecord(value) ? queryText(value) : segment(value)) + text;
    });
}
