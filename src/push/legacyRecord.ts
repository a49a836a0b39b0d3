/*
 * Reads a stored token and user id through a function the caller supplies, and returns them only
 * if the record has exactly that shape.
 */
import { isRecord, parseJson } from '../lib/record';
import { PushDeadline } from './deadline';
import { hasExactly, utf8Size } from './fields';
import { fail } from './pushError';

export interface LegacyPushRecord {
  readonly token: string;
  readonly userId: string;
}

const isText = (value: unknown, most: number): value is string =>
  typeof value === 'string' && value.length >= 1 && value.length <= most;

/** A registration of an earlier version of the app, which nothing here writes or deletes. */
export async function readLegacyRecord(
  read: () => Promise<string | null>,
): Promise<LegacyPushRecord | null> {
  const text = await new PushDeadline().wait(read, 5_000, 'push_storage');
  // Null means that nothing was stored. A text that is there but malformed fails with
  // 'push_storage', so a caller can tell the two apart.
  if (text == null) return null;
  // A text over 2048 becomes undefined without being parsed and fails the next test.
  const record = utf8Size(text) <= 2048 ? parseJson(text) : undefined;
  if (!isRecord(record) || !hasExactly(record, ['token', 'userId'])) return fail('push_storage');
  const { token, userId } = record;
  if (!isText(token, 300) || !isText(userId, 256)) return fail('push_storage');
  return { token, userId };
}
