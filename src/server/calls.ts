import type { Reader } from '../lib/reader';
import { ApiError } from './apiError';
import type { Draft } from './draft';
import { describe as userText } from './failures';
import { tellChange } from './ownChanges';
import type { Path } from './path';
import { type RequestOptions, request } from './request';

const INVALID_REPLY = 'INVALID_REPLY';

/** Gives a reply that doesn't read a failure of its own. */
export const failingAs =
  <T>(code: string, message: string, read: Reader<T>): Reader<T> =>
  (reply) => {
    try {
      return read(reply);
    } catch (error) {
      throw error instanceof ApiError ? error : new ApiError(502, code, message);
    }
  };

export async function get<T>(path: Path, read: Reader<T>, options?: RequestOptions): Promise<T> {
  const reply = await request(path(), { ...options, needsJson: true });
  return failingAs(INVALID_REPLY, userText(INVALID_REPLY, 502, null), read)(reply);
}

/** However often the network repeats such a call, the server does what it asks for once. */
const keyed = (idempotencyKey: string, options?: RequestOptions): RequestOptions => ({
  ...options,
  headers: { ...options?.headers, 'Idempotency-Key': idempotencyKey },
});

/** Money has moved only once an answer says so. */
export const movingMoney = (idempotencyKey: string, options?: RequestOptions): RequestOptions => ({
  ...keyed(idempotencyKey, options),
  needsAnswer: true,
});

const call =
  (method: string) =>
  <T>(path: Path, read: Reader<T>, body?: unknown, options?: RequestOptions): Promise<T> =>
    get(path, read, { method, body, ...options });

const change = (method: string) => {
  const send = call(method);
  return <T>(...asked: Parameters<typeof send<T>>): Promise<T> =>
    tellChange(() => send<T>(...asked));
};

/** Asks for something or moves money. What makes a thing that people see is a `create`. */
export const post = call('POST');
export const put = change('PUT');
export const patch = change('PATCH');
export const remove = change('DELETE');

const make = <T>(path: Path, read: Reader<T>, body: unknown, { key }: Draft): Promise<T> =>
  post(path, read, body, keyed(key));

/** A POST that makes something: once, however often the phone or the person sends the draft. */
export const create: typeof make = (...asked) => tellChange(() => make(...asked));

/** For what no other screen has to read anew: it shows everywhere at once, or nowhere else. */
export const quietly = { create: make, put: call('PUT'), remove: call('DELETE') };
