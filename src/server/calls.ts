import type { Path } from './path';
import { type RequestOptions, request } from './request';

type Call = <Reply = unknown>(
  path: Path,
  body?: unknown,
  options?: RequestOptions,
) => Promise<Reply>;

const call =
  (method: string): Call =>
  async (path, body, options) =>
    request(path(), { method, body, ...options });

export async function get<Reply = unknown>(path: Path, options?: RequestOptions): Promise<Reply> {
  return request(path(), options);
}
export const post = call('POST');
export const put = call('PUT');
export const patch = call('PATCH');
export const remove = call('DELETE');
