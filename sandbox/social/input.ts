/*
 * Turns what a caller wrote into checked text, and builds the refusals that endpoints throw for a
 * missing thing or a malformed request.
 */
import { textOf } from '../access';
import { Refusal } from '../refusal';

const FORBIDDEN_WORDS = /\b(fuck|shit)/i;

export const notFound = () => new Refusal(404, 'NOT_FOUND');
export const invalid = () => new Refusal(400, 'VALIDATION_FAILED');

/** What somebody wants others to read. */
export function wordsOf(value: unknown, longest: number, field = 'body'): string {
  const words = textOf(value)?.trim() ?? '';
  // Length is counted after trimming, so blanks alone are refused as empty.
  if (words === '' || words.length > longest) throw invalid();
  if (FORBIDDEN_WORDS.test(words)) throw new Refusal(400, 'CONTENT_NOT_ALLOWED', { field });
  return words;
}
